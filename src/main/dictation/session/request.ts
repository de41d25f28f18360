// What every kind of dictation begins with.
import { captureFocusContext } from './focus-capture.ts';
import { dictationState, type FocusCapture } from './state.ts';
import { showDictationPill } from './surroundings.ts';

/** Marks the dictation as requested, shows the bar, and starts reading the focus. */
export function beginRequest(): Promise<FocusCapture> {
  dictationState.requests++;
  dictationState.dictationRequested = true;
  // A stop that no recording followed must not count as this dictation's.
  dictationState.stopRequestedAt = 0;
  const capture = captureFocusContext();
  dictationState.pendingCapture = capture;
  showDictationPill(capture);
  return capture;
}
