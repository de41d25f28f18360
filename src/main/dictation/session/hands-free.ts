// Recording without a held key, for at most twenty minutes.
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { isDictating } from '../../core/lifecycle/activity.ts';
import { logger } from '../../core/log/logger.ts';
import { closeAgentMicrophone } from '../../shell/hotkeys/dispatch/agent-microphone.ts';
import { sendToPill } from '../../shell/panels/bar/bar-window.ts';
import { passesGate } from './gate.ts';
import { beginRequest, stopRequest } from './request.ts';
import { clearHandsFreeTimers, dictationState } from './state.ts';

const log = logger('hands-free');

const HANDS_FREE_WARN_MS = 19 * MINUTE_MS;
const HANDS_FREE_MAX_MS = 20 * MINUTE_MS;

function startHandsFreeTimers(): void {
  clearHandsFreeTimers();
  dictationState.handsFreeTimers = {
    warn: setTimeout(() => {
      log.info('19-minute warning');
      sendToPill('recording:hf-warning', '1 minute left — hands-free stops at 20 minutes');
    }, HANDS_FREE_WARN_MS),
    max: setTimeout(() => {
      log.info('20-minute cap reached — stopping');
      stopHandsFree('20-minute max session length reached');
    }, HANDS_FREE_MAX_MS),
  };
}

export function startHandsFree(): void {
  if (dictationState.handsFreeActive) return;
  if (isDictating()) return upgradeToHandsFree();
  if (!passesGate()) return;
  dictationState.handsFreeActive = true;
  startHandsFreeTimers();
  void beginRequest();
  closeAgentMicrophone('a dictation has begun');
  sendToPill('recording:hf-start', dictationState.requests);
  log.info('session started (max 20 minutes)');
}

/** The twenty minutes count from now. */
export function upgradeToHandsFree(): void {
  if (dictationState.handsFreeActive) return;
  if (!isDictating()) return startHandsFree();
  dictationState.handsFreeActive = true;
  startHandsFreeTimers();
  sendToPill('recording:hf-upgrade');
  log.info('upgraded the running session (max 20 minutes)');
}

/** The bar stops and hands in its recording. */
export function stopHandsFree(reason: string): void {
  if (!dictationState.handsFreeActive) return;
  stopRequest();
  sendToPill('recording:hf-stop');
  log.info(`session stopped — ${reason}`);
}
