// The keys with which programs on this computer reach `/mcp`. Only their hashes are kept.
import { randomBytes, randomUUID } from 'node:crypto';
import path from 'node:path';
import { LOCAL_API_FOLDER } from '../../src/main/core/account/local-api/files.ts';
import { logger } from '../../src/main/core/log/logger.ts';
import { OWNER_ONLY } from '../../src/main/core/store/atomic-file.ts';
import { sha256Hex } from '../../src/main/core/store/digest.ts';
import { readStoredJson, writeStoredJson } from '../../src/main/core/store/stored-json.ts';
import { errorMessage } from '../../src/shared/basics/errors.ts';
import { asList, asNumber, asRecord, asString, isRecord } from '../../src/shared/basics/records.ts';
import { DAY_MS } from '../../src/shared/basics/time.ts';
import {
  type AccessKey,
  type ClaudeActivity,
  type KeyRequest,
  readAccessKeys,
  readActivity,
} from '../../src/shared/team/claude-access.ts';

const log = logger('server');

const PREFIX = 'dvk_';
const SHOWN_CHARS = PREFIX.length + 4;
const MAX_KEYS = 50;
const MAX_ACTIVITY = 50;

interface StoredKey extends AccessKey {
  hash: string;
  /** In ms; 0 for one that lasts until it is revoked. */
  expiresAt: number;
}

interface Stored {
  /** Where the server listened last, so that the address that an assistant was given stays true. */
  port: number;
  keys: StoredKey[];
  activity: ClaudeActivity[];
}

function readStored(value: unknown): Stored {
  const { port, keys, activity } = asRecord(value);
  return {
    port: asNumber(port),
    keys: asList(keys).flatMap((entry) => {
      const { hash, expiresAt } = asRecord(entry);
      return readAccessKeys([entry]).map((key) => ({
        ...key,
        hash: asString(hash),
        // One that cannot be read has expired.
        expiresAt: asNumber(expiresAt, 1),
      }));
    }),
    activity: readActivity(activity),
  };
}

const isLive = ({ expiresAt }: StoredKey) => expiresAt === 0 || expiresAt > Date.now();

export class AccessKeys {
  readonly #file: string;
  #stored: Stored;
  #port = 0;

  constructor(dataFolder: string) {
    this.#file = path.join(dataFolder, LOCAL_API_FOLDER, 'access-keys.json');
    this.#stored = readStored(readStoredJson(this.#file, isRecord));
  }

  /** Without anything of the keys themselves. */
  list(): AccessKey[] {
    return this.#stored.keys.filter(isLive).map(({ hash: _hash, expiresAt: _expiresAt, ...key }) => key);
  }

  activity(): ClaudeActivity[] {
    return this.#stored.activity;
  }

  /** 0 for any, while no assistant holds the address. */
  preferredPort(): number {
    return this.list().length > 0 ? this.#stored.port : 0;
  }

  listensOn(port: number): void {
    this.#port = port;
    if (this.list().length > 0 && this.#stored.port !== port) this.#note({});
  }

  /** The key, which is never to be had again. Null when there are too many. */
  make({ label, scopes, days }: KeyRequest): string | null {
    const keys = this.#stored.keys.filter(isLive);
    if (keys.length >= MAX_KEYS) return null;
    const key = PREFIX + randomBytes(32).toString('base64url');
    const made: StoredKey = {
      id: randomUUID(),
      label,
      display: `${key.slice(0, SHOWN_CHARS)}…`,
      scopes,
      created_at: new Date().toISOString(),
      last_used_at: null,
      hash: sha256Hex(key),
      expiresAt: days ? Date.now() + days * DAY_MS : 0,
    };
    this.#commit({ keys: [made, ...keys] });
    return key;
  }

  revoke(id: string): boolean {
    const keys = this.#stored.keys.filter((key) => key.id !== id);
    if (keys.length === this.#stored.keys.length) return false;
    this.#commit({ keys });
    return true;
  }

  find(key: string): AccessKey | undefined {
    const hash = sha256Hex(key);
    return this.#stored.keys.find((stored) => stored.hash === hash && isLive(stored));
  }

  noteCall({ id, label }: AccessKey, tool: string, outcome: 'ok' | 'refused' | 'failed'): void {
    const at = new Date().toISOString();
    this.#note({
      keys: this.#stored.keys.map((key) => (key.id === id ? { ...key, last_used_at: at } : key)),
      activity: [{ at, via: label, tool, outcome }, ...this.#stored.activity].slice(0, MAX_ACTIVITY),
    });
  }

  /** What they were used for stays on show. */
  endAll(): void {
    this.#stored = { ...this.#stored, keys: [] };
    this.#note({});
  }

  /** They go with the account. */
  forget(): void {
    this.#commit({ keys: [], activity: [] });
  }

  /** For what nothing may fail for. */
  #note(change: Partial<Stored>): void {
    try {
      this.#commit(change);
    } catch (error) {
      log.warn('could not store a change of the access keys:', errorMessage(error));
    }
  }

  /** Written first: a key that could not be stored does not work either. */
  #commit(change: Partial<Stored>): void {
    const next = { ...this.#stored, ...change, port: this.#port };
    writeStoredJson(this.#file, next, { indent: 2, mode: OWNER_ONLY });
    this.#stored = next;
  }
}
