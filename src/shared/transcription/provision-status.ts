// How far the set-up of the offline recogniser has come.
import type { Sayable } from '../language/said.ts';

export interface ProvisionStatus {
  state: 'idle' | 'checking' | 'downloading' | 'paused' | 'ready' | 'no-space' | 'failed';
  /** The share of the model downloaded, from 0 to 100. Null when there is none to show. */
  percent: number | null;
  label: string;
  /** Why it does not go on, in a sentence for the user. */
  why?: Sayable;
}
