// What jobs ask of features above them.
import { Slot } from '../../../shared/basics/slot.ts';
import type { Sayable } from '../../../shared/language/said.ts';

export interface PhoneNotice {
  kind: 'finished' | 'failed' | 'attention';
  /** The job's sentence, to quote above the text. */
  sentence: string;
  text: Sayable;
  voiceNote: boolean;
}

/** Sends a job's notice to the person's phone. */
export const phoneNotices = new Slot<(notice: PhoneNotice) => void>('phoneNotices');
