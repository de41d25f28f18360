// Buttons that later features put on the pages of what the user wrote.
import type { ComponentType } from 'react';
import { Slot } from '../../../shared/basics/slot.ts';

/** Saves a text as a Google Doc. */
export const saveToGoogleDocs = new Slot<ComponentType<{ title: string; markdown: string }>>(
  'saveToGoogleDocs',
);
