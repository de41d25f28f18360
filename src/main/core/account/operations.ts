// What the account pages can ask of the server. Each operation answers with a result and never rejects.
import { platform } from '../../../platform/current.ts';
import type {
  Account,
  ConsentChoice,
  ConsentResult,
  Refusal,
  WorkspaceAction,
  WorkspaceResult,
} from '../../../shared/account/account.ts';
import { Emitter } from '../../../shared/basics/emitter.ts';
import { errorMessage, type OkResult } from '../../../shared/basics/errors.ts';
import { said, type Sayable } from '../../../shared/language/said.ts';
import { asNumber, asRecord, asString } from '../../../shared/basics/records.ts';
import { logger } from '../log/logger.ts';
import { isStorePackage, packageFullNameFrom } from '../machine/store-package.ts';
import { jsonRequest, readAnswer } from '../net/answers.ts';
import { noteMinimumAppVersion, readMinimumAppVersion } from '../routes/server-status.ts';
import { ACCOUNT_REQUEST_TIMEOUT_MS, call, failure, unreachable } from './api-call.ts';
import { account, credentials, forgetCredentials, signInIsBorrowed, updateAccount } from './credentials.ts';
import { signOut } from './sign-in/sign-out.ts';

const log = logger('account');

const SIGN_IN_FIRST = refusal('Sign in first.');
const WORKSPACE_UNREACHABLE = refusal(
  'Dorvane could not reach its server. Check the connection and try again.',
);
/** The status by which a server says that it offers no workspace. */
const NO_WORKSPACE = 503;

const deleted = new Emitter();

/** Whatever the server held of the user is gone. After a mere sign-out it still has it. */
export const onAccountDeleted = deleted.on;

function refusal(message: string): Refusal {
  return { ok: false, message };
}

function ask(path: string, options: RequestInit = {}): Promise<Response> {
  return call(path, options, ACCOUNT_REQUEST_TIMEOUT_MS);
}

function notReached(error: unknown): Refusal {
  log.warn('the server could not be reached:', errorMessage(error));
  return refusal(unreachable(error));
}

function installHeaders(): Record<string, string> {
  const { isPackaged, paths } = platform().app;
  if (!isStorePackage()) return { 'x-dorvane-channel': isPackaged ? 'installer' : 'dev' };
  const packageVersion = packageFullNameFrom(paths.exe)?.split('_')[1];
  return { 'x-dorvane-channel': 'store', ...(packageVersion && { 'x-dorvane-package': packageVersion }) };
}

/** Only a 401 or a 404 signs the user out. After any other failure the account stays as it was. */
export async function refreshAccount(): Promise<Account | null> {
  const token = credentials()?.token;
  if (!token) return null;
  // An answer for the previous user must not be written over the next one's record.
  const isSameUser = () => credentials()?.token === token;
  try {
    const response = await ask('/api/me', { headers: installHeaders() });
    if (!isSameUser()) return account();
    if ((response.status === 401 || response.status === 404) && !signInIsBorrowed()) signOut();
    if (!response.ok) return account();
    const answer = asRecord(await response.json());
    noteMinimumAppVersion(readMinimumAppVersion(answer));
    return isSameUser() ? updateAccount(asRecord(answer.user)) : account();
  } catch {
    return account();
  }
}

export async function setConsent(choice: ConsentChoice): Promise<ConsentResult> {
  if (!credentials()) return SIGN_IN_FIRST;
  try {
    const response = await ask('/api/me/consent', jsonRequest(choice));
    if (!response.ok) return refusal(await failure(response, 'That could not be saved.'));
    const answer = asRecord(await response.json());
    const consents = {
      policyAcknowledged: answer.policyAcknowledged === true,
      audioConsent: answer.audioConsent === true,
      datasetConsent: answer.datasetConsent === true,
    };
    return { ok: true, account: updateAccount(consents) };
  } catch (error) {
    return refusal(unreachable(error));
  }
}

export async function deleteRecordings(): Promise<OkResult<Sayable>> {
  if (!credentials()) return SIGN_IN_FIRST;
  try {
    const response = await ask('/api/me/audio', { method: 'DELETE' });
    if (!response.ok) return refusal(await failure(response, 'The recordings could not be deleted.'));
    const removed = asNumber(asRecord(await response.json()).removed);
    return {
      ok: true,
      message: removed === 1 ? said('Deleted 1 recording.') : said('Deleted {n} recordings.', { n: removed }),
    };
  } catch (error) {
    return notReached(error);
  }
}

export async function deleteAccount(): Promise<OkResult> {
  if (!credentials()) return SIGN_IN_FIRST;
  try {
    const response = await ask('/api/me', { method: 'DELETE' });
    if (!response.ok) return refusal(await failure(response, 'The account could not be deleted.'));
    // A company's filter may answer in the server's place, with a page and a status of 200.
    const { message } = asRecord(await response.json());
    // The token went with the account, so there is nothing to revoke.
    forgetCredentials();
    deleted.emit();
    return { ok: true, message: asString(message) };
  } catch (error) {
    return notReached(error);
  }
}

export async function workspaceState(): Promise<WorkspaceResult> {
  if (!credentials()) return SIGN_IN_FIRST;
  try {
    const response = await ask('/api/org');
    if (response.status === NO_WORKSPACE) return { ok: true, view: { org: null } };
    if (!response.ok) return refusal(await failure(response, 'The workspace could not be loaded.'));
    return { ok: true, view: asRecord(await response.json()) };
  } catch {
    return WORKSPACE_UNREACHABLE;
  }
}

export async function workspaceChange(action: WorkspaceAction, email: string): Promise<OkResult> {
  if (!credentials()) return SIGN_IN_FIRST;
  try {
    const response = await ask(`/api/org/${action}`, jsonRequest({ email }));
    const message = asString((await readAnswer(response)).message);
    if (!response.ok) return refusal(message || 'That did not work. Try again.');
    void refreshAccount();
    return { ok: true, message: message || 'Done.' };
  } catch {
    return WORKSPACE_UNREACHABLE;
  }
}
