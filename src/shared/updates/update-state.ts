// What the pages are told about updates.
import type { OkResult } from '../basics/errors.ts';
import type { Said, Sayable } from '../language/said.ts';

export interface UpdateOffer {
  version: string;
  /** The full path of an installer in the feed folder; empty for a download. */
  file: string;
  url?: string;
  /** In bytes; 0 when unknown. */
  size: number;
  releasedAt: string;
  notes: string;
  /** The installer's published SHA-512, in Base64. */
  sha512?: string;
}

export type UpdateStage = 'idle' | 'available' | 'downloading' | 'ready' | 'installing' | 'failed';

export interface UpdateState {
  stage: UpdateStage;
  /** The version on offer. */
  version: string | null;
  received: number;
  total: number;
  error: Sayable | null;
  /** The version that this launch was updated to, until the user dismisses the notice. */
  justUpdated: string | null;
  /** Why the last update did not land. */
  lastFailure: Said | null;
  /** The server's minimum version, while the running one is below it. */
  tooOld: string | null;
  /** The version that the program must be updated to. */
  required: string | null;
  /** How this install gets its updates. */
  via: 'store' | 'install' | 'website';
  /** True while the program is locked for an update. */
  mandatory: boolean;
}

export interface UpdateOutcome extends OkResult<Sayable> {
  /** Nothing went wrong: `message` only says what is happening instead. */
  pending?: boolean;
}

export interface UpdatePage {
  running: string;
  /** Where updates come from: a folder, an address or the Store. */
  feed: string;
  store: boolean;
  available: UpdateOffer | null;
  serverBehind: string | null;
  lastCheckedAt: number | null;
  notes: string[];
}
