// One user name and password for each site, encrypted by the operating system. A password leaves here only to be typed.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import {
  asList,
  asNumber,
  asString,
  isRecord,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import type { LoginInput, LoginView } from '../../../../shared/credentials/records.ts';
import { logger } from '../../../core/log/logger.ts';
import { OWNER_ONLY, removePatiently } from '../../../core/store/atomic-file.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { canEncrypt } from '../../../core/store/install-key.ts';
import { readJsonOrCopy, writeStoredJson } from '../../../core/store/stored-json.ts';
import { NO_ENCRYPTION, sealList, unsealBody } from '../sealing.ts';
import { hostOf } from './host-of.ts';

const log = logger('credentials');

const SAVED_LOGINS_FILE = 'saved-logins.json';

const UNREADABLE = 'The saved logins could not be read on this account, so nothing was changed.';

export interface SavedLogin extends LoginView {
  secret: string;
}

export type UseOutcome =
  | { ok: true; label: string; username: string }
  | { ok: false; label?: string; why: string };

function loginOf({ host, label, username, secret, addedAt, usedAt }: UnknownRecord): SavedLogin {
  return {
    host: asString(host),
    label: asString(label),
    username: asString(username),
    secret: asString(secret),
    addedAt: asNumber(addedAt),
    ...(typeof usedAt === 'number' && { usedAt }),
  };
}

function decrypted(body: string): unknown {
  try {
    return unsealBody(body);
  } catch (error) {
    log.error(
      'the vault could not be decrypted on this account:',
      error instanceof Error ? error.name : 'Error',
    );
    return undefined;
  }
}

/** With their passwords. Null when there is a file that cannot be read. */
export function readLogins({ encryptedOnly = false } = {}): SavedLogin[] | null {
  const file = readJsonOrCopy(dataPath(SAVED_LOGINS_FILE), isRecord);
  if (file.state !== 'ok') return file.state === 'missing' ? [] : null;
  const { body, plain } = file.value;
  const stored = typeof body === 'string' ? decrypted(body) : asList(encryptedOnly ? [] : plain);
  return Array.isArray(stored) ? stored.filter(isRecord).map(loginOf) : null;
}

/** Throws, leaving the file as it is, when it cannot be read or the new list cannot be encrypted. */
function changeLogins(change: (logins: SavedLogin[]) => SavedLogin[]): void {
  if (!canEncrypt()) throw new Error(NO_ENCRYPTION);
  const logins = readLogins();
  if (!logins) throw new Error(UNREADABLE);
  writeStoredJson(dataPath(SAVED_LOGINS_FILE), sealList(change(logins)), { mode: OWNER_ONLY });
}

function viewOf({ secret: _secret, ...view }: SavedLogin): LoginView {
  return view;
}

function loginFor(site: string): SavedLogin | undefined {
  const host = hostOf(site);
  return host ? readLogins()?.find((login) => login.host === host) : undefined;
}

export function listCredentials(): LoginView[] {
  return (readLogins() ?? []).map(viewOf).toSorted((one, other) => one.host.localeCompare(other.host));
}

export function credentialFor(site: string): LoginView | null {
  const login = loginFor(site);
  return login ? viewOf(login) : null;
}

/** Replaces the site's login. */
export function saveCredential(given: LoginInput): LoginView {
  const host = hostOf(given.host);
  if (!host) throw new Error('a credential needs a website');
  if (!given.secret) throw new Error('a credential needs a password');
  const login = {
    host,
    label: given.label?.trim() || host,
    username: given.username?.trim() ?? '',
    secret: given.secret,
    addedAt: Date.now(),
  };
  changeLogins((logins) => [...logins.filter((other) => other.host !== host), login]);
  return viewOf(login);
}

export function forgetCredential(site: string): boolean {
  const host = loginFor(site)?.host;
  if (host) changeLogins((logins) => logins.filter((login) => login.host !== host));
  return host !== undefined;
}

export function forgetAllCredentials(): void {
  removePatiently(dataPath(SAVED_LOGINS_FILE));
}

/** `filler` types the password and says whether it could. Never throws. */
export async function useCredential(
  site: string,
  filler: (password: string) => Promise<boolean>,
): Promise<UseOutcome> {
  const login = loginFor(site);
  if (!login?.secret)
    return { ok: false, why: `there is no saved password for ${hostOf(site) || 'that site'}` };
  const { host, label, username, secret } = login;
  try {
    if (!(await filler(secret)))
      return { ok: false, label, why: 'the password could not be typed into that field' };
  } catch (error) {
    return { ok: false, label, why: errorMessage(error) };
  }
  try {
    changeLogins((logins) =>
      logins.map((other) => (other.host === host ? { ...other, usedAt: Date.now() } : other)),
    );
  } catch {
    // The password has been typed, whether or not that can be noted.
  }
  return { ok: true, label, username };
}
