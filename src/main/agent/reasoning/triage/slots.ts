// Two kinds of request are recognised by the features that serve them. While a slot is empty, its rule never holds.
import { Slot } from '../../../../shared/basics/slot.ts';

/** A request about Dorvane itself. */
export interface AppIntent {
  kind: 'undo' | 'account' | 'help' | 'lists' | 'open' | 'settings';
  why: string;
}

/** A request that is, as a whole, nothing but "make a video". */
export interface VideoRequest {
  /** "last" when it refers to the last video. */
  from: string;
  topic: string;
  format?: string | null;
  seconds?: number | null;
}

export const triageSlots = {
  dorvaneIntent: new Slot<(text: string) => AppIntent | null>('triageSlots.dorvaneIntent'),
  wholeRequest: new Slot<(text: string) => VideoRequest | null>('triageSlots.wholeRequest'),
};
