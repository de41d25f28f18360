// Channels of the account, its privacy choices and its team.
import type {
  Account,
  ConsentChoice,
  ConsentResult,
  DatasetResult,
  ExportResult,
  LocalSetUp,
  SignInProvider,
  SignInProviders,
  WorkspaceAction,
  WorkspaceResult,
} from '../../account/account.ts';
import type { SendCategory } from '../../account/send-categories.ts';
import type { OkResult } from '../../basics/errors.ts';
import { call, subscription } from '../member.ts';

export const account = {
  get: call('account:get').typed<[], Account | null>(),
  signIn: call('account:signin', 'provider').typed<[provider?: SignInProvider], OkResult>(),
  cancelSignIn: call('account:signin-cancel').typed<[], OkResult>(),
  providers: call('account:providers').typed<[], SignInProviders>(),
  /** Null when a hosted service is in use. */
  localSetUp: call('account:local-set-up').typed<[], LocalSetUp | null>(),
  signOut: call('account:signout').typed<[], OkResult>(),
  gate: call('account:gate').typed<[], boolean>(),
  refresh: call('account:refresh').typed<[], Account | null>(),
  avatar: call('account:avatar').typed<[], string | null>(),
  workspace: call('account:workspace').typed<[], WorkspaceResult>(),
  workspaceChange: call('account:workspace-change', 'action', 'emailAddress').typed<
    [action: WorkspaceAction, email: string],
    OkResult
  >(),
  consent: call('account:consent', 'consent').typed<[choice: ConsentChoice], ConsentResult>(),
  deleteRecordings: call('account:delete-recordings').typed<[], OkResult>(),
  exportData: call('account:export').typed<[], ExportResult>(),
  deleteAccount: call('account:delete').typed<[], OkResult>(),
  onChanged: subscription('account:changed').typed<[account: Account | null]>(),
  onError: subscription('account:error').typed<[message: string]>(),
  onProgress: subscription('account:progress').typed<[stage: 'finishing']>(),
};

export const privacy = {
  sends: call('privacy:sends').typed<[], SendCategory[]>(),
  setDataset: call('privacy:dataset', 'on').typed<[on: boolean], DatasetResult>(),
};

export const org = {
  call: call('org:call', 'path', 'method', 'body').typed<
    [path: string, method: string, body?: unknown],
    OkResult & { body?: unknown }
  >(),
  invites: call('org:invites').typed<[], unknown[]>(),
  onInvites: subscription('org:invites').typed<[invites: unknown[]]>(),
};

export const teamchat = {
  call: call('teamchat:call', 'path', 'method', 'body').typed<
    [path: string, method: string, body: unknown],
    { ok: boolean; body: unknown }
  >(),
  open: call('teamchat:open', 'roomId'),
  send: call('teamchat:send', 'message'),
  close: call('teamchat:close'),
  onEvent: subscription('teamchat:event'),
};
