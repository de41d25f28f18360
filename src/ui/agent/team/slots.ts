// The part of the Team page that another feature draws.
import type { ComponentType } from 'react';
import { Slot } from '../../../shared/basics/slot.ts';

/** The chats that a team shares with the agent. While it is empty, the page has only its folders. */
export const teamChats = new Slot<ComponentType>('teamChats');
