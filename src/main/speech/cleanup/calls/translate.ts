// Translates a dictation whose speaker asked for that.
import { logger } from '../../../core/log/logger.ts';
import { askInTurn } from '../../../core/routes/ask-in-turn.ts';
import { ASK } from '../../../core/routes/ask-policies.ts';
import { answerCap } from '../../../core/routes/chat.ts';
import { candidatesOf, CORRECTION_FALLBACK_MODELS } from '../../../core/routes/correction-routes.ts';
import { groqChat } from '../../../core/routes/model-routes.ts';
import { askForText, type Question } from './ask-for-text.ts';

const log = logger('translate');

/** Another script can take several times the tokens. */
const TOKENS_PER_CHAR = 2;

/** The translation, or "" when there is none. Rejects only when the caller cancels. */
export async function translateWithGroq(
  systemPrompt: string,
  text: string,
  signal?: AbortSignal,
): Promise<string> {
  const route = { ...groqChat(), provider: 'groq', models: CORRECTION_FALLBACK_MODELS } as const;
  if (!route.key || !text.trim()) return '';
  const answerTokens = answerCap(text.length * TOKENS_PER_CHAR);
  const question: Question = {
    request: { system: systemPrompt, user: `<<<${text}>>>`, answerTokens },
    sent: text,
    log,
    noun: 'response',
    retriesEmptyAtOnce: true,
  };
  const answer = await askInTurn(candidatesOf([route]), ASK.translation, signal, (candidate, attempt) =>
    askForText(question, candidate, attempt),
  );
  return answer?.text ?? '';
}
