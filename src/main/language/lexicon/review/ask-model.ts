// Asks the clean-up route's models, in turn, what they make of a batch of spellings.
import { asRecord } from '../../../../shared/basics/records.ts';
import { logger } from '../../../core/log/logger.ts';
import { replyText } from '../../../core/routes/chat-answer.ts';
import { askInTurn, type Attempt, type Outcome } from '../../../core/routes/ask-in-turn.ts';
import { ASK } from '../../../core/routes/ask-policies.ts';
import { type ChatRequest, discard, postChat } from '../../../core/routes/chat.ts';
import {
  candidatesOf,
  correctionRoute,
  type RouteSettings,
  type TextCandidate,
} from '../../../core/routes/correction-routes.ts';
import { refusalOutcome } from '../../../core/routes/retry-rules.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { readReviews, type EntryReview } from './verdicts.ts';

const log = logger('vocabai');

const TOKENS_PER_SPELLING = 120;

/** Undefined when the answer holds no list; throws when its content is not JSON. */
function reviewsIn(answer: unknown): EntryReview[] | undefined {
  const content = replyText(answer);
  if (!content) return undefined;
  const { entries } = asRecord(JSON.parse(content));
  return Array.isArray(entries) ? readReviews(entries) : undefined;
}

async function ask(
  spellings: readonly string[],
  { route, model }: TextCandidate,
  { answers, signal }: Attempt,
): Promise<Outcome<EntryReview[]>> {
  const request: ChatRequest = {
    route,
    model,
    answeredBy: answers.model,
    system: serverPrompt('vocab-suggest', 1),
    user: spellings.map((spelling) => `- ${spelling}`).join('\n'),
    answerTokens: TOKENS_PER_SPELLING * spellings.length,
    extra: { response_format: { type: 'json_object' } },
  };
  try {
    const response = await postChat(request, signal);
    if (!response.ok) {
      discard(response);
      log.warn(`${answers.model} answered ${response.status}`);
      return refusalOutcome(response);
    }
    const reviews = reviewsIn(await response.json());
    return reviews ? { kind: 'answer', answer: reviews } : { kind: 'next model' };
  } catch (error) {
    if (!signal.aborted) log.warn(`${answers.model} could not review the batch:`, error);
    return { kind: 'next model' };
  }
}

/** Empty when no model gave a usable answer. Never rejects. */
export async function askForReviews(
  settings: RouteSettings,
  spellings: readonly string[],
): Promise<EntryReview[]> {
  const route = correctionRoute(settings);
  if (!route.key || spellings.length === 0) return [];
  const reviews = await askInTurn(candidatesOf([route]), ASK.spellings, undefined, (candidate, attempt) =>
    ask(spellings, candidate, attempt),
  );
  return reviews ?? [];
}
