// What higher features add to Ask.
import { Slot } from '../../../shared/basics/slot.ts';

export interface SharedPassage {
  id: string;
  title: string;
  /** Who shared it. */
  source: string;
  text: string;
}

/** What colleagues have shared that fits a question. */
export const sharedPassages = new Slot<(question: string) => SharedPassage[]>('sharedPassages');
