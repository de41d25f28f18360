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
import type {
  FailedTrial,
  LocalModelServer,
  ProviderDraft,
  ProviderKind,
  ProviderModels,
  ProviderSettings,
  ProviderState,
  ProviderTrial,
} from '../../account/model-settings.ts';
import type { SendCategory } from '../../account/send-categories.ts';
import type { OkResult } from '../../basics/errors.ts';
import type { Sayable } from '../../language/said.ts';
import type { OpenedRoom, RelayResult, RoomMessage, WorkspaceInvite } from '../../team/workspace.ts';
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
  deleteRecordings: call('account:delete-recordings').typed<[], OkResult<Sayable>>(),
  exportData: call('account:export').typed<[], ExportResult>(),
  deleteAccount: call('account:delete').typed<[], OkResult>(),
  onChanged: subscription('account:changed').typed<[account: Account | null]>(),
  onError: subscription('account:error').typed<[message: string]>(),
  onProgress: subscription('account:progress').typed<[stage: 'finishing']>(),
};

/** The language model and the speech provider behind the local API. */
export const models = {
  /** Null when a hosted service is in use. */
  settings: call('models:settings').typed<[], Record<ProviderKind, ProviderSettings> | null>(),
  /** The model servers that answer on this computer. */
  nearby: call('models:nearby').typed<[], LocalModelServer[]>(),
  list: call('models:list', 'kind', 'draft').typed<
    [kind: ProviderKind, draft: ProviderDraft],
    ProviderModels
  >(),
  /** Asks for a first answer, and saves what gave one. Null when the address was emptied, which removes the provider. */
  save: call('models:save', 'kind', 'draft').typed<
    [kind: ProviderKind, draft: ProviderDraft],
    ProviderTrial | null
  >(),
  /** Saves them without an answer. Null once that is done. */
  keep: call('models:keep', 'kind', 'draft').typed<
    [kind: ProviderKind, draft: ProviderDraft],
    FailedTrial | null
  >(),
  /** Asks each that is set whether it is there. The others are null. */
  states: call('models:states').typed<[], Record<ProviderKind, ProviderState | null>>(),
  onChanged: subscription('models:changed').typed<[]>(),
};

export const privacy = {
  sends: call('privacy:sends').typed<[], SendCategory[]>(),
  setDataset: call('privacy:dataset', 'on').typed<[on: boolean], DatasetResult>(),
};

export const org = {
  call: call('org:call', 'path', 'method', 'body').typed<
    [path: string, method: 'GET' | 'POST', body?: unknown],
    RelayResult
  >(),
  invites: call('org:invites').typed<[], WorkspaceInvite[]>(),
  onInvites: subscription('org:invites').typed<[invites: WorkspaceInvite[]]>(),
};

export const teamchat = {
  call: call('teamchat:call', 'path', 'method', 'body').typed<
    [path: string, method: 'GET' | 'POST', body?: unknown],
    RelayResult
  >(),
  open: call('teamchat:open', 'roomId').typed<[roomId: string], OpenedRoom>(),
  /** False when the room's connection is down. Nothing is kept for later. */
  send: call('teamchat:send', 'message').typed<[message: RoomMessage], boolean>(),
  close: call('teamchat:close').typed<[], boolean>(),
  onEvent: subscription('teamchat:event').typed<[event: unknown]>(),
};
