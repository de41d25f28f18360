// Outside assistants, named agents and the workspace. See docs/assistant/team.md.
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { sharedBlock as sharedBlockSlot } from '../../agent/memory/service/recall.ts';
import { cancelRun } from '../../agent/runs/desk/confirmations.ts';
import { agentDesk } from '../../agent/runs/desk/desk.ts';
import { messageRun } from '../../agent/runs/desk/messages.ts';
import { handleSpoken } from '../../agent/runs/routing/handle-spoken.ts';
import { onSignedOut } from '../../core/account/credentials.ts';
import { openToAssistants } from '../../core/account/slots.ts';
import { sharedPassages as sharedPassagesSlot } from '../../personal/ask/slots.ts';
import { forgetAway, startAway, stopAway } from './away/away.ts';
import { closeRoom } from './chat/room.ts';
import { isOpenToAssistants, startClaudeAccess, stopClaudeAccess } from './claude/access.ts';
import { runTask } from './claude/run-task.ts';
import { registerTeamHandlers } from './handlers.ts';
import { startDeviceJobs, stopDeviceJobs } from './jobs/device-jobs.ts';
import { forgetInvites, startOrg, stopOrg } from './workspace/invites.ts';
import { forgetShared, sharedBlock, sharedPassages } from './workspace/shared-memory.ts';

export function registerTeam(): Unsubscribe {
  const undos = [
    ...registerTeamHandlers(),
    openToAssistants.fill(isOpenToAssistants),
    sharedBlockSlot.fill(sharedBlock),
    sharedPassagesSlot.fill((question) =>
      sharedPassages(question).map(({ id, title, from, text }) => ({ id, title, source: from, text })),
    ),
    onSignedOut(() => {
      forgetShared();
      forgetInvites();
      forgetAway();
      closeRoom();
    }),
  ];
  return combinedUndo(undos);
}

export function startTeam(): void {
  startAway();
  startDeviceJobs({ run: handleSpoken, desk: agentDesk, cancel: cancelRun, message: messageRun });
  startOrg();
  startClaudeAccess({ runTask });
}

export function stopTeam(): void {
  stopAway();
  stopDeviceJobs();
  stopOrg();
  stopClaudeAccess();
  closeRoom();
}
