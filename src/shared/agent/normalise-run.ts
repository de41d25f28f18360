// Turns whatever a page received as a desk back into valid runs. Fields that are not known here are dropped.
import {
  asList,
  asNumber,
  asRecord,
  asString,
  asStrings,
  isFiniteNumber,
  isOneOf,
  isRecord,
  oneOf,
  textOrNull,
  toText,
  type UnknownRecord,
} from '../basics/records.ts';
import { readSaid, readSayable, type Said } from '../language/said.ts';
import { readConfirmCard } from './confirm-card.ts';
import {
  AGENT_PHASES,
  AGENT_SCREEN_USES,
  MAX_OPTIONS,
  PROOF_LEVELS,
  type AgentDesk,
  type AgentRun,
  type RunHandoff,
  type RunStep,
  type RunUsage,
  type TerminalView,
  type ThreadExchange,
  type TodoItem,
  type UnreachableSurface,
  type VideoCard,
} from './run.ts';

const MAX_TERMINALS = 4;
const WATCH_WORD_CHARS = 20;

const recordsIn = (value: unknown) => asList(value).filter(isRecord);
const nonBlankTexts = (value: unknown) => asStrings(value).filter((text) => text.trim());

function readStep(step: UnknownRecord): RunStep {
  const error = asString(step.error);
  const errorCode = asString(step.errorCode);
  const words = readSaid(step.words);
  return {
    tool: asString(step.tool),
    summary: asString(step.summary),
    ...(words && { words }),
    ok: step.ok !== false,
    ms: asNumber(step.ms),
    ...(isOneOf(step.proof, PROOF_LEVELS) && { proof: step.proof }),
    ...(error && { error }),
    ...(errorCode && { errorCode }),
    ...(isFiniteNumber(step.attempt) && { attempt: step.attempt }),
  };
}

function readUsage(usage: UnknownRecord): RunUsage {
  return {
    promptTokens: asNumber(usage.promptTokens),
    cachedTokens: asNumber(usage.cachedTokens),
    completionTokens: asNumber(usage.completionTokens),
    hitRate: asNumber(usage.hitRate),
    calls: asNumber(usage.calls),
    ...(isFiniteNumber(usage.dollars) && { dollars: usage.dollars }),
  };
}

function readTodoItem(item: UnknownRecord): TodoItem {
  const skipped = asString(item.skipped);
  return { text: asString(item.text), done: item.done === true, ...(skipped && { skipped }) };
}

function readTerminal(terminal: UnknownRecord): TerminalView {
  const { watch, verdict } = terminal;
  return {
    id: asString(terminal.id),
    label: toText(terminal.label),
    status: toText(terminal.status),
    visible: terminal.visible === true,
    ...(typeof watch === 'string' && { watch: watch.slice(0, WATCH_WORD_CHARS) }),
    ...(typeof verdict === 'string' && { verdict: verdict.slice(0, WATCH_WORD_CHARS) }),
  };
}

function readTerminals(value: unknown): TerminalView[] {
  const terminals = recordsIn(value).filter(({ id }) => typeof id === 'string');
  return terminals.slice(0, MAX_TERMINALS).map(readTerminal);
}

function withClosing(value: unknown): { closing?: Said } {
  const closing = readSaid(value);
  return closing ? { closing } : {};
}

function readExchange({ said, answer, closing, failed }: UnknownRecord): ThreadExchange {
  return {
    said: asString(said),
    answer: asString(answer),
    ...withClosing(closing),
    ...(failed === true && { failed }),
  };
}

function readSurface({ label, state, reason }: UnknownRecord): UnreachableSurface {
  return {
    label: asString(label),
    state: oneOf(state, ['unavailable'], 'unknown'),
    reason: readSayable(reason),
  };
}

// These two records belong to other features and cross as they are: only what a page cannot do without is checked.
function isHandoff(value: unknown): value is RunHandoff {
  return isRecord(value) && typeof value.jobId === 'string' && isRecord(value.wait);
}

function isVideoCard(value: unknown): value is VideoCard {
  return isRecord(value) && typeof value.projectId === 'string';
}

function readOptionalFields(run: UnknownRecord): Partial<AgentRun> {
  const tab = asRecord(run.tab);
  const coding = asRecord(run.coding);
  const automation = asRecord(run.automation);
  const endedAs = asString(run.endedAs);
  const resolvedBy = asString(run.resolvedBy);
  const follows = asString(run.follows);
  const conversation = asString(run.conversation);
  const partOf = asString(run.partOf);
  const todo = recordsIn(run.todo)
    .map(readTodoItem)
    .filter(({ text }) => text);
  const thread = recordsIn(run.thread)
    .map(readExchange)
    .filter(({ said, answer }) => said || answer);
  const heard = nonBlankTexts(run.heard);
  const surfaces = recordsIn(run.surfaces)
    .map(readSurface)
    .filter(({ label }) => label);
  return {
    ...(isFiniteNumber(tab.id) && typeof tab.label === 'string' && { tab: { id: tab.id, label: tab.label } }),
    ...(todo.length > 0 && { todo }),
    debug: asString(run.debug) || null,
    ...(resolvedBy && { resolvedBy }),
    ...withClosing(run.closing),
    ...(endedAs && { endedAs }),
    ...(follows && { follows }),
    ...(conversation && { conversation }),
    ...(partOf && { partOf }),
    ...(run.background === true && { background: run.background }),
    ...(isOneOf(run.mode, ['ask', 'agent']) && { mode: run.mode }),
    ...(isOneOf(run.screenUse, AGENT_SCREEN_USES) && { screenUse: run.screenUse }),
    ...(typeof coding.agent === 'string' &&
      typeof coding.question === 'string' && {
        coding: { agent: coding.agent, question: coding.question, canReply: coding.canReply === true },
      }),
    ...(Array.isArray(run.terminals) && { terminals: readTerminals(run.terminals) }),
    ...(typeof automation.id === 'string' && {
      automation: { id: automation.id, when: readSayable(automation.when) },
    }),
    ...(thread.length > 0 && { thread }),
    ...(heard.length > 0 && { heard }),
    ...(surfaces.length > 0 && { surfaces }),
    ...(isHandoff(run.handoff) && { handoff: run.handoff }),
    ...(Array.isArray(run.made) && { made: asStrings(run.made) }),
    ...(isVideoCard(run.video) && { video: run.video }),
  };
}

/** Null for anything that is not a record with an id. */
export function normaliseAgentRun(value: unknown): AgentRun | null {
  const run = asRecord(value);
  const id = asString(run.id);
  if (!id) return null;
  const question = textOrNull(run.question);
  return {
    id,
    startedAt: asNumber(run.startedAt),
    phase: oneOf(run.phase, AGENT_PHASES, 'acting'),
    status: readSayable(run.status),
    task: asString(run.task),
    steps: recordsIn(run.steps).map(readStep),
    confirm: readConfirmCard(run.confirm),
    question,
    options: question && Array.isArray(run.options) ? nonBlankTexts(run.options).slice(0, MAX_OPTIONS) : null,
    result: textOrNull(run.result),
    error: textOrNull(run.error),
    usage: readUsage(asRecord(run.usage)),
    taskId: textOrNull(run.taskId),
    waitUntil: isFiniteNumber(run.waitUntil) ? run.waitUntil : null,
    ...readOptionalFields(run),
  };
}

export function normaliseAgentDesk(value: unknown): AgentDesk {
  const runs = asList(asRecord(value).runs).map(normaliseAgentRun);
  return { runs: runs.filter((run) => run !== null) };
}
