// What the pages ask to have done with a Wrap's tasks, recap and follow-ups. Each press of a button is the user's own
// confirmation. What takes time is recorded on the Wrap as it then stands.
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import {
  asRecord,
  asString,
  asStrings,
  asTrimmed,
  isOneOf,
  requireString,
} from '../../../../shared/basics/records.ts';
import { DAY_SHAPE } from '../../../../shared/basics/time.ts';
import { joined, type Said, said } from '../../../../shared/language/said.ts';
import { isTaskDestination, type Person } from '../../../../shared/meetings/records.ts';
import {
  type ActionReply,
  type AssignAllReply,
  type FollowUp,
  isReadyToAssign,
  type Wrap,
  type WrapReply,
  type WrapTask,
} from '../../../../shared/meetings/wrap.ts';
import { handle } from '../../../core/bridge/handle.ts';
import { logger } from '../../../core/log/logger.ts';
import { privacyScoped, readOnlyInIncognito } from '../../../core/store/incognito.ts';
import { withAddresses } from '../follow-ups/addresses.ts';
import { performFollowUp } from '../follow-ups/perform.ts';
import { changeWrap, currentWrap, WRAPS_READ_ONLY, wrapFor } from '../session/open-wrap.ts';
import { listPeople } from '../store/people.ts';
import { checkHandles, HANDLE_KINDS, setHandle } from './handles.ts';
import {
  assignTask,
  availableDestinations,
  firstPartyChannels,
  recapRecipients,
  scheduleTask,
  sendRecap,
} from './task-actions.ts';

const NO_MEETING = { ok: false, message: said('There is no meeting open.') };
const NO_TASK = { ok: false, message: said('That task is gone.') };

function changeTask(meetingId: string, taskId: string, change: Partial<WrapTask>): Wrap | null {
  return changeWrap(meetingId, (wrap) => ({
    ...wrap,
    tasks: wrap.tasks.map((task) => (task.id === taskId ? { ...task, ...change } : task)),
  }));
}

function withCheckedHandles(wrap: Wrap): Wrap {
  return { ...wrap, tasks: checkHandles(wrap.tasks) };
}

/** What the user may change of a task. That it was filed elsewhere is for its filing to say. */
function taskPatch(value: unknown): Partial<WrapTask> {
  const { title, destination, due, duePhrase, status } = asRecord(value);
  return {
    ...(asTrimmed(title) && { title: asTrimmed(title) }),
    ...(isTaskDestination(destination) && { destination }),
    ...((due === null || DAY_SHAPE.test(asString(due))) && { due: asString(due) || null }),
    ...((duePhrase === null || typeof duePhrase === 'string') && { duePhrase: duePhrase || null }),
    ...(isOneOf(status, ['proposed', 'dismissed']) && { status }),
  };
}

function updateTask(taskId: string, patch: unknown): Wrap | null {
  const wrap = currentWrap();
  if (!wrap) return null;
  const change = taskPatch(patch);
  return changeWrap(wrap.meetingId, (latest) =>
    withCheckedHandles({
      ...latest,
      tasks: latest.tasks.map((task) => (task.id === taskId ? { ...task, ...change } : task)),
    }),
  );
}

async function assign(taskId: string): Promise<ActionReply> {
  const wrap = currentWrap();
  const task = wrap?.tasks.find(({ id }) => id === taskId);
  if (!wrap) return NO_MEETING;
  if (!task) return NO_TASK;
  const { ok, message, ref } = await assignTask(task, wrap);
  if (ok) changeTask(wrap.meetingId, taskId, { status: 'assigned', externalRef: ref });
  return { ok, message, ref };
}

/** One after another. Each is recorded as it is filed, and one that was changed meanwhile is filed as it is then. */
async function assignAll(meetingId: string): Promise<AssignAllReply> {
  const wrap = wrapFor(meetingId);
  if (!wrap) return { ...NO_MEETING, done: 0, failed: 0 };
  const ready = wrap.tasks.filter(isReadyToAssign);
  if (ready.length === 0)
    return { ok: false, message: said('Nothing here is ready to assign.'), done: 0, failed: 0 };
  let done = 0;
  const failures: Said[] = [];
  for (const { id } of ready) {
    const latest = wrapFor(wrap.meetingId);
    const task = latest?.tasks.find((each) => each.id === id);
    if (!latest || !task || !isReadyToAssign(task)) continue;
    const { ok, message, ref } = await assignTask(task, latest);
    if (ok) {
      changeTask(wrap.meetingId, id, { status: 'assigned', externalRef: ref });
      done++;
    } else failures.push(joined([task.title, message], ': '));
  }
  const [first] = failures;
  const message = first
    ? said('Assigned {done}, {failed} could not be. {reason}', {
        done,
        failed: failures.length,
        reason: first,
      })
    : done === 1
      ? said('Assigned 1 task')
      : said('Assigned {count} tasks', { count: done });
  return { ok: failures.length === 0, done, failed: failures.length, message };
}

async function schedule(taskId: string, date?: string | null): Promise<ActionReply> {
  const wrap = currentWrap();
  const task = wrap?.tasks.find(({ id }) => id === taskId);
  if (!wrap) return NO_MEETING;
  if (!task) return NO_TASK;
  const day = asString(date) || task.due;
  const { ok, message, ref } = await scheduleTask(task, day);
  if (ok) changeTask(wrap.meetingId, taskId, { status: 'scheduled', due: day, externalRef: ref });
  return { ok, message, ref };
}

async function mailRecap(recipients: unknown, meetingId: string): Promise<ActionReply> {
  const wrap = wrapFor(meetingId);
  if (!wrap) return NO_MEETING;
  const { ok, message, ref, sent } = await sendRecap(wrap, asStrings(recipients));
  if (sent) changeWrap(wrap.meetingId, (latest) => ({ ...latest, status: 'final' }));
  return { ok, message, ref };
}

function changeHandle(personId: string, kind: unknown, value: string): Person[] {
  if (!isOneOf(kind, HANDLE_KINDS))
    throw new TypeError('A handle belongs to Linear, Notion, Slack or an email.');
  setHandle(personId, kind, value);
  const wrap = currentWrap();
  if (wrap) changeWrap(wrap.meetingId, (latest) => withAddresses(withCheckedHandles(latest)));
  return listPeople();
}

function changeFollowUp(meetingId: string, followUpId: string, change: Partial<FollowUp>): Wrap | null {
  return changeWrap(meetingId, (wrap) => ({
    ...wrap,
    followUps: wrap.followUps?.map((draft) => (draft.id === followUpId ? { ...draft, ...change } : draft)),
  }));
}

async function sendFollowUp(
  meetingId: string,
  followUpId: string,
  repository: string | null,
): Promise<WrapReply> {
  const wrap = meetingId ? wrapFor(meetingId) : null;
  const draft = wrap?.followUps?.find(({ id }) => id === followUpId);
  if (!draft) return { ok: false, message: said('That draft is gone.'), wrap };
  const { ok, message, status, ref } = await performFollowUp(draft, repository);
  logger('meet').info(`follow-up ${draft.channel} for ${meetingId}: ${ok ? status : 'refused'}`);
  if (!ok) return { ok, message, wrap: wrapFor(meetingId) };
  const changed = changeFollowUp(meetingId, followUpId, {
    status,
    externalRef: ref,
    ...(draft.channel === 'github' && repository && { repo: repository }),
  });
  return { ok, message, wrap: changed };
}

export function handleActions(): Unsubscribe[] {
  return [
    handle(
      'meet:update-task',
      readOnlyInIncognito(WRAPS_READ_ONLY, (taskId: unknown, patch: unknown) =>
        updateTask(asString(taskId), patch),
      ),
    ),
    handle('meet:assign', (taskId) => privacyScoped(assign)(asString(taskId))),
    handle('meet:assign-all', (meetingId) => privacyScoped(assignAll)(asString(meetingId))),
    handle('meet:schedule', (taskId, date) => privacyScoped(schedule)(asString(taskId), date)),
    handle('meet:send-recap', (recipients, meetingId) =>
      privacyScoped(mailRecap)(recipients, asString(meetingId)),
    ),
    handle('meet:recap-recipients', (meetingId) => {
      const wrap = wrapFor(asString(meetingId));
      return wrap ? recapRecipients(wrap) : { to: [], missing: [] };
    }),
    handle('meet:destinations', availableDestinations),
    handle('meet:set-handle', (personId, kind, value) =>
      privacyScoped(changeHandle)(asString(personId), kind, requireString(value, 'A handle')),
    ),
    handle('meet:follow-up', (meetingId, followUpId, repository) =>
      privacyScoped(sendFollowUp)(asString(meetingId), asString(followUpId), asString(repository) || null),
    ),
    handle(
      'meet:dismiss-follow-up',
      readOnlyInIncognito(WRAPS_READ_ONLY, (meetingId: unknown, followUpId: unknown) =>
        changeFollowUp(requireString(meetingId, 'A meeting'), asString(followUpId), { status: 'dismissed' }),
      ),
    ),
    handle('meet:first-party', firstPartyChannels),
  ];
}
