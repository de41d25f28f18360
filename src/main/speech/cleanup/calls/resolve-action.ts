// Asks a model what a spoken command means, when no shortcut or rule knew. The caller must vet the plan.
import { asRecord } from '../../../../shared/basics/records.ts';
import { eitherSignal } from '../../../../shared/basics/signals.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { logger } from '../../../core/log/logger.ts';
import {
  correctionRoutes,
  DEEPSEEK_CORRECTION_MODEL,
  type RouteSettings,
} from '../../../core/routes/correction-routes.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { MAX_ATTEMPTS_PER_MODEL } from './attempts.ts';
import {
  type ChatRequest,
  discard,
  isKeyRefusal,
  postChat,
  readCompletion,
} from '../../../core/routes/chat.ts';

const log = logger('action');

const ACTION_SYSTEM_PROMPT = serverPrompt('voice-action', 1);
const ACTION_DEADLINE_MS = 2500;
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

/** Undefined when another try may help. */
async function askForPlan(request: ChatRequest, signal: AbortSignal): Promise<unknown> {
  const response = await postChat(request, signal);
  if (!response.ok) {
    discard(response);
    return isKeyRefusal(response.status) ? null : undefined;
  }
  const { content } = await readCompletion(response);
  if (!content.trim()) return undefined;
  const plan: unknown = JSON.parse(content);
  return plan && asRecord(plan).kind !== 'none' ? plan : null;
}

/** The plan exactly as the model wrote it, or null. Never rejects. */
export async function resolveActionWithGroq(
  settings: RouteSettings,
  command: string,
  context: ActionContext,
  signal?: AbortSignal,
): Promise<unknown> {
  const [route] = correctionRoutes(settings, 'edit');
  if (!route || !command.trim()) return null;
  const request: ChatRequest = {
    route,
    model: DEEPSEEK_CORRECTION_MODEL,
    system: ACTION_SYSTEM_PROMPT,
    user: describe(command, context),
    answerTokens: ACTION_ANSWER_TOKENS,
    extra: { response_format: { type: 'json_object' } },
  };
  const limited = eitherSignal(AbortSignal.timeout(ACTION_DEADLINE_MS), signal);
  for (let attempt = 1; attempt <= MAX_ATTEMPTS_PER_MODEL; attempt++) {
    try {
      const plan = await askForPlan(request, limited);
      if (plan !== undefined) return plan;
    } catch (error) {
      if (limited.aborted) break;
      log.warn(`model "${request.model}" could not resolve the command:`, error);
    }
  }
  return null;
}
