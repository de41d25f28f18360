// A run's working state before its first turn.
import { emptyAgentView, type RunUsage } from '../../../shared/agent/run.ts';
import { securityLevel } from '../../../shared/agent/safety/approval-levels.ts';
import type { RequestWords } from '../../../shared/agent/safety/leave.ts';
import { said } from '../../../shared/language/said.ts';
import type { Settings } from '../../../shared/settings/settings.ts';
import { cutText } from '../../../shared/text/cut.ts';
import { awakeMs } from '../../core/machine/awake.ts';
import { FLAGS } from '../../core/machine/flags.ts';
import { newTabBinding } from '../model/aim/tab-binding.ts';
import { readThinkingMode } from '../model/thinking.ts';
import { newGoal } from '../reasoning/goal/goal.ts';
import { newCircleWatch } from '../reasoning/limits/circle-watch.ts';
import { segmentStart } from '../reasoning/limits/limits.ts';
import { newEditGuard } from '../safety/editing/edit-guard.ts';
import { deskForRun } from '../tools/sharing/screen-desk.ts';
import { citedBy } from './finish/left-behind.ts';
import { grantsAtStart } from './grants.ts';
import type { Briefing, ModelState, ProgressState, RunSession, StepMemory } from './session.ts';
import type { AgentTask } from './task.ts';

const LABEL_CHARS = 60;

function newBriefing(): Briefing {
  return {
    memory: '',
    forceStyle: false,
    experience: '',
    hasOthersWords: false,
    research: '',
    coding: '',
    importFrom: null,
    memoryEdit: false,
    hints: [],
    taskTags: [],
    recipes: [],
    plannerLines: [],
  };
}

function newStepMemory(): StepMemory {
  return {
    attempts: new Map(),
    rejected: new Set(),
    dead: new Map(),
    circle: newCircleWatch(),
    editGuard: newEditGuard(),
  };
}

function newProgress(): ProgressState {
  return {
    stalledTurns: 0,
    readOnlyTurns: 0,
    lastObservation: '',
    lastMissing: Infinity,
    segment: segmentStart(),
    marks: null,
    stretchesWithoutGain: 0,
    corrected: new Set(),
    extension: 0,
    hitLimit: false,
    loopHits: 0,
  };
}

function newModelState(): ModelState {
  return {
    systemPrompt: '',
    skillPin: null,
    malformed: 0,
    outageWaits: 0,
    firstPromptTokens: 0,
    lastPromptTokens: 0,
    described: new Set(),
    turnsAtCompaction: 0,
    compactSoon: false,
    justCompacted: false,
  };
}

export function blankUsage(): RunUsage {
  return { promptTokens: 0, cachedTokens: 0, completionTokens: 0, hitRate: 0, calls: 0 };
}

/** What the run goes by, with whose words it is. What a job adds around its sentence is not the person's. */
function wordsOf({ task, sentence = task, quotes, wordsGrantNothing, follows }: AgentTask): RequestWords[] {
  return [
    ...(follows ? [{ text: follows.task, byPerson: !follows.wordsGrantNothing }] : []),
    { text: sentence, byPerson: !quotes && !wordsGrantNothing },
  ];
}

/** All that the person has asked for. A task that goes on after a question holds its beginning. */
function askedIn({ follows, quotes, task }: AgentTask): string {
  const before = follows && (quotes || !task.startsWith(follows.task)) ? [follows.task] : [];
  return [...before, ...(quotes ? [] : [task])].join('\n');
}

export function newSession(settings: Settings, task: AgentTask): RunSession {
  const { id, taskId, mode, signal, unattended, requestConfirm } = task;
  const startedAt = Date.now();
  const label = cutText(task.task, LABEL_CHARS);
  const foreground = task.approval === 'all' ? 'approved' : undefined;
  const run: RunSession = {
    settings,
    task,
    asked: askedIn(task),
    words: wordsOf(task),
    policy: { level: task.approval ?? securityLevel(settings), mode },
    startedAt,
    awakeAtStart: awakeMs(),
    waitedMs: 0,
    view: {
      ...emptyAgentView(),
      id,
      startedAt,
      phase: 'thinking',
      status: said('Thinking'),
      task: task.task,
      taskId,
      mode,
    },
    briefing: newBriefing(),
    judgement: null,
    facts: { focus: null, apps: [], owner: null },
    openTabs: [],
    readiness: { surfaces: [], ms: 0 },
    turns: [],
    steps: [],
    notes: [],
    heard: [],
    history: [],
    shelf: new Map(),
    todo: [],
    goal: newGoal(task.task),
    plan: { written: null, pending: null, fromTodo: null, refusedTurns: 0, noteOwed: null },
    long: null,
    longNote: '',
    seen: { page: null, screen: null },
    tab: newTabBinding(),
    wrote: new Map(),
    made: new Set(),
    cited: [...citedBy(task.follows?.from ?? task.retryOf?.from)],
    stepMemory: newStepMemory(),
    desk: deskForRun({ id, label, signal, foreground, taskId, unattended, requestConfirm }),
    realWorldApproved: new Set(),
    grants: [],
    changed: false,
    sentBy: null,
    mayHaveSent: false,
    worth: 'not weighed',
    hasToldOfPerson: false,
    declinedAfter: null,
    stoppedAfter: null,
    usage: blankUsage(),
    metrics: [],
    model: newModelState(),
    thinking: {
      mode: FLAGS.thinking ? readThinkingMode(settings.agentThinking) : 'off',
      signals: {},
      spent: 0,
      thought: false,
    },
    progress: newProgress(),
    used: new Map(),
    handoff: null,
    cleanUps: [],
  };
  run.grants.push(...grantsAtStart(run));
  return run;
}
