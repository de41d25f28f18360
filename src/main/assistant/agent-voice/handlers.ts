// What the card and the agent page can ask of the agent's microphone and voice.
import { speechRateOf } from '../../../shared/agent/listening.ts';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { asNumber, asString } from '../../../shared/basics/records.ts';
import { handle } from '../../core/bridge/handle.ts';
import { applySettingsChange } from '../../core/store/settings-effects.ts';
import { stopSpeaking } from '../../speech/synthesis/speaking/queue.ts';
import { foregroundRunId } from '../../agent/runs/desk/desk.ts';
import { stopRealtime } from './live/live-mode.ts';
import { keptRequests } from './kept-requests.ts';
import { agentListening, couldNotListen, heardNothing, toggleAgentListening } from './listening.ts';
import { deliverTyped } from './route-words.ts';
import { dismissKept, receivePartial, receiveSpeech, tryAgain } from './spoken-clip.ts';

function onSpeech(
  audio: unknown,
  mimeType: unknown,
  replyTo: unknown,
  durationMs: unknown,
  heardSpeech: unknown,
  speechMs: unknown,
) {
  const clip = {
    audioBuffer: audio instanceof Uint8Array ? audio : new Uint8Array(),
    mimeType: asString(mimeType),
    durationMs: Math.max(0, asNumber(durationMs)),
    heardSpeech: heardSpeech !== false,
  };
  return receiveSpeech(clip, asString(replyTo) || null, asNumber(speechMs, clip.durationMs));
}

async function onPartial(audio: unknown, mimeType: unknown): Promise<void> {
  if (audio instanceof Uint8Array && typeof mimeType === 'string') await receivePartial(audio, mimeType);
}

function listenFor(runId: unknown): void {
  if (agentListening()) return;
  toggleAgentListening(asString(runId) || foregroundRunId(), { reason: "the card's microphone button" });
}

export function registerVoiceHandlers(): Unsubscribe[] {
  return [
    handle('agent:speech', onSpeech),
    handle('agent:kept-speech', keptRequests),
    handle('agent:try-speech-again', (id) => tryAgain(asString(id))),
    handle('agent:dismiss-speech', (id) => dismissKept(asString(id))),
    handle('agent:partial', onPartial),
    handle('agent:message', (runId, text) => deliverTyped(asString(runId), asString(text))),
    handle('agent:listen-for', listenFor),
    handle('agent:heard-nothing', (trouble) => {
      if (trouble) {
        couldNotListen();
        return stopRealtime('there is no microphone');
      }
      heardNothing();
    }),
    handle('agent:hush', stopSpeaking),
    handle(
      'agent:speech-rate',
      (rate) => applySettingsChange({ agentVoiceSpeed: speechRateOf(rate) }).agentVoiceSpeed,
    ),
  ];
}
