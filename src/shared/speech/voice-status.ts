// The state of the voices on this computer, as the settings show it.
import { type Sayable } from '../language/said.ts';

export interface VoiceStatus {
  state: 'missing' | 'damaged' | 'ready';
  loaded: boolean;
  megabytes: number;
  /** For the user. */
  message: Sayable;
}

/** On disk, for a language that the user does not speak. */
export interface SpareVoice {
  /** The language's. */
  code: string;
  label: string;
  megabytes: number;
}
