// Connects live mode to the agent's microphone, the Live button and the live voice key.
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { sleep } from '../../../../shared/basics/time.ts';
import { handleSpoken } from '../../../agent/runs/routing/handle-spoken.ts';
import { clearHearing, showHearing } from '../card-presence.ts';
import { agentListening, closeLiveMicrophone, toggleAgentListening } from '../listening.ts';
import { setPartialSink } from '../../../speech/cleanup/pieces/slots.ts';
import { handle } from '../../../core/bridge/handle.ts';
import { broadcastAll } from '../../../core/bridge/push.ts';
import { dictationInFlight } from '../../../core/lifecycle/activity.ts';
import { liveVoiceKey } from '../../../shell/hotkeys/slots.ts';
import { runAction } from '../../commands/run/run-action.ts';
import {
  configureRealtime,
  realtimeOn,
  realtimePartial,
  rearmRealtime,
  startRealtime,
  stopRealtime,
} from './live-mode.ts';
import { keepInHistory } from './keep-in-history.ts';
import { parseStep } from './parse-step.ts';

/** What became of the words stands before "Listening" for as long as it takes to read it. */
const TOLD_MS = 5000;

const DICTATION_CHECK_MS = 200;

let isWaiting = false;

/** What is dictated is not meant for live mode, which has to hear what comes after it. */
async function listenAfterDictation(): Promise<void> {
  if (isWaiting) return;
  isWaiting = true;
  while (dictationInFlight()) await sleep(DICTATION_CHECK_MS);
  isWaiting = false;
  rearmRealtime();
}

export function registerLiveMode(): Unsubscribe[] {
  configureRealtime({
    listen() {
      // Aimed at no run, or the words would go to one that is working and never come back here.
      if (dictationInFlight()) {
        void listenAfterDictation();
        return true;
      }
      if (!agentListening()) toggleAgentListening(null, { reason: 'realtime mode' });
      return agentListening();
    },
    stopListening: closeLiveMicrophone,
    parse: parseStep,
    run: runAction,
    keep: keepInHistory,
    agent: (task, spokenLanguage) => handleSpoken(task, { trigger: 'other', spokenLanguage }),
    say: (text) => (text ? showHearing(text, TOLD_MS) : clearHearing()),
    changed: (on) => broadcastAll('realtime:state', on),
  });
  return [
    liveVoiceKey.fill({ isOn: realtimeOn, start: startRealtime, stop: stopRealtime }),
    setPartialSink((_dictationId, text) => realtimePartial(text)),
    handle('realtime:get', realtimeOn),
    handle('realtime:set', (on) => {
      if (on === true) startRealtime('the Live button');
      else stopRealtime('the Live button');
      return realtimeOn();
    }),
  ];
}
