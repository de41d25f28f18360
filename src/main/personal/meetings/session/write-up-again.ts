// Writes up the meetings whose write-up was cut short by a quit or a crash.
import { isDeepStrictEqual } from 'node:util';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import { gateOpen } from '../../../core/account/api-call.ts';
import { logger } from '../../../core/log/logger.ts';
import { isIncognito, privacyScoped } from '../../../core/store/incognito.ts';
import { checkHandles } from '../actions/handles.ts';
import { wrapBuilder } from '../slots.ts';
import { listMeetings } from '../store/meetings.ts';
import { changeWrap, wrapFor } from './open-wrap.ts';
import { readyStatus } from './ready-status.ts';
import { meetState, updateState } from './state.ts';

const log = logger('meet');

/** A meeting whose write-up brings the program down must not do so at every start. */
const MAX_WRITE_UPS = 3;

let stopping = new AbortController();

/** What the user wrote or asked for meanwhile holds. */
function withWriteUp(latest: Wrap, written: Wrap): Wrap {
  const { writeUps, unread, ...kept } = latest;
  const { thoughts, summary } = latest;
  return {
    ...kept,
    ...written,
    tasks: checkHandles(written.tasks),
    ...(thoughts !== undefined && { thoughts }),
    ...(summary && { summary }),
  };
}

/** As at the end of a meeting, unless the user is busy with another one. */
function announce(wrap: Wrap): void {
  const { live, phase, openWrap } = meetState();
  if (live || phase !== 'idle' || (openWrap && openWrap.meetingId !== wrap.meetingId)) return;
  updateState({ openWrap: wrap, phase: 'ready', status: readyStatus(wrap) });
}

async function writeUpAgain(meetingId: string, signal: AbortSignal): Promise<void> {
  const bare = changeWrap(meetingId, (wrap) => ({ ...wrap, writeUps: (wrap.writeUps ?? 0) + 1 }));
  if (!bare || !wrapBuilder.current) return;
  const { startedAt, participants, segments, language = '', thoughts = '' } = bare;
  const written = await wrapBuilder.current({
    ...bare,
    startedAt: new Date(startedAt),
    roster: participants,
    segments,
    language,
    thoughts,
    signal,
    progress: () => {},
  });
  const latest = wrapFor(meetingId);
  // Without an answer from a model it stays as it is, for the next start.
  if (signal.aborted || !latest || written.unread === 'all') return;
  const wasChanged = !isDeepStrictEqual([latest.participants, latest.segments], [participants, segments]);
  // Its speakers were renamed, or it was transcribed again.
  if (wasChanged) return writeUpAgain(meetingId, signal);
  const wrap = changeWrap(meetingId, (current) => withWriteUp(current, written));
  if (wrap) announce(wrap);
}

/** One after another, in the background. */
export const finishWriteUps = privacyScoped(async () => {
  const { signal } = stopping;
  const unfinished = listMeetings().filter(({ writeUps = 0 }) => writeUps > 0 && writeUps < MAX_WRITE_UPS);
  for (const { id } of unfinished) {
    if (signal.aborted || isIncognito() || !gateOpen()) return;
    log.info(`writing up ${id}, which was interrupted`);
    await writeUpAgain(id, signal).catch((error: unknown) =>
      log.error(`${id} could not be written up:`, error),
    );
  }
});

export function stopWriteUps(): void {
  stopping.abort();
  stopping = new AbortController();
}
