// The one model call of video planning, and of everything else in the studio that asks a model.
import type { AgentImage, AgentTurn } from '../../../../shared/agent/action.ts';
import type { AskAgentOptions, AskAgentReply, ModelUsage } from '../../../../shared/agent/model-call.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { fillPlaceholders } from '../../../../shared/language/said.ts';
import { askAgent } from '../../../agent/model/ask-agent.ts';
import { plainModelFailure, whyAway } from '../../../agent/model/failures.ts';

export interface AskRequest
  extends
    Pick<AskAgentOptions, 'system' | 'json' | 'temperature' | 'role' | 'signal' | 'onText'>,
    Required<Pick<AskAgentOptions, 'label' | 'maxTokens'>> {
  /** The conversation, unless it is only `user`. */
  turns?: readonly AgentTurn[];
  user?: string;
  /** Shown with the first turn. */
  images?: AgentImage[];
}

export interface AskReply extends Pick<AskAgentReply, 'ok' | 'text' | 'ms' | 'firstTokenMs' | 'truncated'> {
  /** The answer before it was trimmed. */
  raw?: string;
  usage: Pick<ModelUsage, 'promptTokens' | 'cacheHitTokens' | 'completionTokens'> | null;
  error?: string;
}

/** No model answered, for a reason that the user may read. */
export class Unanswered extends Error {
  override readonly name = 'Unanswered';
}

/** Never throws. */
export type Ask = (request: AskRequest) => Promise<AskReply>;

export const TEMPERATURE = { director: 0.4, digest: 0.1, patch: 0.2, microfix: 0.2 } as const;

/** The most tokens of an answer. A change may concern the words of every scene, and Arabic takes many models twice as many. */
export const CAPS = { director: 4000, digest: 3000, patch: 4000, microfix: 2000 } as const;

function turnsOf({
  turns = [],
  user = '',
  images = [],
}: Pick<AskRequest, 'turns' | 'user' | 'images'>): readonly AgentTurn[] {
  const [first = { role: 'user', text: user }, ...others] = turns;
  return [images.length > 0 ? { ...first, images } : first, ...others];
}

export const defaultAsk: Ask = async ({ turns, user, images, onText = () => {}, ...request }) => {
  const startedAt = Date.now();
  try {
    const reply = await askAgent({
      role: 'execute',
      ...request,
      turns: turnsOf({ turns, user, images }),
      think: false,
      // Its answers are long, and only a streamed one has the time that it takes.
      onText,
    });
    const { ok, text, raw, usage, ms, firstTokenMs, truncated } = reply;
    return {
      ok,
      text,
      raw,
      usage: usage && {
        promptTokens: usage.promptTokens,
        cacheHitTokens: usage.cacheHitTokens,
        completionTokens: usage.completionTokens,
      },
      ms,
      firstTokenMs,
      truncated,
      ...(!ok && { error: fillPlaceholders(whyAway(reply) ?? plainModelFailure(reply)) }),
    };
  } catch (error) {
    return { ok: false, text: '', usage: null, ms: Date.now() - startedAt, error: errorMessage(error) };
  }
};
