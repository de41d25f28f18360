// What the pages can ask of outside assistants, the workspace and its chats.
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { handle } from '../../core/bridge/handle.ts';
import { chatCall, closeRoom, openRoom, sendToRoom } from './chat/room.ts';
import { accessState, createToken, revokeApp, revokeToken, setAccess } from './claude/access.ts';
import { checkInvites, pendingInvites } from './workspace/invites.ts';
import { orgCall } from './workspace/org-call.ts';

/** An invitation that was accepted leaves the page at once. */
const callWorkspace: typeof orgCall = async (path, ...request) => {
  const answer = await orgCall(path, ...request);
  if (answer.ok && path === '/api/org/invite/accept') await checkInvites();
  return answer;
};

export function registerTeamHandlers(): Unsubscribe[] {
  return [
    handle('claude:get', accessState),
    handle('claude:create-token', createToken),
    handle('claude:revoke-token', revokeToken),
    handle('claude:revoke-app', revokeApp),
    handle('claude:set', setAccess),
    handle('org:call', callWorkspace),
    handle('org:invites', pendingInvites),
    handle('teamchat:call', chatCall),
    handle('teamchat:open', openRoom),
    handle('teamchat:send', sendToRoom),
    handle('teamchat:close', closeRoom),
  ];
}
