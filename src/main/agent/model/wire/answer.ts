// Reads a chat-completions answer, whole or as a stream of events.
import type { AskAgentOptions, ModelUsage } from '../../../../shared/agent/model-call.ts';
import {
  asNumber,
  asRecord,
  asString,
  isRecord,
  parseJson,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { firstChoice } from '../../../core/routes/chat-answer.ts';
import { streamEvents, tellText } from '../../../core/routes/event-stream.ts';

const SAY_FIELD = /"say"\s*:\s*("(?:[^"\\]|\\[^])*")/;
const SKILL = String.raw`[a-z0-9][a-z0-9._-]{0,63}@\d{1,6}`;
const SERVED_SKILLS = new RegExp(`^${SKILL}(?:,${SKILL}){0,3}$`);

const OPENS_THINKING = /^\s*<think>/;
/** Some models begin inside the block, and only close it. What begins as an answer in JSON may speak of one. */
const THINKING = /^\s*(?:<think>|[^\s{[`<]).*?<\/think>\s*/s;

export interface ModelAnswer {
  text: string;
  reasoning: string;
  model: string | null;
  usage: ModelUsage | null;
  truncated: boolean;
  firstTokenAt?: number;
}

function readUsage(value: unknown): ModelUsage | null {
  if (!isRecord(value)) return null;
  const cacheHitTokens = asNumber(value.prompt_cache_hit_tokens);
  const cacheMissTokens = asNumber(value.prompt_cache_miss_tokens);
  const counted = cacheHitTokens + cacheMissTokens;
  return {
    promptTokens: asNumber(value.prompt_tokens, counted),
    cacheHitTokens,
    cacheMissTokens,
    completionTokens: asNumber(value.completion_tokens),
    hitRate: counted > 0 ? cacheHitTokens / counted : 0,
  };
}

/** A whole answer and a streamed piece differ only in the key that holds their text. */
function readPiece(body: UnknownRecord, key: 'message' | 'delta'): ModelAnswer {
  const choice = firstChoice(body);
  const message = asRecord(choice[key]);
  return {
    text: asString(message.content),
    reasoning: asString(message.reasoning_content) || asString(message.reasoning),
    model: asString(body.model) || null,
    usage: readUsage(body.usage),
    truncated: choice.finish_reason === 'length',
  };
}

export async function readWholeAnswer(response: Response): Promise<ModelAnswer> {
  return readPiece(asRecord(await response.json()), 'message');
}

/** Many models that run on the user's own computer think aloud, in the answer itself. */
export function withoutThinking(text: string): string {
  return text.replace(THINKING, '');
}

/** Nothing while the model still thinks. */
function answerSoFar(text: string): string {
  if (!OPENS_THINKING.test(text)) return text;
  const answer = withoutThinking(text);
  return OPENS_THINKING.test(answer) ? '' : answer;
}

/** The `say` value of a reply that is still arriving, once its closing quote is there. */
function readPartialSay(text: string): string | null {
  const say = parseJson(SAY_FIELD.exec(text)?.[1] ?? '');
  return typeof say === 'string' ? say : null;
}

export async function readStreamedAnswer(
  response: Response,
  { onSay, onText }: AskAgentOptions,
  onPiece: () => void,
): Promise<ModelAnswer> {
  const answer: ModelAnswer = { text: '', reasoning: '', model: null, usage: null, truncated: false };
  if (!response.body) return answer;
  let awaitsSay = Boolean(onSay);
  for await (const event of streamEvents(response.body, onPiece)) {
    const piece = readPiece(event, 'delta');
    answer.usage = piece.usage ?? answer.usage;
    answer.truncated ||= piece.truncated;
    answer.model ??= piece.model;
    answer.reasoning += piece.reasoning;
    if (!piece.text) continue;
    answer.firstTokenAt ??= Date.now();
    answer.text += piece.text;
    const text = answerSoFar(answer.text);
    if (!text) continue;
    tellText(onText, text);
    const say = awaitsSay && readPartialSay(text);
    if (say) {
      awaitsSay = false;
      tellText(onSay, say);
    }
  }
  return answer;
}

export function servedSkills(headers: Headers): string | undefined {
  const named = headers.get('x-dorvane-skills')?.trim() ?? '';
  return SERVED_SKILLS.test(named) ? named : undefined;
}
