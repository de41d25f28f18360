// Translates a dictation whose speaker asked for that.
import { logger } from '../../../core/log/logger.ts';
import { CORRECTION_FALLBACK_MODELS } from '../../../core/routes/correction-routes.ts';
import { groqChat } from '../../../core/routes/model-routes.ts';
import { askModel } from './attempts.ts';
import { answerCap } from '../../../core/routes/chat.ts';

const log = logger('translate');

const CORRECTION_DEADLINE_MS = 5000;
/** Another script can take several times the tokens. */
const TOKENS_PER_CHAR = 2;

/** The translation, or "" when there is none. Rejects only when the caller cancels. */
export async function translateWithGroq(
  systemPrompt: string,
  text: string,
  signal?: AbortSignal,
): Promise<string> {
  const route = { ...groqChat(), provider: 'groq' } as const;
  if (!route.key || !text.trim()) return '';
  const deadline = Date.now() + CORRECTION_DEADLINE_MS;
  const answerTokens = answerCap(text.length * TOKENS_PER_CHAR);

  for (const model of CORRECTION_FALLBACK_MODELS) {
    const request = { route, model, system: systemPrompt, user: `<<<${text}>>>`, answerTokens };
    const outcome = await askModel({
      request,
      sent: text,
      deadline,
      signal,
      log,
      noun: 'response',
      retriesEmptyAtOnce: true,
    });
    if (outcome.kind === 'text') return outcome.text;
    if (outcome.kind === 'key-refused') {
      log.error(`HTTP ${outcome.status} — key rejected`);
      break;
    }
    if (Date.now() > deadline) break;
  }
  return '';
}
