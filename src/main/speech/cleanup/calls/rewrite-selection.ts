// Rewrites selected text by a spoken instruction, such as "make it shorter".
import { logger } from '../../../core/log/logger.ts';
import {
  correctionRoutes,
  DEEPSEEK_CORRECTION_MODEL,
  type RouteSettings,
} from '../../../core/routes/correction-routes.ts';
import { SIGN_IN_FIRST } from '../../../core/routes/model-routes.ts';
import { GroqAuthError, refusedCredentials } from '../../../core/routes/retry-rules.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { askModel } from './attempts.ts';
import { answerCap } from '../../../core/routes/chat.ts';

const log = logger('command');

const COMMAND_SYSTEM_PROMPT = serverPrompt('voice-command', 1);
const COMMAND_DEADLINE_MS = 10_000;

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
  const [route] = correctionRoutes(settings, 'edit');
  if (!route) throw new GroqAuthError(SIGN_IN_FIRST);
  if (!instruction.trim() || !selection.trim()) return '';

  const place = process
    ? `The text lives in "${process}" (${surface}). Match the conventions of that surface.\n`
    : '';
  const request = {
    route,
    model: DEEPSEEK_CORRECTION_MODEL,
    system: COMMAND_SYSTEM_PROMPT,
    user: `${place}INSTRUCTION: ${instruction.trim()}\n\nSELECTION:\n<<<${selection}>>>`,
    answerTokens: answerCap(selection.length),
  };
  const deadline = Date.now() + COMMAND_DEADLINE_MS;
  const outcome = await askModel({ request, sent: selection, deadline, signal, log, noun: 'rewrite' });
  if (outcome.kind === 'key-refused') throw refusedCredentials(outcome.status);
  return outcome.kind === 'text' ? outcome.text : '';
}
