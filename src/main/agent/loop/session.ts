// The working state of one run. Every phase of the loop, and whatever fills one of its slots, works on this.
import type { OpenTab } from '../../../shared/browser/tabs.ts';
import type { AgentTurn } from '../../../shared/agent/action.ts';
import type { AgentRun, RunHandoff, RunStep, RunUsage, TodoItem } from '../../../shared/agent/run.ts';
import type { RequestWords } from '../../../shared/agent/safety/leave.ts';
import type { RealWorldKind } from '../../../shared/agent/safety/real-world.ts';
import type { Sayable } from '../../../shared/language/said.ts';
import type { Settings } from '../../../shared/settings/settings.ts';
import type { TabBinding } from '../model/aim/tab-binding.ts';
import type { CallMetrics } from '../model/cost/metrics.ts';
import type { ThinkingMode, TurnSignals } from '../model/thinking.ts';
import type { TodoPlan } from '../model/todo-plan.ts';
import type { RunGoal } from '../reasoning/goal/goal.ts';
import type { AnswerWorth } from '../reasoning/outcome/outcome.ts';
import type { HistoryRecord } from '../reasoning/history/records.ts';
import type { CircleWatch } from '../reasoning/limits/circle-watch.ts';
import type { LimitSegment, ProgressMarks } from '../reasoning/limits/limits.ts';
import type { TaskPlan } from '../reasoning/plan/plan.ts';
import type { Judgement } from '../reasoning/triage/judge.ts';
import type { EditGuard } from '../safety/editing/edit-guard.ts';
import type { ApprovalPolicy } from '../safety/turn-approval.ts';
import type { CitedSource } from '../tools/cited-sources.ts';
import type { ScreenDesk } from '../tools/sharing/screen-desk.ts';
import type { DesktopFacts } from '../tools/surfaces/desktop.ts';
import type { Readiness } from '../tools/surfaces/readiness.ts';
import type { Grant } from './grants.ts';
import type { LongRun } from './long-run.ts';
import type { AgentTask } from './task.ts';

/** What set-up gathers for the model. The set-up steps of other features write their part here. */
export interface Briefing {
  memory: string;
  /** The run writes for one of the person's businesses, so it gets their writing voice whatever its words. */
  forceStyle: boolean;
  /** Recipes of earlier runs, then the user's skills. */
  experience: string;
  /** A skill comes from elsewhere, or a recipe holds what was looked up: somebody else's words may shape the run. */
  hasOthersWords: boolean;
  research: string;
  coding: string;
  importFrom: string[] | null;
  memoryEdit: boolean;
  /** Skill tags, sent with every model call. */
  hints: string[];
  /** The tags of the places that the request names. */
  taskTags: string[];
  recipes: { ok: boolean; proved?: boolean; result: string }[];
  plannerLines: string[];
}

/** A planner's answer, or what it threw. It never rejects, because nobody waits for it at first. */
export type PlannerResult = { plan: TaskPlan | null; error?: unknown };

interface PlanState {
  written: TaskPlan | null;
  /** The planner is still writing, and `written` holds only its first action. */
  pending: Promise<PlannerResult> | null;
  /** Without a planner, the plan that the model's own todo list amounts to. */
  fromTodo: TodoPlan | null;
  /** Turns in a row that had steps refused for lying outside the plan. */
  refusedTurns: number;
  /** What the next turn must be told about the plan. */
  noteOwed: 'full' | 'none' | null;
}

/** What the run remembers of its steps, to refuse those that lead nowhere. Calls are told apart by signature. */
export interface StepMemory {
  /** Tries in a row of one call; a success sets it back. */
  attempts: Map<string, number>;
  /** Calls that named nothing to act on. */
  rejected: Set<string>;
  /** By target, the presses that changed nothing. */
  dead: Map<string, number>;
  circle: CircleWatch;
  editGuard: EditGuard;
}

export interface ProgressState {
  stalledTurns: number;
  readOnlyTurns: number;
  lastObservation: string;
  lastMissing: number;
  segment: LimitSegment;
  marks: ProgressMarks | null;
  stretchesWithoutGain: number;
  /** The limit kinds and failing calls that the model was already told to correct. */
  corrected: Set<string>;
  /** Dollars that "Keep going" has added to the budget. */
  extension: number;
  hitLimit: boolean;
  loopHits: number;
}

export interface ModelState {
  systemPrompt: string;
  skillPin: string | null;
  malformed: number;
  outageWaits: number;
  /** Why the model cannot be asked, in a sentence for the user, when the run ends for that. */
  away?: Sayable;
  firstPromptTokens: number;
  lastPromptTokens: number;
  /** The tools whose full description is in the conversation. */
  described: Set<string>;
  turnsAtCompaction: number;
  compactSoon: boolean;
  justCompacted: boolean;
}

interface ThinkingState {
  mode: ThinkingMode;
  /** Gathered during one turn for the next. */
  signals: TurnSignals;
  spent: number;
  /** Whether the latest turn thought. */
  thought: boolean;
}

export interface RunSession {
  readonly settings: Settings;
  readonly task: AgentTask;
  /** The person's words: the request's, after those of the request that it follows. */
  readonly asked: string;
  /** The same, each with whether the person said it themselves. */
  readonly words: readonly RequestWords[];
  readonly policy: ApprovalPolicy;
  readonly startedAt: number;
  /** The same on the clock that stands still while the computer sleeps. */
  readonly awakeAtStart: number;
  /** Time spent in the `wait` tool. */
  waitedMs: number;
  view: AgentRun;

  readonly briefing: Briefing;
  judgement: Judgement | null;
  facts: DesktopFacts;
  /** Of the person's browser, at the start. */
  openTabs: readonly OpenTab[];
  readiness: Readiness;

  /** Only ever appended to between compactions, so that the model's prompt cache keeps hitting. */
  readonly turns: AgentTurn[];
  readonly steps: RunStep[];
  readonly notes: string[];
  /** What the person has said to the run. */
  readonly heard: string[];
  readonly history: HistoryRecord[];
  /** Whole results, by observation id. */
  readonly shelf: Map<string, string>;
  todo: TodoItem[];
  goal: RunGoal;
  readonly plan: PlanState;
  long: LongRun | null;
  /** The opening note of a long run that began in the middle of a turn. */
  longNote: string;

  /** The latest readings of the page and of the window. */
  readonly seen: { page: string | null; screen: string | null };
  readonly tab: TabBinding;
  /** The files that the run wrote: their absolute paths, by the same in lower case. */
  readonly wrote: Map<string, string>;
  /** The names of the files that it made. */
  readonly made: Set<string>;
  /** The documents that its tools have shown under marks such as "S1". */
  readonly cited: CitedSource[];
  readonly stepMemory: StepMemory;
  readonly desk: ScreenDesk;
  readonly realWorldApproved: Set<RealWorldKind>;
  /** What nobody need be asked about. */
  readonly grants: Grant[];
  /** A step that was more than a read has succeeded. */
  changed: boolean;
  /** The latest click that reads as sending something and changed the screen, with the readings around it. */
  sentBy: { action: string; number: number; before: string; after: string } | null;
  /** The run ended without any word on the screen that something was sent by it. */
  mayHaveSent: boolean;
  /** How the latest "done" stands to the request. */
  worth: AnswerWorth;
  /** The model has heard something about the person that lasts. */
  hasToldOfPerson: boolean;
  /** How many steps there were when the person last said no, unless they have said more since. */
  declinedAfter: number | null;
  /** How many there were when the person said stop, unless they have said more since. */
  stoppedAfter: number | null;

  readonly usage: RunUsage;
  readonly metrics: CallMetrics[];
  readonly model: ModelState;
  readonly thinking: ThinkingState;
  readonly progress: ProgressState;
  /** How often each thing that is allowed only so often in a run has happened. See `allowance`. */
  readonly used: Map<string, number>;

  /** Set by an after-batch step when a background job has taken the work over. That ends the run. */
  handoff: RunHandoff | null;
  /** Called when the run is over, however it ended. */
  readonly cleanUps: (() => void)[];
}

/** Uses up one of the `times` that something may happen in a run. False when none is left. */
export function allowance(run: RunSession, what: string, times = 1): boolean {
  const used = run.used.get(what) ?? 0;
  if (used >= times) return false;
  run.used.set(what, used + 1);
  return true;
}
