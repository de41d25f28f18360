// The keys and sign-ins of remote tool servers, by the server's id: sealed on disk, and never written in the clear.
import { asRecord, isRecord } from '../../../../shared/basics/records.ts';
import { KeptState } from '../../../core/store/kept-state.ts';
import type { AuthServerInfo } from '../oauth/discover.ts';
import type { RegisteredClient } from '../oauth/registration.ts';
import type { TokenSet } from '../oauth/tokens.ts';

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

// Only we can have sealed it.
const isSecrets = (entry: unknown): entry is ConnectorSecrets => isRecord(entry);

const kept = new KeptState<Readonly<Record<string, ConnectorSecrets>>>(
  'mcp-connectors.sealed',
  (stored) =>
    Object.fromEntries(
      Object.entries(asRecord(stored)).flatMap(([id, entry]) => (isSecrets(entry) ? [[id, entry]] : [])),
    ),
  { sealed: true },
);

export function loadSecrets(id: string): ConnectorSecrets | null {
  return kept.current[id] ?? null;
}

/** Null removes them. Where nothing can be sealed they last until the program ends. */
export function saveSecrets(id: string, entry: ConnectorSecrets | null): void {
  kept.note(({ [id]: _before, ...others }) => (entry ? { ...others, [id]: entry } : others));
}

/** Whether the server is signed in to, as far as is known here. */
export function hasSignIn({ id, auth }: { id: string; auth?: string }): boolean {
  const entry = loadSecrets(id);
  return Boolean(auth === 'bearer' ? entry?.apiKey : entry?.tokens);
}
