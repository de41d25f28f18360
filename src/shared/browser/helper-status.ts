// What the pages are told about the browser helper.
import type { BrowserId } from './browsers.ts';
import type { ConnectRefusal } from './protocol.ts';

export type PairingOutcome =
  | ConnectRefusal
  | 'refused-origin'
  | 'paired'
  | 'session-rejected'
  | 'token-rejected'
  | 'not-from-store';

export interface PairingAttempt {
  at: number;
  outcome: PairingOutcome;
  extensionId: string | null;
  browser: BrowserId | null;
  detail?: string;
}

export type PairingAdvice =
  | 'unknown-extension'
  | 'signed-out'
  | 'declined'
  | 'session-ended'
  | 'wrong-code'
  | 'brave-blocked'
  | 'nothing-arrived';

export interface BridgeStatus {
  connected: boolean;
  /** The pairing code. */
  token: string;
  /** A pairing by account is on record. */
  paired: boolean;
  extensionId: string;
  /** The agent starts tasks that are said. Until a browser has been connected once, they wait. */
  takesSpoken: boolean;
}

export interface HelperStatus {
  attempt: PairingAttempt | null;
  /** When Connect was last pressed; 0 if never. */
  armedAt: number;
  extensionId: string;
  advice: PairingAdvice | null;
  connected: boolean;
  version: string;
  needsReload: boolean;
  minVersion: string;
  browser: BrowserId | null;
  /** The browser that instructions should speak of. */
  guide: BrowserId;
  guideLabel: string;
  extensionsUrl: string;
  defaultBrowser: BrowserId | null;
  installed: BrowserId[];
  /** The helper as it came with the program, ready to be loaded. */
  folder: string;
  agentOff: boolean;
  /** The address of the page that offers the download. */
  helperPage: string;
}

export interface OpenedExtensionsPage {
  ok: boolean;
  url: string;
  error?: string;
}
