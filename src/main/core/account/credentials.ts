// Who is signed in: the token and the account record, encrypted by the operating system.
import { existsSync } from 'node:fs';
import { platform } from '../../../platform/current.ts';
import { type Account, readAccount } from '../../../shared/account/account.ts';
import { Emitter } from '../../../shared/basics/emitter.ts';
import { asRecord, asString, type UnknownRecord } from '../../../shared/basics/records.ts';
import { logger } from '../log/logger.ts';
import { OWNER_ONLY, readWhole, removePatiently, writeFileAtomic } from '../store/atomic-file.ts';
import { dataPath } from '../store/data-folder.ts';
import { isKeyShut } from '../store/install-key.ts';
import { forgetLateWrite, untilWritten } from '../store/until-written.ts';

const log = logger('account');

export const CREDENTIALS_FILE = 'credentials.json';

export interface SignInCredentials {
  token: string;
  /** Only stored. A token that the server no longer accepts is found out by the account refresh. */
  expiresAt: unknown;
  account: Account;
}

/** Holds over the file: a sign-in that could not be written, or a sign-out that could not delete it, stands. */
let known: { file: string; record: SignInCredentials | null } | undefined;

function readFromDisk(file: string): SignInCredentials | null {
  try {
    const { encryption } = platform();
    if (!encryption.isAvailable()) return null;
    const content = readWhole(file);
    if (!content) return null;
    const stored = asRecord(JSON.parse(encryption.decrypt(content)));
    const token = asString(stored.token);
    return token ? { token, expiresAt: stored.expiresAt, account: readAccount(stored.account) } : null;
  } catch {
    // Not ours to read, or not now. The file stays: a keyring that is locked now may open later.
    return null;
  }
}

/** Nobody has to unlock a keyring to dictate: the product API of this computer lends a sign-in, which is never stored. */
let borrowed: string | undefined;

/** One that the product API does not know any more tells nothing of the user's own. */
export function signInIsBorrowed(): boolean {
  return borrowed !== undefined && credentials()?.token === borrowed;
}

/** The user is signed in, and the system does not open what tells so. */
export function signInIsLocked(): boolean {
  const hasOwn = credentials() !== null && !signInIsBorrowed();
  return !hasOwn && existsSync(dataPath(CREDENTIALS_FILE)) && isKeyShut();
}

export function borrowSignIn(record: SignInCredentials): void {
  borrowed = record.token;
  known = { file: dataPath(CREDENTIALS_FILE), record };
}

export function returnSignIn(): void {
  if (borrowed && known?.record?.token === borrowed) known = undefined;
  borrowed = undefined;
}

const left = new Emitter();

/** The user signed out, or lost the account. What was fetched for them must not reach the next one. */
export const onSignedOut = left.on;

export function credentials(): SignInCredentials | null {
  const file = dataPath(CREDENTIALS_FILE);
  if (known?.file === file) return known.record;
  const record = readFromDisk(file);
  if (record) known = { file, record };
  return record;
}

export function account(): Account | null {
  return credentials()?.account ?? null;
}

/** Whether the user is signed in and has agreed to the data policy. Without it nothing starts, and nothing is sent. */
export function hasAgreed(): boolean {
  return account()?.policyAcknowledged === true;
}

export function save(record: SignInCredentials): void {
  const file = dataPath(CREDENTIALS_FILE);
  const { encryption } = platform();
  known = { file, record };
  if (record.token === borrowed) return;
  if (!encryption.isAvailable()) {
    return log.warn('the OS keyring is unavailable — signed in for this session only');
  }
  untilWritten(file, () => {
    // An older sign-in is not needed, but a file that cannot be read now cannot be replaced either.
    readWhole(file);
    writeFileAtomic(file, encryption.encrypt(JSON.stringify(record)), { mode: OWNER_ONLY });
  });
}

/** Lays `patch` over the saved account. Null when signed out. */
export function updateAccount(patch: UnknownRecord): Account | null {
  const record = credentials();
  if (record) save({ ...record, account: readAccount({ ...record.account, ...patch }) });
  return account();
}

export function forgetCredentials(): void {
  const file = dataPath(CREDENTIALS_FILE);
  known = { file, record: null };
  forgetLateWrite(file);
  try {
    removePatiently(file);
  } catch (error) {
    log.warn('could not remove credentials.json:', error);
  }
  left.emit();
}
