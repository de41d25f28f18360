// Writes up the meetings whose write-up was cut short by a quit or a crash, or found a provider away.
import { isDeepStrictEqual } from 'node:util';
import { MINUTE_MS, type Timer } from '../../../../shared/basics/time.ts';
import { isToBeFinished, type Wrap } from '../../../../shared/meetings/wrap.ts';
import { hasAgreed } from '../../../core/account/credentials.ts';
import { logger } from '../../../core/log/logger.ts';
import { isIncognito, outsidePrivacyScope, privacyScoped } from '../../../core/store/incognito.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { wrapBuilder } from '../slots.ts';
import { listMeetings } from '../store/meetings.ts';
import { releasePiece, soundOf, unreadMs, unreadPieces } from '../store/unread-audio.ts';
import { type ChunkFailure, transcribeChunk } from '../transcription/transcribe-chunk.ts';
import { liveModel, readFailed } from './ingest.ts';
import { toFinishLater, withWriteUp } from './joined-write-ups.ts';
import { changeWrap, wrapFor } from './open-wrap.ts';
import { readyStatus } from './ready-status.ts';
import { meetState, updateState } from './state.ts';
import { speakerFor } from './transcribe-again.ts';

const log = logger('meet');

/** The last holds from then on. */
const TRY_AGAIN_MS = [MINUTE_MS, 5 * MINUTE_MS, 15 * MINUTE_MS] as const;

let stopping = new AbortController();
let timer: Timer | undefined;
let triesInVain = 0;
let finishing: Promise<void> | undefined;

function unfinishedMeetings(): string[] {
  return listMeetings()
    .filter(isToBeFinished)
    .map(({ id }) => id);
}

export function writeUpLater(): void {
  clearTimeout(timer);
  const waitMs = TRY_AGAIN_MS[triesInVain] ?? TRY_AGAIN_MS[2];
  timer = outsidePrivacyScope(() => setTimeout(() => void finishWriteUps(), waitMs).unref());
}

/** Adds what is read by now to the transcript. False when there was nothing, or no provider to read it. */
async function readUnheard(meetingId: string, signal: AbortSignal): Promise<boolean> {
  let hasRead = false;
  for (const piece of unreadPieces(meetingId)) {
    const audio = soundOf(meetingId, piece);
    let failure: ChunkFailure | undefined;
    const chunk = {
      ...piece,
      audio: audio ?? new Uint8Array(),
      onFailure: (why: ChunkFailure) => void (failure = why),
    };
    const segments = await transcribeChunk(getSettings(), chunk, liveModel(), signal);
    if (signal.aborted) break;
    if (failure?.retryable) {
      const unreadWhy = failure.message;
      changeWrap(meetingId, (latest) => ({ ...latest, unreadWhy }));
      break;
    }
    const wrap = changeWrap(meetingId, (latest) => {
      const { unheardMs: _before, ...rest } = latest;
      const left = unreadMs(meetingId, piece);
      const placed = segments.map((segment) => ({ ...segment, ...speakerFor(segment, latest.segments) }));
      const all = [...latest.segments, ...placed].toSorted((one, other) => one.start - other.start);
      return { ...rest, segments: all, ...(left > 0 && { unheardMs: left }) };
    });
    if (!wrap) break;
    releasePiece(meetingId, piece);
    hasRead = true;
  }
  return hasRead;
}

/** As at the end of a meeting, unless the user is busy with another one. */
function announce(wrap: Wrap): void {
  const { live, phase, openWrap } = meetState();
  if (live || phase !== 'idle' || (openWrap && openWrap.meetingId !== wrap.meetingId)) return;
  updateState({ openWrap: wrap, ended: wrap, phase: 'ready', status: readyStatus(wrap) });
}

async function writeUpAgain(meetingId: string, signal: AbortSignal): Promise<void> {
  // Whether that still holds is now to be seen.
  if (wrapFor(meetingId)?.unreadWhy) changeWrap(meetingId, ({ unreadWhy: _before, ...wrap }) => wrap);
  const hadWords = (wrapFor(meetingId)?.segments.length ?? 0) > 0;
  const hasRead = await readUnheard(meetingId, signal);
  const { unread, unheardMs = 0 } = wrapFor(meetingId) ?? {};
  // It is written up already, and only lacks what still cannot be read.
  if (signal.aborted || (!hasRead && unread === undefined && unheardMs > 0)) return;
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
  if (signal.aborted || !latest) return;
  // It stays as it is. Where no model replied that did no harm, so it can be tried for as long as it takes.
  if (written.unread === 'all') {
    const { unreadWhy } = written;
    return void changeWrap(meetingId, (wrap) => ({
      ...wrap,
      unread: wrap.unread ?? (hadWords ? 'part' : 'all'),
      unreadWhy,
      ...(unreadWhy && { writeUps: 1 }),
    }));
  }
  const wasChanged = !isDeepStrictEqual([latest.participants, latest.segments], [participants, segments]);
  // Its speakers were renamed, or it was transcribed again.
  if (wasChanged) return writeUpAgain(meetingId, signal);
  const wrap = changeWrap(meetingId, (current) => toFinishLater(withWriteUp(current, written)));
  if (wrap) announce(wrap);
}

const finishAll = privacyScoped(async () => {
  const { signal } = stopping;
  const unfinished = unfinishedMeetings();
  for (const id of unfinished) {
    if (signal.aborted || isIncognito() || !hasAgreed()) break;
    log.info(`writing up ${id}, which was interrupted`);
    await writeUpAgain(id, signal).catch((error: unknown) =>
      log.error(`${id} could not be written up:`, error),
    );
  }
  const left = unfinishedMeetings().length;
  triesInVain = left > 0 && left >= unfinished.length ? triesInVain + 1 : 0;
  if (left > 0 && !signal.aborted) writeUpLater();
});

/** One after another, in the background. A second call joins the first. */
export function finishWriteUps(): Promise<void> {
  finishing ??= finishAll().finally(() => (finishing = undefined));
  return finishing;
}

/** The user has set a provider. An attempt that is under way may still wait for the one before. */
export async function askNewProvider(): Promise<void> {
  const { live } = meetState();
  live
    ?.inItsScope(() => live.queue.run(() => readFailed(live)))
    .catch((error: unknown) => log.error('what was kept could not be read:', error));
  await finishing;
  triesInVain = 0;
  await finishWriteUps();
}

export function stopWriteUps(): void {
  clearTimeout(timer);
  triesInVain = 0;
  finishing = undefined;
  stopping.abort();
  stopping = new AbortController();
}
