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
  /** It wants a key, and none is entered. */
  | 'no key'
  | 'key'
  | 'no model'
  | 'model'
  | 'refused'
  /** It answered without a word. */
  | 'no answer';

export type ProviderTrial = { ok: true; address: string; model: string; seconds: number } | FailedTrial;

/** What was set before stays in use. */
export interface FailedTrial {
  ok: false;
  problem: ProviderProblem;
  status?: number;
  said?: string;
}

/** The provider may be right, and only away or busy. */
export function mayAnswerLater({ problem }: FailedTrial): boolean {
  return problem === 'unreachable' || problem === 'too slow' || problem === 'refused';
}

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
  /** It lists them to nobody without the right key. */
  refusal?: FailedTrial;
}

/** Providers list all their models together, and only the names tell what each is for. */
const HEARS = /whisper|transcri|scribe|speech|listen|dictat|voxtral|parakeet|moonshine|\b(?:asr|stt)\b/i;
const NEITHER_HEARS_NOR_WRITES = /embed|rerank|moderation|text-to-speech|\btts\b/i;

const isUsable = (name: string) => !NEITHER_HEARS_NOR_WRITES.test(name);

/** The models that hear, or those that write. */
export function fittingModels(kind: ProviderKind, listed: readonly string[]): string[] {
  return listed.filter((name) => isUsable(name) && HEARS.test(name) === (kind === 'speech'));
}

/** The models to choose from. Names tell only what is likely, so the others follow. */
export function modelsFor(kind: ProviderKind, listed: readonly string[]): string[] {
  return [...new Set([...fittingModels(kind, listed), ...listed.filter(isUsable)])];
}

/** The one to begin with. Empty where several may be meant and no name tells: then the user chooses. */
export function likelyModel(kind: ProviderKind, listed: readonly string[]): string {
  const [first = '', ...others] = modelsFor(kind, listed);
  return others.length === 0 || fittingModels(kind, listed).length > 0 ? first : '';
}
