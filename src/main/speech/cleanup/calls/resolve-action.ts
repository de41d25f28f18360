// Asks a model what a spoken command means, when no shortcut or rule knew. The caller must vet the plan.
import { asRecord } from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { logger } from '../../../core/log/logger.ts';
import { askInTurn, type Attempt, type Outcome } from '../../../core/routes/ask-in-turn.ts';
import { ASK } from '../../../core/routes/ask-policies.ts';
import { type ChatRequest, discard, postChat, readCompletion } from '../../../core/routes/chat.ts';
import {
  candidatesOf,
  correctionRoutes,
  type RouteSettings,
  type TextCandidate,
} from '../../../core/routes/correction-routes.ts';
import { refusalOutcome } from '../../../core/routes/retry-rules.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';

const log = logger('action');

const ACTION_SYSTEM_PROMPT = serverPrompt('voice-action', 1);
/** The model may do better at once. */
const UNUSABLE = { kind: 'failed', retryAfterMs: 0 } as const;
const ACTION_ANSWER_TOKENS = 300;
const TITLE_CHARS = 120;

export interface ActionContext {
  process?: string;
  title?: string;
  surface?: string;
}

function describe(command: string, { process, title = '', surface }: ActionContext): string {
  const window = `focused app "${process || 'unknown'}", window title "${cutText(title, TITLE_CHARS)}"`;
  return `CONTEXT: ${window}, surface ${surface || 'unknown'}\nCOMMAND: ${command}`;
}

/** The answer is null for a command that means nothing. */
async function askForPlan(
  request: Omit<ChatRequest, 'route' | 'model'>,
  { route, model }: TextCandidate,
  { answers, signal }: Attempt,
): Promise<Outcome<unknown>> {
  try {
    const response = await postChat({ ...request, route, model, answeredBy: answers.model }, signal);
    if (!response.ok) {
      discard(response);
      return refusalOutcome(response);
    }
    const { content } = await readCompletion(response);
    if (!content.trim()) return UNUSABLE;
    const plan: unknown = JSON.parse(content);
    return { kind: 'answer', answer: plan && asRecord(plan).kind !== 'none' ? plan : null };
  } catch (error) {
    if (signal.aborted) throw error;
    log.warn(`${answers.model} could not resolve the command:`, error);
    return UNUSABLE;
  }
}

/** The plan exactly as the model wrote it, or null. Never rejects. */
export async function resolveActionWithGroq(
  settings: RouteSettings,
  command: string,
  context: ActionContext,
  signal?: AbortSignal,
): Promise<unknown> {
  if (!command.trim()) return null;
  const request = {
    system: ACTION_SYSTEM_PROMPT,
    user: describe(command, context),
    answerTokens: ACTION_ANSWER_TOKENS,
    extra: { response_format: { type: 'json_object' } },
  };
  const candidates = candidatesOf(correctionRoutes(settings, 'edit'));
  return askInTurn(candidates, ASK.spokenCommand, signal, (candidate, attempt) =>
    askForPlan(request, candidate, attempt),
  ).catch(() => null);
}
