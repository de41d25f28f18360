// Asks a provider for its models, and for a first answer.
import type {
  FailedTrial,
  LocalModelServer,
  ProviderDraft,
  ProviderKind,
  ProviderModels,
  ProviderTrial,
  ProviderTrouble,
} from '../../../../shared/account/model-settings.ts';
import { pcmToWav } from '../../../../shared/audio/wav.ts';
import {
  asList,
  asRecord,
  asString,
  asTrimmed,
  parseJson,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { DEFAULT_WHISPER_MODEL } from '../../../../shared/settings/defaults.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { routes } from '../../routes/route-table.ts';
import { firstChoice } from '../../routes/chat-answer.ts';
import { outsideAddress } from '../../net/addresses.ts';
import { isWebPage, jsonRequest } from '../../net/answers.ts';
import { providerAddress, providerWords } from './provider-address.ts';

const LIST_LIMIT_MS = 8 * SECOND_MS;
/** A model on this computer may first have to be loaded from the disk. */
const TRIAL_LIMIT_MS = 90 * SECOND_MS;
/** A second of it, which every recogniser takes. */
const SILENCE = new Float32Array(16_000);

const NEARBY = [
  { name: 'Ollama', program: 'ollama' },
  { name: 'LM Studio', program: 'lmStudio' },
] as const;

export type ProviderAccess = { [Field in keyof ProviderDraft]: string };

function withKey(key: string): Record<string, string> {
  return key ? { authorization: `Bearer ${key}` } : {};
}

/** Its key is wrong, or missing. */
function refusalOf(status: number, body: string, key: string): FailedTrial {
  if (!key) return { ok: false, problem: 'no key', status };
  return { ok: false, problem: 'key', status, said: saidBy(body, key) };
}

/** In its own words, without the key. */
function saidBy(body: string, key: string): string | undefined {
  return providerWords(body).replaceAll(key || '\0', '•••') || undefined;
}

/** The models are null when no list of them is there. Throws when nothing answers. */
async function askForModels(address: string, key: string) {
  const url = providerAddress(address, '/models');
  if (!url) throw new TypeError('This is no web address.');
  const signal = AbortSignal.timeout(LIST_LIMIT_MS);
  const response = await fetch(url, { headers: withKey(key), signal });
  const text = await response.text();
  const { data } = asRecord(parseJson(text));
  const isList = response.ok && Array.isArray(data);
  const models = isList ? asList(data).flatMap((row) => asTrimmed(asRecord(row).id) || []) : null;
  const { status } = response;
  const refusal = refusesKey(status) ? refusalOf(status, text, key) : undefined;
  return { status, models, refusal, isWebPage: isWebPage(text) };
}

const refusesKey = (status: number) => status === 401 || status === 403;

/** What the program asks for by itself, where the user names no model. */
function usualModel(kind: ProviderKind): string {
  return kind === 'speech' ? DEFAULT_WHISPER_MODEL : routes().agentDeepseek;
}

/** Some providers have one model, and take any name for it. One that lists others does not. */
function needsName(kind: ProviderKind, listed: readonly string[]): boolean {
  return listed.length > 0 && !listed.includes(usualModel(kind));
}

/** Null when it is there to be used, as far as that shows without a call to its model. */
export async function providerTrouble(
  kind: ProviderKind,
  { address, model, key }: ProviderAccess,
): Promise<ProviderTrouble | null> {
  try {
    const { status, models, isWebPage: isNoProvider } = await askForModels(address, key);
    if (isNoProvider) return 'silent';
    // With 403, a key that may write but not list is turned away here alone.
    if (status === 401) return 'key';
    return !model && needsName(kind, models ?? []) ? 'no model' : null;
  } catch {
    return 'silent';
  }
}

/** Most providers answer only under "/v1", which is easily left out. */
export async function providerModels({
  address,
  key,
}: Omit<ProviderAccess, 'model'>): Promise<ProviderModels> {
  const given = address.trim().replace(/\/+$/, '');
  const tries = /\/v\d\w*$/.test(given) ? [given] : [given, `${given}/v1`];
  let refused: ProviderModels | undefined;
  for (const tried of tries) {
    const listed = await askForModels(tried, key).catch(() => null);
    if (listed?.models) return { address: tried, models: listed.models };
    if (listed?.refusal) refused ??= { address: tried, models: [], refusal: listed.refusal };
  }
  return refused ?? { address: given, models: [] };
}

/** Where no model is named, the list of them tells first whether the key is right, and whether a name is needed. */
export async function firstAnswer(kind: ProviderKind, access: ProviderAccess): Promise<ProviderTrial> {
  const { address, models, refusal } = await providerModels(access);
  if (refusal && !access.model) return refusal;
  return tryProvider(kind, { ...access, address }, models);
}

/** Those that answer, with the models that they have. */
export async function nearbyModelServers(): Promise<LocalModelServer[]> {
  const asked = NEARBY.map(async ({ name, program }) => {
    const address = outsideAddress(program);
    const answer = await askForModels(address, '').catch(() => null);
    return answer?.models ? [{ name, address, models: answer.models }] : [];
  });
  return (await Promise.all(asked)).flat();
}

function speechForm(model: string): FormData {
  const form = new FormData();
  form.append('file', new Blob([new Uint8Array(pcmToWav(SILENCE))], { type: 'audio/wav' }), 'silence.wav');
  form.append('model', model);
  return form;
}

const TRIALS: Record<ProviderKind, { endpoint: string; request: (model: string) => RequestInit }> = {
  language: {
    endpoint: '/chat/completions',
    request: (model) =>
      jsonRequest({ model, messages: [{ role: 'user', content: 'Answer with the one word "ready".' }] }),
  },
  speech: {
    endpoint: '/audio/transcriptions',
    request: (model) => ({ method: 'POST', body: speechForm(model) }),
  },
};

/** Silence has no words, so an empty text is an answer too. */
function hasAnswered(kind: ProviderKind, answer: UnknownRecord): boolean {
  if (kind === 'speech') return typeof answer.text === 'string';
  const message = asRecord(firstChoice(answer).message);
  return Boolean(
    asString(message.content) || asString(message.reasoning_content) || asString(message.reasoning),
  );
}

/** Nothing of a provider is there: no list of models, nor a word about one. */
function isUnknownPath(status: number, listed: readonly string[], said = ''): boolean {
  return status === 404 && listed.length === 0 && !/model/i.test(said);
}

/** One small call of the kind that the program makes. `listed` are the models that the provider names. */
async function tryProvider(
  kind: ProviderKind,
  { address, model, key }: ProviderAccess,
  listed: readonly string[],
): Promise<ProviderTrial> {
  const { endpoint, request } = TRIALS[kind];
  const url = providerAddress(address, endpoint);
  if (!url) return { ok: false, problem: 'address' };
  if (!model && needsName(kind, listed)) return { ok: false, problem: 'no model' };

  const { headers, ...rest } = request(model || usualModel(kind));
  const startedAt = Date.now();
  try {
    const response = await fetch(url, {
      ...rest,
      headers: { ...Object.fromEntries(new Headers(headers)), ...withKey(key) },
      signal: AbortSignal.timeout(TRIAL_LIMIT_MS),
    });
    const { status } = response;
    const text = await response.text();
    const said = saidBy(text, key);
    if (refusesKey(status)) return refusalOf(status, text, key);
    if (isWebPage(text) || isUnknownPath(status, listed, said)) return { ok: false, problem: 'path', status };
    if (!model && status >= 400 && status < 500) return { ok: false, problem: 'no model', status, said };
    if (!response.ok) {
      const isUnknownModel = listed.length > 0 && !listed.includes(model);
      const problem = isUnknownModel ? 'model' : status === 404 && !said ? 'path' : 'refused';
      return { ok: false, problem, status, said };
    }
    if (!hasAnswered(kind, asRecord(parseJson(text)))) return { ok: false, problem: 'no answer', said };
    return { ok: true, address, model: model || url.host, seconds: (Date.now() - startedAt) / SECOND_MS };
  } catch (error) {
    return { ok: false, problem: asRecord(error).name === 'TimeoutError' ? 'too slow' : 'unreachable' };
  }
}
