// The keys and sign-ins of remote tool servers, by the server's id: sealed on disk, and never written in the clear.
import { asRecord, isRecord, parseJson } from '../../../../shared/basics/records.ts';
import { logger } from '../../../core/log/logger.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { canSealFiles, readSealedText, writeSealedFile } from '../../../core/store/sealed.ts';
import type { AuthServerInfo } from '../oauth/discover.ts';
import type { RegisteredClient } from '../oauth/registration.ts';
import type { TokenSet } from '../oauth/tokens.ts';

const log = logger('mcp');

export interface ConnectorSecrets {
  /** Of a server that is signed in to with a key. */
  apiKey?: string;
  tokens?: TokenSet;
  /** Outlasts a sign-out, so that the next sign-in can use it again. */
  client?: RegisteredClient;
  /** Where the tokens came from, and what they are for. Both are needed to renew them. */
  authServer?: AuthServerInfo;
  resource?: string;
}

let kept: { file: string; byServer: Map<string, ConnectorSecrets> } | undefined;

function secrets(): Map<string, ConnectorSecrets> {
  const file = dataPath('mcp-connectors.sealed');
  if (kept?.file !== file) {
    // Only we can have sealed it.
    const stored = asRecord(parseJson(readSealedText(file) ?? '')) as Record<string, ConnectorSecrets>;
    const byServer = new Map(Object.entries(stored).filter(([, entry]) => isRecord(entry)));
    kept = { file, byServer };
  }
  return kept.byServer;
}

export function loadSecrets(id: string): ConnectorSecrets | null {
  return secrets().get(id) ?? null;
}

/** Null removes them. Where nothing can be sealed they last until the program ends. */
export function saveSecrets(id: string, entry: ConnectorSecrets | null): void {
  const byServer = secrets();
  if (entry) byServer.set(id, entry);
  else byServer.delete(id);
  if (!kept || !canSealFiles()) return;
  if (!writeSealedFile(kept.file, JSON.stringify(Object.fromEntries(byServer))))
    log.warn('could not seal the connector secrets; kept for this session only');
}

/** Whether the server is signed in to, as far as is known here. */
export function hasSignIn({ id, auth }: { id: string; auth?: string }): boolean {
  const entry = loadSecrets(id);
  return Boolean(auth === 'bearer' ? entry?.apiKey : entry?.tokens);
}
