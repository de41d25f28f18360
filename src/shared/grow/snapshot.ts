// What the progress service tells the pages.
import type { GrowPrefs } from './notification-rules.ts';
import type { TipText } from './tips/tips.ts';
import type { GrowView } from './view.ts';

export interface GrowSnapshot {
  view: GrowView;
  prefs: GrowPrefs;
  tip: (TipText & { id: string; route: string }) | null;
  /** The moments to celebrate now, in order; `celebrate` is the first. */
  moments: string[];
  celebrate: string | null;
  askGoal: boolean;
  signedIn: boolean;
}

export interface XpEvent {
  xp: number;
  source: 'dictation' | 'agent' | 'feature';
  today: number;
  goal: number | null;
}

export interface WagerAnswer {
  ok: boolean;
  reason?: 'cannot' | 'refused';
  snapshot: GrowSnapshot;
}

/** `hostedOnly`: the product API runs on this computer, so trying again will not help. */
export interface EmailsAnswer {
  ok: boolean;
  hostedOnly?: boolean;
  snapshot: GrowSnapshot;
}
