// The wake word opens the microphone at once, and the phrase is checked while the person is already speaking.
import { sleep } from '../../../shared/basics/time.ts';
import { isDictating } from '../../core/lifecycle/activity.ts';
import { logger } from '../../core/log/logger.ts';
import { dictationSettings } from '../../speech/transcription/language/language-pin.ts';
import { dictationState } from '../../dictation/session/state.ts';
import { transcribe } from '../../speech/transcription/transcribe.ts';
import { describeWakeCheck } from '../../speech/wake/gate.ts';
import { WAKE_AFTERMATH_MS, wakeClip } from '../../speech/wake/phrase-audio.ts';
import { noteAnswered, recordRequest } from '../../speech/wake/service.ts';
import { agentListening, dropWakeListening, noteCalledAgain, toggleAgentListening } from './listening.ts';
import { wakeGate } from './spoken-clip.ts';

const log = logger('wake');

/** A dictation may itself hold the phrase. */
const WAKE_QUIET_AFTER_DICTATION_MS = 3000;

/** `latestSound` gives the last few seconds of the microphone at any time. */
export function listenAfterWake(latestSound: () => Float32Array): void {
  if (agentListening()) return noteCalledAgain();
  const sinceDictation = Date.now() - dictationState.lastDictationEndedAt;
  if (isDictating() || sinceDictation < WAKE_QUIET_AFTER_DICTATION_MS) {
    return log.info('ignored — a dictation is open or has only just finished');
  }
  log.info('"hey dorvane" — starting the agent hands-free');
  toggleAgentListening(null, { trigger: 'wake', reason: 'the wake word' });
  // Before signing in, the welcome still wants to know that it was heard.
  if (!agentListening()) return noteAnswered();
  recordRequest();
  wakeGate.begin(
    async () => {
      await sleep(WAKE_AFTERMATH_MS);
      return (await transcribe(dictationSettings(), wakeClip(latestSound()))).text;
    },
    (check, isLatest) => {
      log.info(describeWakeCheck(check));
      if (check.verdict !== 'not-wake') noteAnswered();
      else if (isLatest) dropWakeListening();
    },
  );
}
