// The language model and the speech provider, as their form shows and changes them.

export const PROVIDER_KINDS = ['language', 'speech'] as const;
export type ProviderKind = (typeof PROVIDER_KINDS)[number];

/** A key is never shown again. */
export interface ProviderSettings {
  address: string;
  model: string;
  hasKey: boolean;
  /** What the environment sets, which the form cannot change. */
  fixed: ('address' | 'model' | 'key')[];
}

export interface ProviderDraft {
  address: string;
  model: string;
  /** Null keeps the one that is set. */
  key: string | null;
}

/** A model server that answers on this computer. */
export interface LocalModelServer {
  name: string;
  address: string;
  models: string[];
}

export type ProviderProblem =
  /** It is not a web address. */
  | 'address'
  | 'unreachable'
  | 'too slow'
  /** Something answers there, but not under this path. */
  | 'path'
  | 'key'
  | 'no model'
  | 'model'
  | 'refused'
  /** It answered without a word. */
  | 'no answer';

export type ProviderTrial =
  | { ok: true; address: string; model: string; seconds: number }
  | { ok: false; problem: ProviderProblem; status?: number; said?: string };

/** What keeps a provider that is set from being used. */
export type ProviderTrouble = 'silent' | 'key' | 'no model';

export interface ProviderState {
  address: string;
  /** Null while it answers. */
  trouble: ProviderTrouble | null;
}

export interface ProviderModels {
  /** As given, or mended where the provider answers only under "/v1". */
  address: string;
  /** Empty where it lists none. */
  models: string[];
}
