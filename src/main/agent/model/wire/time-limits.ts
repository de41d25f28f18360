// How long an attempt may take. Short while another route waits behind it, long on the last try.
import type { AskAgentOptions } from '../../../../shared/agent/model-call.ts';
import { sum } from '../../../../shared/basics/numbers.ts';

const FIRST_TRY_TIMEOUT_MS = 16_000;
const THINKING_FIRST_TRY_MS = 30_000;
const REQUEST_TIMEOUT_MS = 22_000;
const THINKING_TIMEOUT_MS = 45_000;
const REQUEST_RETRY_TIMEOUT_MS = 60_000;
const THINKING_RETRY_TIMEOUT_MS = 120_000;
/** The longest gap between two pieces of a stream. */
export const STREAM_STALL_MS = 20_000;

const FIRST_BYTE_MS = 8000;
const FIRST_BYTE_THINKING_MS = 18_000;
const FIRST_BYTE_CAP_MS = { plain: 18_000, thinking: 30_000 };
const FREE_TOKENS = 12_000;
const MS_PER_FURTHER_TOKEN = 0.35;
const IMAGES_MS = 3000;
const CHARS_PER_TOKEN = 4;
/** What is left for the answer itself after a slow first byte. */
const AFTER_FIRST_BYTE_MS = 8000;

export function firstByteBudget(thinking: boolean, tokens: number, images: number): number {
  const budget =
    (thinking ? FIRST_BYTE_THINKING_MS : FIRST_BYTE_MS) +
    Math.max(0, tokens - FREE_TOKENS) * MS_PER_FURTHER_TOKEN +
    (images > 0 ? IMAGES_MS : 0);
  return Math.round(Math.min(budget, FIRST_BYTE_CAP_MS[thinking ? 'thinking' : 'plain']));
}

export function timeLimits(
  { system, turns, think }: AskAgentOptions,
  { onlyRoute, isRetry }: { onlyRoute: boolean; isRetry: boolean },
): { overallMs: number; firstByteMs: number } {
  const thinking = think === true;
  const chars = system.length + sum(turns.map((turn) => turn.text.length));
  const images = sum(turns.map((turn) => turn.images?.length ?? 0));
  const firstByteMs = firstByteBudget(thinking, Math.round(chars / CHARS_PER_TOKEN), images);
  if (isRetry)
    return { firstByteMs, overallMs: thinking ? THINKING_RETRY_TIMEOUT_MS : REQUEST_RETRY_TIMEOUT_MS };
  if (onlyRoute) return { firstByteMs, overallMs: thinking ? THINKING_TIMEOUT_MS : REQUEST_TIMEOUT_MS };
  const firstTryMs = thinking ? THINKING_FIRST_TRY_MS : FIRST_TRY_TIMEOUT_MS;
  return { firstByteMs, overallMs: Math.max(firstTryMs, firstByteMs + AFTER_FIRST_BYTE_MS) };
}
