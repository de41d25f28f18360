// Asks the clean-up route's models, in turn, what they make of a batch of spellings.
import { asRecord } from '../../../../shared/basics/records.ts';
import { logger } from '../../../core/log/logger.ts';
import { replyText } from '../../../core/routes/chat-answer.ts';
import { postChat } from '../../../core/routes/chat.ts';
import {
  correctionRoute,
  type CorrectionRoute,
  type RouteSettings,
} from '../../../core/routes/correction-routes.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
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
  const request = {
    route,
    model,
    system: serverPrompt('vocab-suggest', 1),
    user: spellings.map((spelling) => `- ${spelling}`).join('\n'),
    answerTokens: TOKENS_PER_SPELLING * spellings.length,
    extra: { response_format: { type: 'json_object' } },
  };
  return postChat(request, signal);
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
