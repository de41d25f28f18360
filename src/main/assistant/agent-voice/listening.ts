// Opening and closing the agent's microphone, which records in the card's page.
import type { ListenRequest } from '../../../shared/agent/listening.ts';
import { triggerForActivation, type RunTrigger } from '../../../shared/agent/run-trigger.ts';
import { asNumber } from '../../../shared/basics/records.ts';
import type { Timer } from '../../../shared/basics/time.ts';
import { fillPlaceholders } from '../../../shared/language/said.ts';
import { isDictating } from '../../core/lifecycle/activity.ts';
import { inQuotes, logger } from '../../core/log/logger.ts';
import { getSettings } from '../../core/store/settings.ts';
import { warmVoice } from '../../speech/synthesis/models/kokoro-model.ts';
import { stopSpeaking } from '../../speech/synthesis/speaking/queue.ts';
import { passesGate } from '../../dictation/session/gate.ts';
import { stopDictation } from '../../dictation/session/start-stop.ts';
import { pauseMedia, resumeMedia } from '../../speech/quiet/quiet.ts';
import { refreshTrayMenu } from '../../shell/menus/tray.ts';
import { alarmIsRinging } from '../../personal/notes/alarm/ringer.ts';
import { setPillHiddenForAgent } from '../../shell/panels/bar/bar-window.ts';
import { showNotch } from '../../shell/panels/card/card-window.ts';
import { sendToNotch } from '../../shell/panels/card/state.ts';
import { warmConnection } from '../../speech/transcription/cloud/warm-up.ts';
import { takeRequest } from '../../speech/wake/service.ts';
import { agentDesk, toldLast } from '../../agent/runs/desk/desk.ts';
import { followUpTarget } from '../../agent/runs/desk/follow-up.ts';
import { expectNoWords, setUserSpeakingToAgent } from '../../agent/runs/desk/messages.ts';
import { warmDesktop } from '../../agent/tools/surfaces/desktop.ts';
import { restCardIfIdle, tellNotCalled } from './card-presence.ts';
import { realtimeOn, stopRealtime } from './live/live-mode.ts';
import { captureScreenContext, takePendingScreen } from './screen-context.ts';

const log = logger('agent');

/** Longer than the longest recording, so that it only ever ends one that never began. */
const LISTEN_WATCHDOG_MS = 150_000;
const UNSET_SILENCE_MS = 1500;

let listening = false;
let micTrigger: RunTrigger = 'other';
/** It is live mode that takes what is said. */
let forLiveMode = false;
/** "Hey Dorvane" was said once more since the microphone was opened. */
let calledAgain = false;
let watchdog: Timer | undefined;

export const agentListening = () => listening;

/** How the microphone was last opened. It keeps its value after the listening has ended. */
export const agentMicTrigger = () => micTrigger;

export const wasCalledAgain = () => calledAgain;

/** Of the last recording. */
export const wasForLiveMode = () => forLiveMode;

export function noteCalledAgain(): void {
  calledAgain = true;
}

/** Only notes the state: the card is told by whoever calls. */
export function setAgentListening(open: boolean): void {
  clearTimeout(watchdog);
  if (open === listening) return;
  listening = open;
  setUserSpeakingToAgent(open);
  setPillHiddenForAgent(open);
  refreshTrayMenu();
  if (open)
    watchdog = setTimeout(
      () => stopAgentListening('the notch never started recording'),
      LISTEN_WATCHDOG_MS,
    ).unref();
  else void resumeMedia(getSettings().muteMusicWhileDictating, 'agent');
}

function sendWhatWasSaid(): void {
  setAgentListening(false);
  sendToNotch('agent:stop-listening');
}

export function stopAgentListening(reason: string): void {
  if (!listening) return;
  log.warn(`giving up on listening: ${reason}`);
  sendWhatWasSaid();
  restCardIfIdle();
}

/** The card says why until the next recording. It stays up for that as long as it would have waited for one. */
export function couldNotListen(): void {
  takeRequest();
  setAgentListening(false);
  expectNoWords();
  watchdog = setTimeout(restCardIfIdle, LISTEN_WATCHDOG_MS).unref();
}

export function closeLiveMicrophone(): void {
  if (listening && forLiveMode) sendWhatWasSaid();
}

/** Live mode opens the microphone again only after words, so it ends too. */
export function heardNothing(): void {
  takeRequest();
  setAgentListening(false);
  expectNoWords();
  stopRealtime('its microphone was closed');
  restCardIfIdle();
}

/** Closes the microphone, and has the card throw away what it recorded. */
export function discardListening(): void {
  if (!listening) return;
  sendToNotch('agent:stop-listening', true);
  heardNothing();
}

export function dropWakeListening(): void {
  if (!listening || micTrigger !== 'wake') return;
  tellNotCalled();
  discardListening();
}

interface Activation {
  /** Free text for the log, from which the run's trigger is read as well. */
  reason?: string;
  pushToTalk?: boolean;
  trigger?: ListenRequest['trigger'];
  /** The person asks about what they see. */
  aboutScreen?: boolean;
}

/** None of it is waited for: it overlaps the speaking, so that the run's first turn starts sooner. */
function prepareForRequest(replyTo: string | null, aboutScreen: boolean): void {
  const { muteMusicWhileDictating, agentVoice } = getSettings();
  warmConnection();
  void pauseMedia(muteMusicWhileDictating, 'agent');
  if (agentVoice) void warmVoice();
  takePendingScreen();
  if (replyTo) return;
  void captureScreenContext(aboutScreen);
  warmDesktop();
}

/** Opens the microphone, or closes it and sends what was said. */
export function toggleAgentListening(replyTo: string | null = null, activation: Activation = {}): void {
  const { reason = 'unnamed', pushToTalk = false, trigger = 'key', aboutScreen = false } = activation;
  if (listening) {
    log.info(`finishing, sending what was said — ${reason}`);
    return sendWhatWasSaid();
  }
  if (!passesGate()) return;

  log.info(`activated by: ${reason}`);
  micTrigger = triggerForActivation(reason);
  calledAgain = false;
  // What the agent is told is not typed too. The words before it are.
  if (isDictating()) stopDictation();
  setAgentListening(true);
  forLiveMode = !replyTo && realtimeOn();
  // No run hears what live mode takes, so none has to wait for it.
  if (forLiveMode) setUserSpeakingToAgent(false);
  showNotch();
  if (pushToTalk) log.info('push-to-talk — listening until the key comes up');
  else log.info(replyTo ? 'listening for a follow-up' : 'hotkey — listening');
  const silenceMs = asNumber(getSettings().autoStopSilenceMs, UNSET_SILENCE_MS);
  const mode = pushToTalk ? 'hold' : 'handsfree';
  sendToNotch('agent:listen', {
    mode,
    silenceMs,
    replyTo,
    trigger,
    ...(forLiveMode && { live: true }),
  });
  prepareForRequest(replyTo, aboutScreen);
  // Whoever talks to it wants to be heard, and the microphone would hear its voice too. What plays is paused by now.
  stopSpeaking();
}

/** Whoever presses the agent's key while a question waits can answer with the letters on the card too. */
export function answerByKeyboard(): void {
  if (alarmIsRinging()) return;
  const asking = toldLast(Date.now())?.find(({ phase }) => phase === 'confirm' || phase === 'ask');
  if (asking && listening) sendToNotch('agent:follow-up', asking.id);
}

/** Listens for the next thing to say to the run that needs it most, or to the conversation that ended last. */
export function openFollowUp(pushToTalk = false): void {
  const { runs } = agentDesk();
  const onDesk = runs.find(({ phase }) => phase !== 'done' && phase !== 'error') ?? runs[0];
  const target = onDesk ?? followUpTarget();
  if (onDesk)
    log.info(
      `follow-up key — listening for a follow-up to ${inQuotes(onDesk.task.trim() || fillPlaceholders(onDesk.status))}`,
    );
  else if (target)
    log.info(`follow-up key — the card for ${inQuotes(target.task)} has gone, the conversation has not`);
  else log.info('follow-up key with nothing on the desk — listening for a new task');
  toggleAgentListening(target?.id, { pushToTalk, reason: 'follow-up key' });
  if (onDesk) sendToNotch('agent:follow-up', onDesk.id);
}
