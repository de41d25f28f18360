// What the feedback card needs of dictation, which stands above it.
import { Slot } from '../../../../shared/basics/slot.ts';
import type { DictateResult } from '../../../../shared/feedback/card.ts';

export const cardDictation = new Slot<{
  /** Stops the dictation in flight, or starts one when the gate is open. */
  toggleDictation(): DictateResult;
}>('cardDictation');
