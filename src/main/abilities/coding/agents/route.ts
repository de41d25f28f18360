// Decides before the first turn how a request's coding work is done: by an installed agent, by Quillet, or by whom the
// person says. The model is told in one line.
import { exactly } from '../../../../shared/agent/safety/phrases.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { codingChoice, readToolChoice, TOOL_NAMES } from '../../../agent/tools/prompt/tool-choices.ts';
import { loadChoices, rememberCodingChoice } from '../../../agent/tools/prompt/stored-choices.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { isCodingAgent } from '../catalogue/coding-tools.ts';

/** Longer answers name a tool only by saying to use it. */
const SHORT_ANSWER_WORDS = 4;
const YOU_DO_IT = exactly(['(?:you|yourself|you do it|you build it|quillet|[اإأ]نت|انت اعمله)[.!]?']);
const CODING_NAMES = TOOL_NAMES.filter(({ id, area }) => area === 'coding' && id !== 'vscode');

const HAND_OVER_TO = serverPrompt('agent-coding-handoff-lead', 1);
const HAND_OVER = serverPrompt('agent-coding-handoff', 1);
const ASK_FIRST = serverPrompt('agent-coding-ask-lead', 1);
const ASK = serverPrompt('agent-coding-ask', 1);
const WRITE_IT_YOURSELF = serverPrompt('agent-coding-quillet', 1);
const NOT_KNOWN_YET = serverPrompt('agent-coding-unknown', 1);

export interface InstalledAgent {
  id: string;
  label: string;
}

export interface CodingRoute {
  kind: 'handoff' | 'ask' | 'quillet' | 'unknown';
  /** Labels: whom to hand it to, the first first, or whom to ask about. */
  agents: string[];
  /** For the person. */
  question?: string;
  /** For the trace. */
  why: string;
}

export interface RouteFacts {
  task: string;
  /** The request that this one answers. */
  follows: string | null;
  /** Null when it is not known yet. */
  installed: readonly InstalledAgent[] | null;
  setting: string;
  /** The person's standing choice. */
  remembered: string | null;
}

/** The tool that a text chooses for code, if it chooses one. */
export function namedChoice(text: string): string | null {
  const said = readToolChoice(text).filter(({ area, tool }) => area === 'coding' && tool !== 'vscode');
  const wanted = said.find(({ use }) => use);
  if (wanted) return wanted.tool;
  const answer = text.trim();
  if (!answer || splitWords(answer).length > SHORT_ANSWER_WORDS) return null;
  if (YOU_DO_IT.test(answer)) return 'quillet';
  const refused = new Set(said.map(({ tool }) => tool));
  return CODING_NAMES.find(({ id, words }) => words.test(answer) && !refused.has(id))?.id ?? null;
}

export function answersCodingQuestion(task: string, follows: string | null | undefined): boolean {
  return Boolean(follows) && namedChoice(task) !== null;
}

function codingQuestion(labels: readonly string[]): string {
  return `Use ${labels.join(' / ')}, or should Quillet build it?`;
}

/** Null when that choice decides nothing. */
function routeFor(id: string | null, why: string, installed: RouteFacts['installed']): CodingRoute | null {
  if (id === 'quillet') return { kind: 'quillet', agents: [], why };
  if (!id || !isCodingAgent(id)) return null;
  const label = TOOL_NAMES.find((name) => name.id === id)?.label ?? id;
  if (!installed) return { kind: 'handoff', agents: [label], why };
  const chosen = installed.find((agent) => agent.id === id);
  if (!chosen) return { kind: 'quillet', agents: [], why: `${label} is not installed here` };
  const others = installed.filter((agent) => agent !== chosen);
  return { kind: 'handoff', agents: [chosen, ...others].map((agent) => agent.label), why };
}

function codingRoute({ task, follows, installed, setting, remembered }: RouteFacts): CodingRoute {
  const decided =
    routeFor(namedChoice(task), 'named in the request', installed) ??
    routeFor(namedChoice(follows ?? ''), 'named in the request this answers', installed) ??
    routeFor(remembered, 'the person chose it before', installed);
  if (decided) return decided;
  if (!installed)
    return { kind: 'unknown', agents: [], why: 'the coding-agent probe did not answer in time' };
  if (installed.length === 0) return { kind: 'quillet', agents: [], why: 'no coding agent is installed' };

  const chosen = setting.trim();
  if (chosen === 'none') return { kind: 'quillet', agents: [], why: 'Settings say: no coding agent' };
  const agents = installed.map(({ label }) => label);
  if (chosen === 'auto') return { kind: 'handoff', agents, why: 'Settings say: the first installed' };
  return (
    routeFor(chosen, 'chosen in Settings', installed) ?? {
      kind: 'ask',
      agents,
      question: codingQuestion(agents),
      why: 'never chosen, and coding agents are installed',
    }
  );
}

/** An answer to the question of who is to write the code is remembered as the person's standing choice. */
export function decideCoding(
  task: string,
  follows: string | null,
  installed: RouteFacts['installed'],
  setting: string,
): CodingRoute {
  const answer = follows ? namedChoice(task) : null;
  if (answer) rememberCodingChoice(answer, task);
  return codingRoute({ task, follows, installed, setting, remembered: codingChoice(loadChoices()) });
}

/** For the opening turn. */
export function codingRouteLine({ kind, agents, question = '' }: CodingRoute): string {
  if (kind === 'handoff') return `${HAND_OVER_TO} ${agents.join(', ')}. ${HAND_OVER}`;
  if (kind === 'ask') return `${ASK_FIRST} "${question}" ${ASK}`;
  return kind === 'quillet' ? WRITE_IT_YOURSELF : NOT_KNOWN_YET;
}
