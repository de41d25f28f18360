// Asks a fast model which words of a transcript were misheard. `applyMisheard` decides which of them change.
import { logger } from '../../../core/log/logger.ts';
import {
  correctionRoutes,
  isReasoningModel,
  type RouteSettings,
} from '../../../core/routes/correction-routes.ts';
import { compatibleText, learnMissing } from '../../../core/routes/prompt-compat.ts';
import { bodyExcerpt } from '../../../core/routes/retry-rules.ts';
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

async function askForFixes(
  request: ChatRequest,
  signal: AbortSignal,
): Promise<MisheardFix[] | 'skipped' | 'failed'> {
  const response = await postChat(request, signal);
  const missing = promptsMissing(response.headers);
  if (missing) {
    discard(response);
    learnMissing(missing);
    log.info(`the server has no text for ${missing} yet — skipped`);
    return 'skipped';
  }
  if (!response.ok) {
    const excerpt = (await bodyExcerpt(response)).slice(0, LOGGED_BODY_CHARS);
    log.warn(`"${request.model}" answered ${response.status}: ${excerpt}`);
    return 'failed';
  }
  const fixes = parseMisheard((await readCompletion(response)).content);
  if (!fixes) log.warn(`"${request.model}" did not answer with the list — nothing changed`);
  return fixes ?? 'skipped';
}

/** Null when nothing usable came back. Never rejects. */
export async function findMisheard(
  settings: RouteSettings,
  transcript: string,
  brief: string,
  signal: AbortSignal,
): Promise<MisheardCheck | null> {
  const startedAt = Date.now();
  // The check runs beside the clean-up and must not outlast it, so the fast route leads in every mode.
  for (const route of correctionRoutes({ ...settings, correctionMode: 'fast' }, 'dictation')) {
    const model = route.models.find((id) => !isReasoningModel(id)) ?? route.models[0];
    if (!model) continue;
    const { text: system, unresolved } = compatibleText(brief);
    if (unresolved.length > 0) {
      log.info(`the server does not have ${unresolved.join(', ')} yet — skipped`);
      return null;
    }

    const user = `<<<${transcript}>>>`;
    const request: ChatRequest = {
      route,
      model,
      system,
      user,
      answerTokens: MISHEARD_ANSWER_TOKENS,
      purpose: 'dictation-misheard',
    };
    try {
      const fixes = await askForFixes(request, signal);
      if (fixes === 'failed') continue;
      if (fixes === 'skipped') return null;
      if (ravelstyleEnabled()) for (const fix of fixes) void logVerdict(request, transcript, fix, signal);
      return { fixes, model, ms: Date.now() - startedAt };
    } catch (error) {
      if (signal.aborted) return null;
      log.warn(`"${model}" failed:`, error);
    }
  }
  return null;
}
