// Agent runs: starting them, the desk that shows them, and what the person can do to them.
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { activities } from '../../core/lifecycle/activity.ts';
import { toMainWindow } from '../../core/windows/main-window.ts';
import { passesGate } from '../../dictation/session/gate.ts';
import { agentDeskForFeedback } from '../../shell/feedback/card/slots.ts';
import { agentRunKeys } from '../../shell/hotkeys/slots.ts';
import { lexicon } from '../../language/lexicon/loaded.ts';
import { knownPeople } from '../../language/text/repair/people.ts';
import { promptSources } from '../loop/links.ts';
import { earlySetUp } from '../loop/slots.ts';
import { onPlaybackStarted } from '../loop/steps/evidence.ts';
import { cancelRun } from './desk/confirmations.ts';
import { isAgentRunning, onAgentDesk } from './desk/desk.ts';
import { quietenRun } from './desk/voice.ts';
import { registerRunHandlers } from './handlers.ts';
import { startScheduledApprovalRelay } from './remote-approvals.ts';
import { afterRun } from './slots.ts';
import { onAgentGateClosed } from './start/admission.ts';
import { reportRun } from './start/report-run.ts';
import { linkVoice } from './voice-notes.ts';

export { offerInterruptedRuns } from './routing/resume.ts';
export { sweepPlainDetail } from './sweep.ts';

/** Gives its own undo, for a process that outlives the program. */
export function registerAgentRuns(): Unsubscribe {
  const undos = [
    ...registerRunHandlers(),
    activities.fill('agentRun', isAgentRunning),
    agentRunKeys.fill({ cancelRun: () => cancelRun() }),
    earlySetUp.fill('voiceNote', ({ task }) => linkVoice(task.id, task.task)),
    promptSources.people.fill(() => knownPeople(lexicon())),
    afterRun.fill('telemetry', reportRun),
    agentDeskForFeedback.fill(onAgentDesk),
    onPlaybackStarted(quietenRun),
    onAgentDesk((desk) => toMainWindow('agent:desk', desk)),
    onAgentGateClosed(() => void passesGate()),
    startScheduledApprovalRelay(),
  ];
  return combinedUndo(undos);
}
