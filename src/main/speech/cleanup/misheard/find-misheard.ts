// Asks a fast model which words of a transcript were misheard. `applyMisheard` decides which of them change.
import { logger } from '../../../core/log/logger.ts';
import { askInTurn, type Attempt, type Outcome } from '../../../core/routes/ask-in-turn.ts';
import { ASK } from '../../../core/routes/ask-policies.ts';
import {
  candidatesOf,
  type CorrectionRoute,
  correctionRoutes,
  isReasoningModel,
  type RouteSettings,
  type TextCandidate,
} from '../../../core/routes/correction-routes.ts';
import { compatibleText, learnMissing } from '../../../core/routes/prompt-compat.ts';
import { bodyExcerpt, refusalOutcome } from '../../../core/routes/retry-rules.ts';
import { promptsMissing } from '../../../core/routes/server-prompts.ts';
import { type ChatRequest, discard, postChat, readCompletion } from '../../../core/routes/chat.ts';
import { type MisheardFix, parseMisheard } from './brief.ts';
import { logVerdict, ravelstyleEnabled } from './ravelstyle.ts';

const log = logger('misheard');

const MISHEARD_ANSWER_TOKENS = 400;
const LOGGED_BODY_CHARS = 160;

export interface MisheardCheck {
  fixes: MisheardFix[];
  model: string;
  ms: number;
}

/** One for each route, which thinks as little as possible. */
function quickestModel({ models }: CorrectionRoute): readonly string[] {
  return [...models].sort((a, b) => Number(isReasoningModel(a)) - Number(isReasoningModel(b))).slice(0, 1);
}

async function askForFixes(
  request: ChatRequest,
  model: string,
  signal: AbortSignal,
): Promise<Outcome<MisheardFix[]>> {
  const response = await postChat(request, signal);
  const missing = promptsMissing(response.headers);
  if (missing) {
    discard(response);
    learnMissing(missing);
    log.info(`the server has no text for ${missing} yet — skipped`);
    return { kind: 'end' };
  }
  if (!response.ok) {
    const excerpt = (await bodyExcerpt(response)).slice(0, LOGGED_BODY_CHARS);
    log.warn(`${model} answered ${response.status}: ${excerpt}`);
    return refusalOutcome(response);
  }
  const fixes = parseMisheard((await readCompletion(response)).content);
  if (fixes) return { kind: 'answer', answer: fixes };
  log.warn(`${model} did not answer with the list — nothing changed`);
  return { kind: 'end' };
}

/** Null when nothing usable came back. Never rejects. */
export async function findMisheard(
  settings: RouteSettings,
  transcript: string,
  brief: string,
  signal: AbortSignal,
): Promise<MisheardCheck | null> {
  const startedAt = Date.now();
  const { text: system, unresolved } = compatibleText(brief);
  if (unresolved.length > 0) {
    log.info(`the server does not have ${unresolved.join(', ')} yet — skipped`);
    return null;
  }

  async function ask({ route, model }: TextCandidate, { answers }: Attempt): Promise<Outcome<MisheardCheck>> {
    const request: ChatRequest = {
      route,
      model,
      answeredBy: answers.model,
      system,
      user: `<<<${transcript}>>>`,
      answerTokens: MISHEARD_ANSWER_TOKENS,
      purpose: 'dictation-misheard',
    };
    try {
      const outcome = await askForFixes(request, answers.model, signal);
      if (outcome.kind !== 'answer') return outcome;
      const { answer: fixes } = outcome;
      if (ravelstyleEnabled()) for (const fix of fixes) void logVerdict(request, transcript, fix, signal);
      return { kind: 'answer', answer: { fixes, model: answers.model, ms: Date.now() - startedAt } };
    } catch (error) {
      if (!signal.aborted) log.warn(`${answers.model} failed:`, error);
      return { kind: 'next model' };
    }
  }

  // The check runs beside the clean-up and must not outlast it, so the fast route leads in every mode.
  const routes = correctionRoutes({ ...settings, correctionMode: 'fast' }, 'dictation');
  return askInTurn(candidatesOf(routes, quickestModel), ASK.misheard, signal, ask).catch(() => null);
}
