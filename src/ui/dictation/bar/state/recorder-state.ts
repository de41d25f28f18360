// Where the bar's recorder stands, apart from how that is shown.

import type { DictationPurpose } from '../../../../shared/panels/bar.ts';

export type RecorderState = 'idle' | 'listening' | 'handsfree' | 'processing' | 'done' | 'error';

export interface RecorderSnapshot {
  state: RecorderState;
  /** Whole seconds since the dictation started. */
  elapsed: number;
  message: string;
  /** Null for news of something that was not dictated, or that became a command. */
  purpose: DictationPurpose | null;
  /** Of the last final transcript. */
  words: number;
  heardLanguage: string;
  canRedictate: boolean;
  canPaste: boolean;
  /** The last words reached no field, so no tick stands beside what is said of them. */
  isOnClipboard: boolean;
}

export const AT_REST: RecorderSnapshot = {
  state: 'idle',
  elapsed: 0,
  message: '',
  purpose: null,
  words: 0,
  heardLanguage: '',
  canRedictate: false,
  canPaste: false,
  isOnClipboard: false,
};

export function isRecording(state: RecorderState): state is 'listening' | 'handsfree' {
  return state === 'listening' || state === 'handsfree';
}
