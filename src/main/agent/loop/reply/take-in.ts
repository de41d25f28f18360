// Takes in what a reply says about the work itself: its todo list, its goal and its status line.
import type { GoalUpdate } from '../../../../shared/agent/action.ts';
import type { TodoItem } from '../../../../shared/agent/run.ts';
import { logger } from '../../../core/log/logger.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { DeepSeekAuthError } from '../../model/failures.ts';
import { carryDone } from '../../model/start-up/early-start.ts';
import { guardTodo } from '../../model/todo-plan.ts';
import { phaseFor, proofFor } from '../../reasoning/goal/criteria.ts';
import { addCriterion, addEntity, type EntityType } from '../../reasoning/goal/goal.ts';
import { MAX_REPLANS } from '../../reasoning/plan/plan.ts';
import { announce, setTodo } from '../channels.ts';
import { CANCELLED, endedBy, type Flow } from '../flow.ts';
import { goLong, LEDGER_TOOLS } from '../keeping.ts';
import type { RunSession } from '../session.ts';
import { adoptPlan } from '../set-up/planning.ts';
import { drawTodo, planCursor } from '../standing.ts';
import type { Turn } from '../turn/turn.ts';

const log = logger('agent');

/** The model names a thing's type in its own words. The first row with one of them in it holds. */
const ENTITY_WORDS: readonly [EntityType, RegExp][] = [
  ['person', /person|contact|user|recipient|sender|someone/i],
  ['conversation', /conversation|chat|thread|channel/i],
  ['message', /message|mail|post/i],
  ['media', /media|image|photo|picture|screenshot|video|attachment/i],
  ['file', /file|document|pdf|download/i],
  ['place', /page|site|app|folder|place/i],
];

/** The run began on the plan's first action. Before anything is done about a reply, the rest must be known. */
export async function awaitLatePlan(run: RunSession): Promise<Flow> {
  const { pending } = run.plan;
  if (!pending) return null;
  run.plan.pending = null;
  const { plan, error } = await pending;
  if (error instanceof DeepSeekAuthError) return endedBy(error.said);
  if (run.task.signal.aborted) return CANCELLED;

  run.plan.noteOwed = plan ? 'full' : 'none';
  if (plan) {
    const logLine = `planned: ${plan.actions.length} action(s); action 1 started before the rest was written`;
    adoptPlan(run, plan, carryDone(plan, run.todo), logLine);
  } else {
    run.plan.written = null;
    setTodo(run, []);
  }
  return null;
}

/** Without a planner the model's own list is the plan, and it may be rewritten only so often. */
function heldToOwnPlan(run: RunSession, turn: Turn, proposed: TodoItem[]): TodoItem[] {
  const replansBefore = run.plan.fromTodo?.replans;
  const { plan, todo, note } = guardTodo(run.plan.fromTodo, run.task.task, proposed);
  run.plan.fromTodo = plan;
  turn.notes.todo = note;
  if (note) log.info('a third rewrite of the todo list was refused');
  if (!plan || plan.replans === replansBefore) return todo;
  log.info(
    plan.replans
      ? `the todo list was rewritten (${plan.replans} of ${MAX_REPLANS})`
      : `the todo list is the plan — ${plan.steps.length} steps`,
  );
  return todo;
}

export function updateTodo(run: RunSession, turn: Turn): null {
  turn.cursorBefore = planCursor(run);
  const proposed = turn.action.todo;
  if (!FLAGS.todo || !proposed) return null;
  const todo = run.plan.written ? proposed : heldToOwnPlan(run, turn, proposed);
  turn.todoChanged = drawTodo(todo) !== drawTodo(run.todo);
  if (turn.todoChanged) setTodo(run, todo);
  return null;
}

/** The model says so, also by a step that is for long work, or its list tells. */
export function growLong(run: RunSession, { action }: Turn): null {
  const saysSo = action.long || action.steps.some(({ tool }) => LEDGER_TOOLS.includes(tool));
  if (saysSo || run.task.long?.shouldGoLong(run.todo.length)) run.longNote ||= goLong(run);
  return null;
}

function addToGoal({ goal, task }: RunSession, { outcome, criteria, entities }: GoalUpdate): void {
  const stated = criteria.map((text) => {
    const proof = proofFor(text);
    return addCriterion(goal, { text, proof, phase: phaseFor(proof), origin: 'model' });
  });
  // A pattern takes "a slip to cut off and send back" for a message to send. The model has read the whole request.
  const guessed = task.criteria ? [] : goal.criteria.filter(({ origin }) => origin === 'request');
  for (const known of guessed) known.doubted = known.doubted !== false && !stated.includes(known);
  for (const { type, is } of entities) {
    addEntity(goal, {
      type: ENTITY_WORDS.find(([, words]) => words.test(type))?.[0] ?? 'thing',
      identity: is,
    });
  }
  goal.outcome ||= outcome || (goal.criteria.length > 0 ? goal.task : '');
}

export function updateGoal(run: RunSession, { action, streamedSay }: Turn): null {
  if (action.goal) addToGoal(run, action.goal);
  if (action.think) run.thinking.signals.modelAsked = true;
  if (action.say && action.say !== streamedSay) announce(run, action.say);
  return null;
}
