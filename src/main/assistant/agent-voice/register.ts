// Talking to the agent: its microphone, and the card on which its runs are followed.
import type { AgentDesk } from '../../../shared/agent/run.ts';
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { withoutSecrets } from '../../core/files/secret-text.ts';
import { activities } from '../../core/lifecycle/activity.ts';
import { agentKeys } from '../../shell/hotkeys/slots.ts';
import { agentInMenus } from '../../shell/menus/menu-slots.ts';
import {
  createNotchWindow,
  hideNotch,
  onCardPageLost,
  showNotch,
} from '../../shell/panels/card/card-window.ts';
import { giveAlarmKeyboard } from '../../personal/notes/alarm/ringer.ts';
import { registerCardWindow } from '../../shell/panels/card/register.ts';
import { sendToNotch } from '../../shell/panels/card/state.ts';
import { registerSessionsWindow } from '../../shell/panels/sessions/register.ts';
import { hideSessions, sendToSessions } from '../../shell/panels/sessions/sessions-window.ts';
import { settingsEffects } from '../../core/store/settings-effects.ts';
import { lockEffects } from '../../core/lifecycle/app-lock.ts';
import { onWakeWord, ownVoice } from '../../speech/wake/service.ts';
import { voicePlayer } from '../../speech/synthesis/speaking/player.ts';
import {
  isSpeaking,
  resetSpeechStats,
  speak,
  speechStats,
  stopSpeaking,
} from '../../speech/synthesis/speaking/queue.ts';
import { trimForDetail } from '../../speech/synthesis/speaking/speakable.ts';
import { speechLink } from '../../agent/loop/links.ts';
import { earlySetUp } from '../../agent/loop/slots.ts';
import { foregroundRunId, onAgentDesk } from '../../agent/runs/desk/desk.ts';
import { agentFront, interceptors, spokenTasks } from '../../agent/runs/slots.ts';
import { announceFinishedRuns } from './announce.ts';
import { clearHearing, restCardIfIdle, showHearing, showOrRestCard } from './card-presence.ts';
import { registerVoiceHandlers } from './handlers.ts';
import {
  agentListening,
  answerByKeyboard,
  discardListening,
  openFollowUp,
  stopAgentListening,
  toggleAgentListening,
} from './listening.ts';
import { registerLiveMode } from './live/register.ts';
import { listenAfterWake } from './on-wake.ts';
import { songInterceptor } from './quick-requests.ts';
import { keepForBrowser, lacksBrowser, tellNoBrowser } from './waiting-tasks.ts';

function followDesk(desk: AgentDesk): void {
  sendToNotch('agent:desk', desk);
  sendToSessions('sessions:changed');
  showOrRestCard();
  announceFinishedRuns(desk);
}

/** Gives its own undo, for a process that outlives the program. */
export function registerAgentVoice(): Unsubscribe {
  const toggle = (reason: string) => toggleAgentListening(null, { reason });
  const undos = [
    ...registerCardWindow(),
    ...registerSessionsWindow(),
    ...registerVoiceHandlers(),
    ...registerLiveMode(),
    onAgentDesk(followDesk),
    onCardPageLost(discardListening),
    onWakeWord(listenAfterWake),
    voicePlayer.fill({
      play: (wav) => sendToNotch('agent:audio', wav),
      control: (command) => sendToNotch('agent:playback', command),
    }),
    speechLink.fill({
      speak: (text, ...given) => speak(withoutSecrets(text), ...given),
      stopSpeaking,
      isSpeaking,
      trimForDetail,
      speechStats,
    }),
    earlySetUp.fill('speechStats', resetSpeechStats),
    ownVoice.fill(isSpeaking),
    activities.fill('agentListening', agentListening),
    interceptors.fill('song', songInterceptor),
    spokenTasks.fill({ mustWait: lacksBrowser, keep: keepForBrowser }),
    agentInMenus.fill({ isListening: agentListening, toggleListening: toggle }),
    agentKeys.fill({
      openMicrophone(reason, { pushToTalk }) {
        giveAlarmKeyboard();
        toggleAgentListening(foregroundRunId(), { reason, pushToTalk });
      },
      openFollowUp: ({ pushToTalk }) => openFollowUp(pushToTalk),
      answerByKeyboard,
      askAboutScreen: (reason) => toggleAgentListening(null, { reason, aboutScreen: true }),
      closeMicrophone: toggle,
      tellNoBrowser,
      clearListening: discardListening,
      showHearing: (line) => (line ? showHearing(line) : clearHearing()),
    }),
    agentFront.fill({
      showCard: showNotch,
      restCard: restCardIfIdle,
      hideSessions,
      endListening: discardListening,
      toggleListening: (runId, reason) => toggleAgentListening(runId, { reason }),
      offerResumable(runs) {
        showNotch();
        sendToNotch('agent:resumable', runs);
      },
    }),
    settingsEffects.fill('agentCardAtRest', showOrRestCard),
    lockEffects.fill('agentListening', (locked) => {
      if (locked) stopAgentListening('an update is required');
    }),
    lockEffects.fill('agentCard', (locked) => (locked ? hideNotch() : showOrRestCard())),
  ];
  return combinedUndo(undos);
}

export function startAgentCard(): void {
  createNotchWindow();
  showOrRestCard();
}
