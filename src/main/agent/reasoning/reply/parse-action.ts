// Reads the model's reply of one turn. A bad reply gives one sentence that tells the model what to change.
import type { AgentAction, ConfirmRequest, GoalUpdate, ToolCall } from '../../../../shared/agent/action.ts';
import { MAX_OPTIONS, type TodoItem } from '../../../../shared/agent/run.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import {
  asList,
  asRecord,
  asString,
  asTrimmed,
  isRecord,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { extractJsonObject } from './json-object.ts';

export type ParsedAction = { action: AgentAction; error: null } | { action: null; error: string };

const MAX_GOAL_ITEMS = 6;
const OPTION_CHARS = 80;

const refuse = (error: string): ParsedAction => ({ action: null, error });

/** The steps, or what is wrong with the first bad one. */
function readSteps(value: unknown): ToolCall[] | string {
  if (value == null) return [];
  if (!Array.isArray(value)) return '"steps" must be an array.';
  const steps: ToolCall[] = [];
  for (const step of asList(value)) {
    if (typeof step !== 'object' || step === null) return 'Every step must be an object.';
    const { tool: name, args = {} } = asRecord(step);
    const tool = asTrimmed(name);
    if (!tool) return 'Every step needs a "tool" name.';
    if (!isRecord(args)) return `"args" for ${tool} must be an object.`;
    steps.push({ tool, args });
  }
  return steps;
}

function readConfirm(confirm: UnknownRecord): ConfirmRequest | null {
  const title = asTrimmed(confirm.title);
  const detail = asTrimmed(confirm.detail);
  if (!title && !detail) return null;
  return { title: title || 'Confirm', detail: detail || title };
}

function readGoal(goal: UnknownRecord): GoalUpdate | null {
  const outcome = asTrimmed(goal.outcome ?? goal.goal ?? goal.result ?? goal.success);
  const criteria = asList(goal.criteria ?? goal.conditions ?? goal.done_when ?? goal.doneWhen)
    .map((item) => asTrimmed(isRecord(item) ? (item.text ?? item.criterion) : item))
    .filter(Boolean)
    .slice(0, MAX_GOAL_ITEMS);
  const entities = asList(goal.entities)
    .filter(isRecord)
    .map((item) => ({
      type: asTrimmed(item.type) || 'thing',
      is: asTrimmed(item.is ?? item.identity ?? item.name ?? item.text),
    }))
    .filter((entity) => entity.is)
    .slice(0, MAX_GOAL_ITEMS);
  return outcome || criteria.length > 0 || entities.length > 0 ? { outcome, criteria, entities } : null;
}

function readOptions(value: unknown): string[] | null {
  const options = new Map<string, string>();
  for (const item of asList(value)) {
    const label = asString(isRecord(item) ? (item.label ?? item.text ?? item.value) : item);
    const option = cutText(collapseSpaces(label), OPTION_CHARS);
    if (option && !options.has(option.toLowerCase())) options.set(option.toLowerCase(), option);
    if (options.size === MAX_OPTIONS) break;
  }
  return options.size > 0 ? [...options.values()] : null;
}

function readTodoItem(item: unknown): TodoItem {
  if (!isRecord(item)) return { text: asTrimmed(item), done: false };
  const skipped = asTrimmed(item.skipped ?? item.skip ?? item.reason);
  return {
    text: asTrimmed(item.text ?? item.item ?? item.step ?? item.title),
    done: [item.done, item.complete, item.completed].includes(true),
    ...(skipped && { skipped }),
  };
}

function readTodo(value: unknown): TodoItem[] | null {
  const todo = asList(value)
    .map(readTodoItem)
    .filter((item) => item.text);
  return todo.length > 0 ? todo : null;
}

function combinationError({ steps, done, ask }: AgentAction): string | null {
  const acts = steps.length > 0;
  if (done && acts)
    return 'A reply with "done" cannot also have steps. Finish the steps first, then say done.';
  if (ask && acts) return 'A reply with "ask" cannot also have steps.';
  if (done && ask) return 'Use either "done" or "ask", not both.';
  if (acts || done || ask) return null;
  return 'That reply did nothing. Give "steps" to act, "ask" for a question, or "done" to finish.';
}

/** Never throws. An optional field of the wrong shape is no error: it is read as absent. */
export function parseAction(replyText: string): ParsedAction {
  const json = extractJsonObject(replyText);
  if (json === null)
    return refuse('Your reply contained no JSON object. Reply with one JSON object and nothing else.');
  let reply: UnknownRecord;
  try {
    reply = asRecord(JSON.parse(json));
  } catch (error) {
    return refuse(
      `Your JSON did not parse (${errorMessage(error)}). Reply with one valid JSON object and nothing else.`,
    );
  }
  const steps = readSteps(reply.steps);
  if (typeof steps === 'string') return refuse(steps);
  const seen = asTrimmed(reply.seen);
  const action: AgentAction = {
    say: asTrimmed(reply.say),
    confirm: readConfirm(asRecord(reply.confirm)),
    steps,
    goal: readGoal(asRecord(reply.goal)),
    done: asTrimmed(reply.done) || null,
    ask: asTrimmed(reply.ask) || null,
    options: readOptions(reply.options ?? reply.choices),
    todo: readTodo(reply.todo ?? reply.plan ?? reply.checklist),
    think: reply.think === true,
    ...(reply.long === true && { long: true }),
    ...(seen && { seen }),
    ...(reply.notAsked === true && { notAsked: true }),
    ...(reply.learn === true && { learn: true }),
  };
  const error = combinationError(action);
  return error ? refuse(error) : { action, error: null };
}
