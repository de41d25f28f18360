// One call to the agent's model, and its answer.
import type { Sayable } from '../language/said.ts';
import type { AgentTurn } from './action.ts';

export type ModelRole = 'execute' | 'plan';

export interface AskAgentOptions {
  /** Names the call in the log. */
  label?: string;
  /** May hold references to server prompts. */
  system: string;
  turns: readonly AgentTurn[];
  /** Asks for a JSON object. */
  json?: boolean;
  think?: boolean;
  /** Left out, a reply that is cut off is asked for again with more room. */
  maxTokens?: number;
  temperature?: number;
  /** "required": a model that cannot see answers only after every one that can has failed. */
  vision?: 'required' | 'preferred';
  role?: ModelRole;
  signal?: AbortSignal;
  /** Called once, as soon as the reply's `say` field is complete. Makes the call stream. */
  onSay?: (say: string) => void;
  /** Called with the whole text so far after every piece. Makes the call stream. */
  onText?: (text: string) => void;
  /** Called with 1 before each further attempt. */
  onRetry?: (count: number) => void;
  skillHints?: readonly string[];
  /** The `skills` of an earlier reply, to be served the same ones again. */
  skillPin?: string;
}

export interface ModelUsage {
  promptTokens: number;
  cacheHitTokens: number;
  cacheMissTokens: number;
  completionTokens: number;
  hitRate: number;
}

export interface AskAgentReply {
  ok: boolean;
  /** `raw`, trimmed. */
  text: string;
  raw: string;
  model: string | null;
  thought: boolean;
  usage: ModelUsage | null;
  ms: number;
  /** The service stopped at the token cap. */
  truncated?: boolean;
  reasoning?: string;
  /** The skills that the service put into the prompt. */
  skills?: string;
  firstTokenMs?: number;
  headersMs?: number;
  /** A sentence fragment. `plainModelFailure` words it for the user. */
  error?: string;
  retryable?: boolean;
  /** The model timed out or its service failed. */
  stalled?: boolean;
  /** The network or the service is away, and the same call succeeds once it is back. */
  outage?: boolean;
  cancelled?: boolean;
  visionUnavailable?: boolean;
  /** The server has no text for a prompt that the call needs. */
  serverOutdated?: boolean;
  /** What keeps the user's own provider from answering: it is missing, wrongly set, out of reach or at its limit. */
  providerProblem?: Sayable;
  /** Of the answer that was refused. */
  status?: number;
  /** Set when the service is away or at its limit: how long it asks for a pause. Null when it names none. */
  retryAfterMs?: number | null;
}
