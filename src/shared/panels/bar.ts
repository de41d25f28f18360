// What the main process and the pages agree on about the dictation bar.
import { type Sayable } from '../language/said.ts';
import type { BarTheme } from '../settings/settings.ts';

export type DockSpot = `${'top' | 'middle' | 'bottom'}-${'left' | 'center' | 'right'}`;

export interface BarAppearance {
  scale: number;
  theme: BarTheme;
}

/** What becomes of the words. A command says what to change in the selected text. */
export type DictationPurpose = 'type' | 'note' | 'command' | 'code';

export type StatusPhase = 'working' | 'done' | 'failed';

/** A status line for the bar. */
export interface BarStatus {
  text: Sayable;
  phase: StatusPhase;
}
