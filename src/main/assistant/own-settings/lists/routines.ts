// The agent's work on the phrases that hand it a saved job.
import {
  type AgentRoutine,
  type RoutineDraft,
  routineTask,
} from '../../../../shared/commands/voice-shortcuts.ts';
import { boundsForWritten } from '../../../../shared/agent/safety/run-bounds.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces, quotedList } from '../../../../shared/text/strings.ts';
import { str } from '../../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { holdSchedule, scheduledTask, restoreScheduledTask } from '../../commands/shortcuts/schedule.ts';
import {
  addRoutine,
  deleteRoutine,
  editRoutine,
  listRoutines,
  restoreRoutine,
} from '../../commands/shortcuts/store.ts';
import { badArguments, type ListRequest, remember, REMOVES } from './list-tool.ts';
import { enabledBy, firstPhrase, meantBy, refusedWhereHeld } from './phrases.ts';

const INSTRUCTION_SHOWN = 160;

function line(routine: AgentRoutine): string {
  const { phrases, instruction, apps, askFirst, schedule, enabled } = routine;
  const remarks = [
    apps.length > 0 && `uses ${apps.join(', ')}`,
    askFirst && 'asks first',
    schedule && `scheduled ${schedule.kind} ${schedule.time ?? ''}`.trim(),
    !enabled && 'off',
  ].filter(Boolean);
  const task = cutText(collapseSpaces(instruction), INSTRUCTION_SHOWN);
  return `${quotedList(phrases, ' / ')} → ${task}${remarks.length > 0 ? ` (${remarks.join('; ')})` : ''}`;
}

const undone = (routine: AgentRoutine) => `Undone: the agent routine "${firstPhrase(routine)}" is as it was.`;

function draftFrom(request: ListRequest, before?: AgentRoutine): Record<keyof RoutineDraft, unknown> {
  const { args } = request;
  return {
    phrases: args.phrases ?? before?.phrases,
    instruction: args.instruction ?? args.text ?? before?.instruction,
    apps: args.apps ?? before?.apps ?? [],
    askFirst: args.askFirst === undefined ? before?.askFirst : str(args.askFirst) === 'true',
    schedule: args.schedule ?? before?.schedule ?? null,
    enabled: enabledBy(request, before?.enabled),
  };
}

function addNew(request: ListRequest, draft: UnknownRecord): ToolResult {
  const { context } = request;
  const saved = addRoutine(draft, 'agent');
  if (!saved.ok) return badArguments(saved.error);
  const { routine } = saved;
  holdSchedule(routine.id, boundsForWritten(context.bounds));
  return remember(
    { list: 'routines', op: 'added', item: routine },
    `Made an agent routine: say "${firstPhrase(routine)}" and the agent does it.`,
    context,
    () => {
      deleteRoutine(routine.id);
      return undone(routine);
    },
  );
}

function edit({ id }: AgentRoutine, { context }: ListRequest, draft: UnknownRecord): ToolResult {
  const task = scheduledTask(id);
  const saved = editRoutine(id, draft, 'agent');
  if (!saved.ok) return badArguments(saved.error);
  const { routine, previous } = saved;
  holdSchedule(id, boundsForWritten(context.bounds));
  return remember(
    { list: 'routines', op: 'edited', item: routine, previous },
    `Changed the agent routine "${firstPhrase(routine)}".`,
    context,
    () => {
      restoreRoutine(previous);
      restoreScheduledTask(task);
      return undone(routine);
    },
  );
}

function remove({ id }: AgentRoutine, { context }: ListRequest): ToolResult {
  const task = scheduledTask(id);
  const removed = deleteRoutine(id);
  if (!removed) return failed('that routine was already gone.');
  return remember(
    { list: 'routines', op: 'removed', item: removed },
    `Deleted the agent routine "${firstPhrase(removed)}".`,
    context,
    () => {
      restoreRoutine(removed);
      restoreScheduledTask(task);
      return undone(removed);
    },
  );
}

export function routines(request: ListRequest): ToolResult | null {
  const { args, action, context } = request;
  const stored = listRoutines();
  if (action === 'show') return succeeded(stored.map(line).join('\n') || 'There are no agent routines yet.');
  // Its schedule keeps the recipients. Nothing holds it to the rest once its phrase is said.
  const held = { ...context.bounds, sendsTo: undefined };
  const refuseSchedule = ({ schedule }: UnknownRecord) =>
    schedule || held.wordsGrantNothing ? refusedWhereHeld(held, 'schedule work') : null;
  if (action === 'add') {
    const draft = draftFrom(request);
    return refuseSchedule(draft) ?? addNew(request, draft);
  }

  const meant = meantBy(request, stored, { one: 'agent routine', many: 'Routines' });
  if ('answer' in meant) return meant.answer;
  const { item } = meant;
  if (action === 'run') {
    const task = routineTask(item, str(args.text));
    return succeeded(`The routine "${firstPhrase(item)}" says — do this now:\n${task}`);
  }
  if (action === 'edit') {
    const draft = draftFrom(request, item);
    return refuseSchedule({ ...item }) ?? refuseSchedule(draft) ?? edit(item, request, draft);
  }
  return REMOVES.includes(action) ? remove(item, request) : null;
}
