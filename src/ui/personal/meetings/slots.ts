// Buttons that later features put on the meeting pages.
import type { ComponentType } from 'react';
import { Slot } from '../../../shared/basics/slot.ts';

/** Shares a meeting's summary with the user's organisation. */
export const shareMeeting = new Slot<ComponentType<{ meetingId: string; title: string; markdown: string }>>(
  'shareMeeting',
);
