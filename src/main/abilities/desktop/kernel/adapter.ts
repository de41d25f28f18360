// Nothing calls it yet: the contract of an adapter: one way of acting on the computer, among which the kernel chooses.
import type { ActionEvidence, Execution, StateFingerprint } from './action-proof.ts';
import type { ActionKind, AdapterId } from './adapter-ranks.ts';

export interface Action {
  kind: ActionKind;
  /** Names it in the timeline. */
  label?: string;
  /** By kind: an address, a control's text or number, an app, a key combination or a path. */
  target?: string;
  text?: string;
  /** For a "domain" action. */
  operation?: string;
}

export interface ActResult {
  execution: Execution;
  detail?: string;
  evidence?: ActionEvidence[];
  appState?: Record<string, string>;
}

export interface Adapter {
  id: AdapterId;
  act(action: Action): Promise<ActResult>;
  reachable?(action: Action): boolean | Promise<boolean>;
  observe?(): Promise<StateFingerprint | null>;
  release?(): unknown;
}

/** For what an adapter does not do. */
export function rejected(detail: string): ActResult {
  return { execution: 'rejected', detail };
}

export function actFailed(detail: string): ActResult {
  return { execution: 'failed', detail };
}

export function outcomeOf({ ok, error }: { ok: boolean; error?: string }, otherwise: string): ActResult {
  return ok ? { execution: 'accepted' } : actFailed(error || otherwise);
}
