// Rewrites selected text by a spoken instruction, such as "make it shorter".
import { logger } from '../../../core/log/logger.ts';
import { askInTurn } from '../../../core/routes/ask-in-turn.ts';
import { ASK } from '../../../core/routes/ask-policies.ts';
import { answerCap } from '../../../core/routes/chat.ts';
import {
  candidatesOf,
  correctionRoutes,
  type RouteSettings,
} from '../../../core/routes/correction-routes.ts';
import { SIGN_IN_FIRST } from '../../../core/routes/model-routes.ts';
import { GroqAuthError, throwRefusal } from '../../../core/routes/retry-rules.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { askForText, type Question } from './ask-for-text.ts';

const log = logger('command');

const COMMAND_SYSTEM_PROMPT = serverPrompt('voice-command', 1);

/** Where the selection is. */
export interface SelectionContext {
  process?: string;
  surface?: string;
}

/** The rewritten text, or "". Rejects with a `GroqAuthError`, and when the caller cancels. */
export async function rewriteSelection(
  settings: RouteSettings,
  instruction: string,
  selection: string,
  { process, surface = 'unknown' }: SelectionContext = {},
  signal?: AbortSignal,
): Promise<string> {
  const candidates = candidatesOf(correctionRoutes(settings, 'edit'));
  if (candidates.length === 0) throw new GroqAuthError(SIGN_IN_FIRST);
  if (!instruction.trim() || !selection.trim()) return '';

  const place = process
    ? `The text lives in "${process}" (${surface}). Match the conventions of that surface.\n`
    : '';
  const question: Question = {
    request: {
      system: COMMAND_SYSTEM_PROMPT,
      user: `${place}INSTRUCTION: ${instruction.trim()}\n\nSELECTION:\n<<<${selection}>>>`,
      answerTokens: answerCap(selection.length),
    },
    sent: selection,
    log,
    noun: 'rewrite',
    onKeyRefused: throwRefusal,
  };
  const answer = await askInTurn(candidates, ASK.rewrite, signal, (candidate, attempt) =>
    askForText(question, candidate, attempt),
  );
  return answer?.text ?? '';
}
