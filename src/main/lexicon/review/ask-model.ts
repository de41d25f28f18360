// Asks the clean-up route's models, in turn, what they make of a batch of spellings.
import { asRecord } from '../../../shared/basics/records.ts';
import { logger } from '../../core/log/logger.ts';
import { replyText } from '../../core/routes/chat-answer.ts';
import {
  correctionRoute,
  correctionTuning,
  type CorrectionRoute,
  type RouteSettings,
} from '../../core/routes/correction-routes.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { readReviews, type EntryReview } from './verdicts.ts';

const log = logger('vocabai');

/** For the whole batch, every model included. */
const REVIEW_DEADLINE_MS = 25_000;
const TOKENS_PER_SPELLING = 120;

function post(
  route: CorrectionRoute,
  model: string,
  spellings: readonly string[],
  signal: AbortSignal,
): Promise<Response> {
  const body = {
    model,
    messages: [
      { role: 'system', content: serverPrompt('vocab-suggest', 1) },
      { role: 'user', content: spellings.map((spelling) => `- ${spelling}`).join('\n') },
    ],
    temperature: 0,
    response_format: { type: 'json_object' },
    ...correctionTuning(route.provider, model, TOKENS_PER_SPELLING * spellings.length),
  };
  const headers = { Authorization: `Bearer ${route.key}`, 'Content-Type': 'application/json' };
  return fetch(route.url, { method: 'POST', headers, body: JSON.stringify(body), signal });
}

/** Undefined when the answer holds no list; throws when its content is not JSON. */
function reviewsIn(answer: unknown): EntryReview[] | undefined {
  const content = replyText(answer);
  if (!content) return undefined;
  const { entries } = asRecord(JSON.parse(content));
  return Array.isArray(entries) ? readReviews(entries) : undefined;
}

/** Empty when no model gave a usable answer. Never rejects. */
export async function askForReviews(
  settings: RouteSettings,
  spellings: readonly string[],
): Promise<EntryReview[]> {
  const route = correctionRoute(settings);
  if (!route.key || spellings.length === 0) return [];
  const deadline = AbortSignal.timeout(REVIEW_DEADLINE_MS);
  for (const model of route.models) {
    try {
      const response = await post(route, model, spellings, deadline);
      if (response.ok) {
        const reviews = reviewsIn(await response.json());
        if (reviews) return reviews;
        continue;
      }
      await response.body?.cancel();
      if (response.status === 401 || response.status === 403) return [];
      log.warn(`"${model}" answered ${response.status} — trying the next model`);
    } catch (error) {
      if (deadline.aborted) return [];
      log.warn(`"${model}" could not review the batch:`, error);
    }
  }
  return [];
}
