// Asks a model to repair words that were split, doubled or lost where two pieces meet.
import { logger } from '../../../core/log/logger.ts';
import { askInTurn, type Attempt, type Outcome } from '../../../core/routes/ask-in-turn.ts';
import { ASK } from '../../../core/routes/ask-policies.ts';
import {
  candidatesOf,
  correctionRoute,
  type RouteSettings,
  type TextCandidate,
} from '../../../core/routes/correction-routes.ts';
import { refusalOutcome } from '../../../core/routes/retry-rules.ts';
import { promptsMissing, serverPrompt } from '../../../core/routes/server-prompts.ts';
import { answerCap, type ChatRequest, discard, postChat, readCompletion } from '../../../core/routes/chat.ts';
import { inAnotherScript, unwrapReply } from '../calls/reply.ts';

const log = logger('chunks');

const HEALING_SYSTEM_PROMPT = serverPrompt('dictation-heal', 1);
const MAX_LENGTH_CHANGE = 0.25;

function vetted(repair: string, text: string): string {
  if (inAnotherScript(repair, text)) {
    log.warn('seam repair answered in another language — keeping the stitched text');
    return '';
  }
  const change = repair.length / text.length - 1;
  if (Math.abs(change) <= MAX_LENGTH_CHANGE) return repair;
  log.warn(`seam repair changed the length by ${Math.round(change * 100)}% — keeping the stitched text`);
  return '';
}

async function askForRepair(
  { route, model }: TextCandidate,
  { answers, signal }: Attempt,
  text: string,
): Promise<Outcome<string>> {
  const request: ChatRequest = {
    route,
    model,
    answeredBy: answers.model,
    system: HEALING_SYSTEM_PROMPT,
    user: `TEXT:\n<<<${text}>>>`,
    answerTokens: answerCap(text.length),
    purpose: 'dictation-heal',
  };
  try {
    const response = await postChat(request, signal);
    const missing = promptsMissing(response.headers);
    if (missing) {
      discard(response);
      log.warn(`the server has no text for ${missing} — keeping the stitched text`);
      return { kind: 'end' };
    }
    if (!response.ok) {
      discard(response);
      log.warn(`seam repair on ${answers.model} returned ${response.status}`);
      return refusalOutcome(response);
    }
    const { content, cutOff } = await readCompletion(response);
    const repair = unwrapReply(content, text);
    return repair && !cutOff ? { kind: 'answer', answer: vetted(repair, text) } : { kind: 'next model' };
  } catch (error) {
    if (!signal.aborted) log.warn(`seam repair failed on ${answers.model}:`, error);
    return { kind: 'next model' };
  }
}

/** The repaired text, or "" when the stitched text is to stay. Never rejects. */
export async function healSeams(
  settings: RouteSettings,
  stitched: string,
  signal?: AbortSignal,
): Promise<string> {
  const text = stitched.trim();
  const route = correctionRoute(settings);
  if (!text || !route.key) return '';
  const repair = await askInTurn(candidatesOf([route]), ASK.seams, signal, (candidate, attempt) =>
    askForRepair(candidate, attempt, text),
  ).catch(() => null);
  return repair ?? '';
}
