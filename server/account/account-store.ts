// The one local account and its sign-ins. Tokens are kept only as hashes.
import { randomBytes, randomUUID } from 'node:crypto';
import os from 'node:os';
import path from 'node:path';
import { LOCAL_API_FOLDER } from '../../src/main/core/account/local-api/files.ts';
import { OWNER_ONLY } from '../../src/main/core/store/atomic-file.ts';
import { sha256Hex } from '../../src/main/core/store/digest.ts';
import { readStoredJson, writeStoredJson } from '../../src/main/core/store/stored-json.ts';
import { type Account, readAccount } from '../../src/shared/account/account.ts';
import { asList, asRecord, asString, isRecord, type UnknownRecord } from '../../src/shared/basics/records.ts';

/** A sign-in whose token the program lost is never revoked; this keeps them from piling up. */
const MAX_SESSIONS = 10;

interface Session {
  tokenHash: string;
  device: UnknownRecord;
  createdAt: string;
}

interface AccountState {
  user: Account | null;
  sessions: Session[];
}

function readState(value: unknown): AccountState {
  const { user, sessions } = asRecord(value);
  return {
    user: isRecord(user) ? readAccount(user) : null,
    sessions: asList(sessions)
      .map(asRecord)
      .map(({ tokenHash, device, createdAt }) => ({
        tokenHash: asString(tokenHash),
        device: asRecord(device),
        createdAt: asString(createdAt),
      })),
  };
}

const newToken = () => randomBytes(32).toString('base64url');

function newUser(): Account {
  const name = process.env.USERNAME || process.env.USER || path.basename(os.homedir()) || 'you';
  return {
    id: randomUUID(),
    email: `${name.toLowerCase().replace(/\s+/g, '.')}@localhost`,
    name,
    picture: null,
    policyAcknowledged: false,
    audioConsent: false,
    datasetConsent: false,
    createdAt: new Date().toISOString(),
  };
}

export class AccountStore {
  readonly #file: string;
  #lentHash: string | undefined;
  #state: AccountState;

  constructor(dataFolder: string) {
    this.#file = path.join(dataFolder, LOCAL_API_FOLDER, 'account.json');
    this.#state = readState(readStoredJson(this.#file, isRecord));
  }

  user(): Account | null {
    return this.#state.user;
  }

  /** The sign-ins, without anything of their tokens. */
  devices(): UnknownRecord[] {
    return this.#state.sessions.map(({ device, createdAt }) => ({ ...device, signedInAt: createdAt }));
  }

  accepts(token: string): boolean {
    const hash = sha256Hex(token);
    const isKnown =
      hash === this.#lentHash || this.#state.sessions.some(({ tokenHash }) => tokenHash === hash);
    return this.#state.user !== null && isKnown;
  }

  /** For the program itself, until this process ends. Null while nobody has an account. */
  lend(): { token: string; user: Account } | null {
    const { user } = this.#state;
    if (!user) return null;
    const token = newToken();
    this.#lentHash = sha256Hex(token);
    return { token, user };
  }

  /** Makes the account at the first sign-in. */
  signIn(device: UnknownRecord): { token: string; user: Account } {
    const token = newToken();
    const user = this.#state.user ?? newUser();
    const session = { tokenHash: sha256Hex(token), device, createdAt: new Date().toISOString() };
    this.#commit({ user, sessions: [...this.#state.sessions, session].slice(-MAX_SESSIONS) });
    return { token, user };
  }

  revoke(token: string): void {
    const hash = sha256Hex(token);
    const sessions = this.#state.sessions.filter(({ tokenHash }) => tokenHash !== hash);
    this.#commit({ ...this.#state, sessions });
  }

  update(patch: Partial<Account>): Account | null {
    const { user } = this.#state;
    if (user) this.#commit({ ...this.#state, user: { ...user, ...patch } });
    return this.user();
  }

  delete(): void {
    this.#commit({ user: null, sessions: [] });
  }

  /** Written first: what could not be stored is not believed either. */
  #commit(state: AccountState): void {
    writeStoredJson(this.#file, state, { indent: 2, mode: OWNER_ONLY });
    this.#state = state;
  }
}
