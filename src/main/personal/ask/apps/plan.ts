// Chooses which connected apps a question is looked up in: a small model's choice, or rules when that does not come.
import { ASK_SERVICES, type AskService } from '../../../../shared/ask/services.ts';
import { asList, asRecord, asString, asTrimmed, isOneOf } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import type { AskJsonOptions } from '../../../core/routes/ask-json.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { looksHard, namedServices, searchWords } from '../../index/question/services.ts';

const ROUTER_DEADLINE_MS = 4 * SECOND_MS;
const ROUTER_TOKENS = 220;
const MAX_QUERY = 160;
const MAX_GMAIL_QUERY = 200;

const ROUTER_INTRO = serverPrompt('meet-router-intro', 1);
const ROUTER_BODY = serverPrompt('meet-router-body', 1);

/** Asks a model for a JSON object; null when none came. */
export type AskModel = (system: string, user: string, options: AskJsonOptions) => Promise<unknown>;

export interface AppSearchPlan {
  services: AskService[];
  /** The words to search for. */
  query: string;
  /** A search in Gmail's own language; empty unless the model wrote one. */
  gmail: string;
  /** The question needs much material. */
  hard: boolean;
  by: 'model' | 'rules' | 'none';
}

function rulePlan(question: string, connected: readonly AskService[]): AppSearchPlan {
  const hard = looksHard(question);
  if (connected.length === 0) return { services: [], query: '', gmail: '', hard, by: 'none' };
  const query = searchWords(question);
  const named = namedServices(question).filter((service) => connected.includes(service));
  const services = named.length > 0 ? named : query ? [...connected] : [];
  return { services, query, gmail: '', hard, by: 'rules' };
}

function parseRoute(
  reply: unknown,
  connected: readonly AskService[],
  question: string,
): AppSearchPlan | null {
  const { sources, query, gmail, hard } = asRecord(reply);
  if (!Array.isArray(sources)) return null;
  const chosen = asList(sources).filter((name): name is AskService => isOneOf(name, ASK_SERVICES));
  return {
    services: [...new Set(chosen)].filter((service) => connected.includes(service)),
    query: cutText(asTrimmed(query), MAX_QUERY) || searchWords(question),
    gmail: cutText(asString(gmail).trim(), MAX_GMAIL_QUERY),
    hard: hard === true || looksHard(question),
    by: 'model',
  };
}

interface Router {
  askModel: AskModel;
  now: Date;
  signal?: AbortSignal;
  /** The question before, when this one may need it. */
  context: string;
}

/** Never fails. */
export async function planFor(
  question: string,
  connected: readonly AskService[],
  { askModel, now, signal, context }: Router,
): Promise<AppSearchPlan> {
  const byRules = () => rulePlan([context, question].filter(Boolean).join(' '), connected);
  if (connected.length === 0) return byRules();
  const system = `${ROUTER_INTRO} ${connected.join(', ')}.\n\n${ROUTER_BODY} ${now.toDateString()}.`;
  const earlier = context && `Earlier question, for context: ${context}\n`;
  const reply = await askModel(system, `${earlier}Question: ${question}`, {
    label: 'ask-route',
    maxTokens: ROUTER_TOKENS,
    deadlineMs: ROUTER_DEADLINE_MS,
    signal,
  }).catch(() => null);
  return parseRoute(reply, connected, question) ?? byRules();
}
