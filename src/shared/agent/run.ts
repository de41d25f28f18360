// The public state of an agent run, and the desk of all current runs that every window is sent.
import { fillPlaceholders, type Said, type Sayable } from '../language/said.ts';
import type { ConfirmCard } from './confirm-card.ts';

export const AGENT_PHASES = [
  'idle',
  'listening',
  'preparing',
  'thinking',
  'acting',
  'verifying',
  'waiting',
  'confirm',
  'ask',
  'done',
  'error',
] as const;
export type AgentPhase = (typeof AGENT_PHASES)[number];

/** In rising order. "proved": the program verified the step itself, and it meets something that was asked for. */
export const PROOF_LEVELS = ['accepted', 'changed', 'proved'] as const;
export type ProofLevel = (typeof PROOF_LEVELS)[number];

export const AGENT_SCREEN_USES = [
  'background',
  'asking-screen',
  'waiting-pause',
  'waiting-away',
  'screen',
] as const;
export type AgentScreenUse = (typeof AGENT_SCREEN_USES)[number];

/** The most choices that come with a question. */
export const MAX_OPTIONS = 6;

/** One executed or refused step. */
export interface RunStep {
  tool: string;
  /** In English, as the model reads it too. */
  summary: string;
  /** The same as a page translates it. Absent from the steps of older versions. */
  words?: Said;
  ok: boolean;
  ms: number;
  proof?: ProofLevel;
  error?: string;
  errorCode?: string;
  attempt?: number;
}

/** How a step is called, by what Dorvane says of it. */
export function calledBy(words: Said): Pick<RunStep, 'summary' | 'words'> {
  return { summary: fillPlaceholders(words), words };
}

export function stepText(
  { summary, words }: Pick<RunStep, 'summary' | 'words'>,
  t: (words: Said) => string,
): string {
  return words ? t(words) : summary;
}

export interface TodoItem {
  text: string;
  done: boolean;
  /** Why the item was skipped. */
  skipped?: string;
}

export interface RunUsage {
  promptTokens: number;
  cachedTokens: number;
  completionTokens: number;
  hitRate: number;
  calls: number;
  dollars?: number;
}

export interface TerminalView {
  id: string;
  label: string;
  status: string;
  visible: boolean;
  watch?: string;
  verdict?: string;
}

/** An earlier exchange of the conversation that a run continues. */
export interface ThreadExchange {
  said: string;
  answer: string;
  closing?: Said;
  failed?: true;
}

export interface UnreachableSurface {
  label: string;
  state: 'unavailable' | 'unknown';
  reason: Sayable;
}

/** When a wait began, and how long earlier waits of its kind took. */
export interface HandoffWait {
  since: number;
  eta?: { lowMs: number; highMs: number; samples: number };
}

export interface RunHandoff {
  jobId: string;
  wait: HandoffWait;
}

/** The state of a video that a run is making. */
export interface VideoCard {
  kind: string;
  projectId: string;
  state: string;
  progress?: number;
  message?: Sayable;
  fileName?: string | null;
  fileVersion?: number;
  seconds?: number;
  width?: number;
  height?: number;
}

/** Optional fields are absent rather than empty. */
export interface AgentRun {
  id: string;
  startedAt: number;
  phase: AgentPhase;
  status: Sayable;
  task: string;
  steps: RunStep[];
  confirm: ConfirmCard | null;
  question: string | null;
  options: string[] | null;
  result: string | null;
  error: string | null;
  /** What the run ends with as a page translates it, where Dorvane itself speaks in it: see `runAnswer`. */
  closing?: Said;
  usage: RunUsage;
  /** The routine that the run belongs to. */
  taskId: string | null;
  waitUntil: number | null;
  /** The browser tab that the run opened. */
  tab?: { id: number; label: string };
  todo?: TodoItem[];
  debug?: string | null;
  /** The local rule that carries out the request without the model. */
  resolvedBy?: string;
  /** What its ending is called, where the agent itself ended it with less than done. That is no tick, and no fault. */
  endedAs?: string;
  /** The task of the earlier run that this one follows up. */
  follows?: string;
  /** The id of the first run of the conversation that this one continues. */
  conversation?: string;
  /** The id of the run that has handed this work over, and has mostly ended since. */
  partOf?: string;
  /** It carries out a part of a job, which works by itself for hours or days. */
  background?: true;
  mode?: 'ask' | 'agent';
  screenUse?: AgentScreenUse;
  /** A coding agent that is waiting on the person. */
  coding?: { agent: string; question: string; canReply: boolean };
  terminals?: TerminalView[];
  /** The automation that started the run, and its trigger in words. */
  automation?: { id: string; when: Sayable };
  thread?: ThreadExchange[];
  /** What the person said to the run while it worked. */
  heard?: string[];
  surfaces?: UnreachableSurface[];
  handoff?: RunHandoff;
  /** The names of the files that the run has written. */
  made?: string[];
  video?: VideoCard;
}

export interface AgentDesk {
  runs: AgentRun[];
}

export function emptyAgentView(): AgentRun {
  return {
    id: '',
    startedAt: 0,
    phase: 'idle',
    status: '',
    task: '',
    steps: [],
    confirm: null,
    question: null,
    options: null,
    result: null,
    error: null,
    usage: { promptTokens: 0, cachedTokens: 0, completionTokens: 0, hitRate: 0, calls: 0 },
    taskId: null,
    waitUntil: null,
  };
}

export function emptyAgentDesk(): AgentDesk {
  return { runs: [] };
}

const WORKING_URGENCY = 1;
const URGENCY: Partial<Record<AgentPhase, number>> = { confirm: 5, ask: 4, error: 3, done: 2, idle: 0 };

/** How much a run needs the person's attention. */
function runUrgency(run: Pick<AgentRun, 'phase'>): number {
  return URGENCY[run.phase] ?? WORKING_URGENCY;
}

/** The order of the desk, as a comparator: the most urgent first, then the newest. */
export function byDeskOrder(first: AgentRun, second: AgentRun): number {
  return runUrgency(second) - runUrgency(first) || second.startedAt - first.startedAt;
}
