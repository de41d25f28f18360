// Takes the first answer that cleans to something.
import { askInTurn, type Attempt, type Outcome } from '../../../core/routes/ask-in-turn.ts';
import type { AskPolicy } from '../../../core/routes/ask-policies.ts';
import { type ChatRequest, discard, postChat, readCompletion } from '../../../core/routes/chat.ts';
import { refusalOutcome } from '../../../core/routes/retry-rules.ts';
import { logger } from '../../../core/log/logger.ts';
import {
  candidatesOf,
  type CorrectionRoute,
  type TextCandidate,
} from '../../../core/routes/correction-routes.ts';
import { compatibleText, learnMissing } from '../../../core/routes/prompt-compat.ts';
import { promptsMissing } from '../../../core/routes/server-prompts.ts';
import type { Messages } from './messages.ts';
import type { RateGate } from './rate-gate.ts';

const log = logger('quillet');

const MODELS_PER_ROUTE = 2;
const TEMPERATURE = 0.1;
const TOO_MANY_REQUESTS = 429;

export interface Generation {
  routes: readonly CorrectionRoute[];
  messages: Messages;
  clean: (answer: string) => string;
  answerTokens: number;
  policy: AskPolicy;
  /** An answer that the token cap cut short is no answer: it would replace text with only a part of it. */
  mustBeWhole?: boolean;
  gate: RateGate;
  signal?: AbortSignal;
}

/** `attempts` has a note for each attempt that failed or was skipped. */
export type Generated = { ms: number; attempts: string[] } & (
  | { ok: true; code: string; model: string }
  | { ok: false; code: '' }
);

interface Asking extends Generation {
  attempts: string[];
  /** The server lacks the prompt, so the built-in brief is sent from here on. */
  builtIn: boolean;
}

type Answer = Outcome<{ code: string; model: string }>;

function systemText(asking: Asking): string {
  const { text, unresolved } = compatibleText(asking.messages.system);
  asking.builtIn ||= unresolved.length > 0;
  return asking.builtIn ? asking.messages.fallbackSystem : text;
}

function refusal(response: Response, asking: Asking, note: (text: string) => void): Answer | null {
  const { status } = response;
  const missing = promptsMissing(response.headers);
  if (missing) {
    note(`server has no ${missing} — using the built-in brief`);
    learnMissing(missing);
    const wasBuiltIn = asking.builtIn;
    asking.builtIn = true;
    return { kind: wasBuiltIn ? 'next model' : 'changed' };
  }
  if (response.ok) return null;
  note(`HTTP ${status}`);
  return status === TOO_MANY_REQUESTS ? { kind: 'next route' } : refusalOutcome(response);
}

async function tryOnce(
  asking: Asking,
  { via, route, model }: TextCandidate,
  { answers, signal }: Attempt,
): Promise<Answer> {
  const { messages, answerTokens, gate } = asking;
  const isShared = via === 'cleanup';
  if (isShared && !gate.open()) {
    asking.attempts.push(`the quick model was skipped: ${gate.why()}`);
    return { kind: 'next route' };
  }
  const note = (text: string) => void asking.attempts.push(`${answers.model}: ${text}`);
  const startedAt = Date.now();
  const request: ChatRequest = {
    route,
    model,
    answeredBy: answers.model,
    system: systemText(asking),
    user: messages.user,
    answerTokens,
    extra: { temperature: TEMPERATURE },
  };
  try {
    const response = await postChat(request, signal);
    if (isShared) {
      gate.observe(response.headers);
      if (response.status === TOO_MANY_REQUESTS) gate.limited(response.headers);
    }
    const refused = refusal(response, asking, note);
    if (refused) {
      discard(response);
      return refused;
    }
    const { content, cutOff } = await readCompletion(response);
    const code = cutOff && asking.mustBeWhole ? '' : asking.clean(content);
    if (code) return { kind: 'answer', answer: { code, model: answers.model } };
    note(cutOff ? 'the answer was cut off' : `no code in the answer (${Date.now() - startedAt}ms)`);
  } catch {
    note(`${signal.aborted ? 'too slow' : 'network error'} after ${Date.now() - startedAt}ms`);
  }
  return { kind: 'next model' };
}

/** Never rejects. */
export async function generateCode(generation: Generation): Promise<Generated> {
  const startedAt = Date.now();
  const attempts: string[] = [];
  const asking = { ...generation, attempts, builtIn: false };
  const candidates = candidatesOf(generation.routes, ({ models }) => models.slice(0, MODELS_PER_ROUTE));
  const answer = await askInTurn(candidates, generation.policy, generation.signal, (candidate, attempt) =>
    tryOnce(asking, candidate, attempt),
  ).catch(() => null);
  const ms = Date.now() - startedAt;
  if (answer) return { ok: true, ...answer, ms, attempts };
  for (const note of attempts) log.warn(note);
  return { ok: false, code: '', ms, attempts };
}
