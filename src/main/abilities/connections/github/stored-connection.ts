// The user's GitHub token, encrypted by the operating system in "github.bin".
import { platform } from '../../../../platform/current.ts';
import { asRecord, asString, asStrings, parseJson } from '../../../../shared/basics/records.ts';
import { logger } from '../../../core/log/logger.ts';
import {
  OWNER_ONLY,
  readWhole,
  removePatiently,
  UnreadableNow,
  writeFileAtomic,
} from '../../../core/store/atomic-file.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { canEncrypt, decryptBySystem } from '../../../core/store/install-key.ts';
import { forgetLateWrite, untilWritten } from '../../../core/store/until-written.ts';
import { setConnected } from '../connected-set.ts';

const log = logger('github');

export interface GithubConnection {
  token: string;
  scopes: string[];
  login: string | null;
  connectedAt: string;
}

/** Holds over the file: one that could not be written lasts until the program ends. */
let known: { file: string; connection: GithubConnection | null } | undefined;

function readConnection(value: unknown): GithubConnection | null {
  const { token, scopes, login, connectedAt } = asRecord(value);
  if (!asString(token)) return null;
  return {
    token: asString(token),
    scopes: asStrings(scopes),
    login: asString(login) || null,
    connectedAt: asString(connectedAt),
  };
}

export function githubConnection(): GithubConnection | null {
  const file = dataPath('github.bin');
  if (known?.file === file) return known.connection;
  let connection: GithubConnection | null = null;
  try {
    const bytes = readWhole(file);
    if (bytes) connection = readConnection(parseJson(decryptBySystem(bytes)));
  } catch (error) {
    // Not connected for now, while another program holds the file or the keyring is locked.
    if (error instanceof UnreadableNow || !canEncrypt()) return null;
  }
  known = { file, connection };
  setConnected('github', connection !== null);
  return connection;
}

export function keepGithubConnection(connection: GithubConnection | null): void {
  const file = dataPath('github.bin');
  known = { file, connection };
  setConnected('github', connection !== null);
  if (!connection) {
    forgetLateWrite(file);
    try {
      removePatiently(file);
    } catch (error) {
      log.warn('could not remove github.bin:', error);
    }
    return;
  }
  if (!canEncrypt())
    return log.warn('the OS keyring is unavailable — GitHub is connected for this session only');
  untilWritten(file, () => {
    // The old connection is not needed, but a file that cannot be read now cannot be replaced either.
    readWhole(file);
    writeFileAtomic(file, platform().encryption.encrypt(JSON.stringify(connection)), { mode: OWNER_ONLY });
  });
}

/** The next reading goes to the file again, as after a restart. */
export function forgetReadConnection(): void {
  known = undefined;
}
