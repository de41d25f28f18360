// What a dictation does around itself: the bar that shows it, and the media that make way for it.
import { errorMessage } from '../../../shared/basics/errors.ts';
import type { Sayable } from '../../../shared/language/said.ts';
import type { StatusPhase } from '../../../shared/panels/bar.ts';
import { isDictating } from '../../core/lifecycle/activity.ts';
import { logger } from '../../core/log/logger.ts';
import { getSettings } from '../../core/store/settings.ts';
import { pauseMedia, resumeMedia } from '../../speech/quiet/quiet.ts';
import { sendToPill, setPillActive } from '../../shell/panels/bar/bar-window.ts';
import { dictationState, type FocusCapture } from './state.ts';

const log = logger('dictation');

/** Tells the late capture of an earlier dictation from the current one's. */
let anchorGeneration = 0;

/** Shows the bar at the pointer without waiting, and moves it to the caret once that is known. */
export function showDictationPill(capture: Promise<FocusCapture>): void {
  const generation = ++anchorGeneration;
  setPillActive(true, null);
  capture
    .then(({ focus }) => {
      if (generation === anchorGeneration && dictationState.dictationRequested) setPillActive(true, focus);
    })
    .catch((error: unknown) =>
      log.warn('focus capture failed; keeping the pill at the cursor:', errorMessage(error)),
    );
}

export function maybeHideBar(): void {
  if (!dictationState.recordingActive && !isDictating()) setPillActive(false);
}

export function barStatus(text: Sayable, phase: StatusPhase): void {
  sendToPill('transcript:status', { text, phase });
}

export function holdMedia(): void {
  void pauseMedia(getSettings().muteMusicWhileDictating, 'dictation');
}

/** Releasing twice is harmless. They stay quiet for a dictation that began while the last one was being written. */
export async function releaseMedia(): Promise<void> {
  if (!isDictating()) await resumeMedia(getSettings().muteMusicWhileDictating, 'dictation');
}
