// Connects live mode to the agent's microphone, the Live button and the live voice key.
import { handleSpoken } from '../../agent/runs/routing/handle-spoken.ts';
import { noteRunTrigger } from '../../agent/runs/start/side-notes.ts';
import { setPartialSink } from '../../cleanup/pieces/slots.ts';
import { handle } from '../../core/bridge/handle.ts';
import { broadcastAll } from '../../core/bridge/push.ts';
import { isActive } from '../../core/lifecycle/activity.ts';
import { agentKeys, liveVoiceKey } from '../../hotkeys/slots.ts';
import { parseAction } from '../recognise/decide.ts';
import { runAction } from '../run/run-action.ts';
import { configureRealtime, realtimeOn, realtimePartial, startRealtime, stopRealtime } from './live-mode.ts';

export function registerLiveMode(): void {
  configureRealtime({
    listen() {
      if (!isActive('agentListening'))
        agentKeys.current?.openMicrophone('realtime mode', { pushToTalk: false });
    },
    parse: parseAction,
    run: runAction,
    agent(task) {
      noteRunTrigger('other');
      return handleSpoken(task);
    },
    say: (text) => agentKeys.current?.showHearing(text),
    changed: (on) => broadcastAll('realtime:state', on),
  });
  liveVoiceKey.fill({ isOn: realtimeOn, start: startRealtime, stop: stopRealtime });
  setPartialSink((_dictationId, text) => realtimePartial(text));

  handle('realtime:get', realtimeOn);
  handle('realtime:set', (on) => {
    if (on === true) startRealtime('the Live button');
    else stopRealtime('the Live button');
    return realtimeOn();
  });
}
