// What the program and the helper extension say to each other: one JSON object in each text frame.
import type { UnknownRecord } from '../basics/records.ts';

export const BRIDGE_PORT = 39217;
/** Where the build puts the helper, under the program's root. */
export const EXTENSION_FOLDER = 'browser-extension';

/** 'unasked': there is no display on which the user could have been asked. */
export type ConnectRefusal = 'unknown-extension' | 'signed-out' | 'busy' | 'declined' | 'unasked';
export type SessionRefusal = 'unknown-token' | 'expired' | 'wrong-extension' | 'signed-out' | 'other-account';

export interface CommandResult {
  ok: boolean;
  result?: unknown;
  error?: string;
  /** The browser was told, and said nothing. */
  unanswered?: true;
}

/** Why a command failed that left a tab on the browser's own error page. */
export function couldNotLoad(url: string, tabId: number): string {
  return `${url} could not be loaded (tab ${tabId})`;
}

/** The tab that such a failure left, or undefined. */
export function tabLeftBy(error: string): number | undefined {
  const tabId = /could not be loaded \(tab (\d+)\)$/.exec(error)?.[1];
  return tabId === undefined ? undefined : Number(tabId);
}

export interface Hello {
  type: 'hello';
  /** From pairing by account. It is judged alone when `token`, the pairing code, is there too. */
  session?: string;
  token?: string;
  version: string;
  caps: string[];
  browser: string;
  /** "normal" for a copy from the store. */
  install: string;
  /** Only checks the token: such a connection is never sent a command. */
  probe?: boolean;
}

export type HelperMessage =
  | Hello
  | { type: 'connect' }
  /** Ahead of a hello: the program shows that it knows the secret, before it is told. */
  | { type: 'prove'; nonce: string }
  | { type: 'event'; name: string; data: unknown }
  /** Ignored. Traffic is what keeps a browser from putting the extension's worker to sleep. */
  | { type: 'keep-alive' }
  | ({ id: string } & CommandResult);

export type AppMessage =
  /** For each secret that it may be: the HMAC-SHA256 of the nonce under the secret's SHA-256, all in hexadecimal. */
  | { type: 'proof'; proofs: string[] }
  | { type: 'welcome'; session?: string }
  | { type: 'paired'; session: string; email: string }
  | { type: 'connect-pending' }
  | { type: 'connect-denied'; reason: ConnectRefusal }
  | { type: 'session-rejected'; reason: SessionRefusal | 'install-from-store'; storeUrl?: string }
  | { type: 'disconnected-by-app' }
  | { id: string; name: string; params: UnknownRecord };
