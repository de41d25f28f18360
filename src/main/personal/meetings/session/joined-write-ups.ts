// A write-up with gaps is written again later. What the user has made of it meanwhile holds.
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import { fnv1aHex } from '../../../../shared/text/hash.ts';
import { checkHandles } from '../actions/handles.ts';

/** Of all that the user can change or send. */
function markOf({ tasks, questions, followUps, status }: Wrap): string {
  const own = tasks.map(({ blocked: _checkedAnew, ...task }) => task);
  return fnv1aHex(JSON.stringify([own, questions, followUps, status]));
}

/** Marks what a provider that was away has left undone. */
export function toFinishLater(wrap: Wrap): Wrap {
  const { unread, unreadWhy, unheardMs } = wrap;
  const hasGaps = unread === 'all' || (unread === 'part' && unreadWhy) || unheardMs;
  return hasGaps ? { ...wrap, writeUps: 1, asWritten: markOf(wrap) } : wrap;
}

/** What the user has worked with stays, and only what comes from other lines is added. */
function besideOwnWork(latest: Wrap, written: Wrap): Partial<Wrap> {
  const read = new Set(latest.tasks.map(({ sourceSegmentId }) => sourceSegmentId));
  const added = written.tasks.filter(({ sourceSegmentId }) => !read.has(sourceSegmentId));
  const addedIds = new Set(added.map(({ id }) => id));
  const { status, questions, followUps } = latest;
  return {
    status,
    questions,
    tasks: [...latest.tasks, ...added],
    highlights: [
      ...latest.highlights,
      ...written.highlights.filter(({ taskId }) => taskId && addedIds.has(taskId)),
    ],
    followUps: followUps?.length ? followUps : written.followUps,
  };
}

export function withWriteUp(latest: Wrap, written: Wrap): Wrap {
  const { writeUps, unread, unreadWhy, asWritten, ...kept } = latest;
  const { thoughts, summary, unheardMs } = latest;
  const isWorkedWith = asWritten !== undefined && asWritten !== markOf(latest);
  const wrap = {
    ...kept,
    ...(unheardMs && unreadWhy && { unreadWhy }),
    ...written,
    ...(isWorkedWith && besideOwnWork(latest, written)),
    ...(thoughts !== undefined && { thoughts }),
    ...(summary && { summary }),
  };
  return { ...wrap, tasks: checkHandles(wrap.tasks) };
}
