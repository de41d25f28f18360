// Channels of the account, its privacy choices and its team.
import { call, subscription } from '../member.ts';

export const account = {
  get: call('account:get'),
  signIn: call('account:signin', 'provider'),
  cancelSignIn: call('account:signin-cancel'),
  providers: call('account:providers'),
  signOut: call('account:signout'),
  gate: call('account:gate'),
  refresh: call('account:refresh'),
  avatar: call('account:avatar'),
  workspace: call('account:workspace'),
  workspaceChange: call('account:workspace-change', 'action', 'emailAddress'),
  consent: call('account:consent', 'consent'),
  deleteRecordings: call('account:delete-recordings'),
  exportData: call('account:export'),
  deleteAccount: call('account:delete'),
  onChanged: subscription('account:changed'),
  onError: subscription('account:error'),
  onProgress: subscription('account:progress'),
};

export const privacy = {
  sends: call('privacy:sends'),
  setDataset: call('privacy:dataset', 'on'),
};

export const org = {
  call: call('org:call', 'path', 'method', 'body'),
  invites: call('org:invites'),
  onInvites: subscription('org:invites'),
};

export const teamchat = {
  call: call('teamchat:call', 'path', 'method', 'body'),
  open: call('teamchat:open', 'roomId'),
  send: call('teamchat:send', 'message'),
  close: call('teamchat:close'),
  onEvent: subscription('teamchat:event'),
};
