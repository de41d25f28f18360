// The voices of the meetings that are recorded or written up. Their sound is analysed as it comes, so that little is left at
// the end.
import { errorMessage } from '../../../../../shared/basics/errors.ts';
import { MINUTE_MS, SECOND_MS, within } from '../../../../../shared/basics/time.ts';
import type { MeetChannel } from '../../../../../shared/meetings/segments.ts';
import { logger } from '../../../../core/log/logger.ts';
import { clusterChannel } from '../../speakers/speakers-worker.ts';
import type { RecordedPiece } from '../diarise.worker.ts';
import {
  type AnalysedWindow,
  type ChannelVoices,
  type MeetingVoices,
  SAMPLE_RATE,
  SAMPLES_PER_MS,
} from '../records.ts';
import { ask, diariserIsReady, ensureWorker, keepWorker } from './diariser.ts';

const log = logger('diarize');

/** What is kept while the models are fetched and loaded: ten minutes. */
const BACKLOG_SAMPLES = 600 * SAMPLE_RATE;
const FINISH_MS = 1.5 * MINUTE_MS;

interface DiarizerMeeting {
  id: string;
  windows: Record<MeetChannel, AnalysedWindow[]>;
  /** "without": the worker could not be started, or has ended. What comes then is let go. */
  worker: 'starting' | 'running' | 'without';
  started: Promise<void>;
  inflight: Set<Promise<void>>;
  /** Pieces that wait for the worker. */
  backlog: RecordedPiece[];
  backlogSamples: number;
  dropped: number;
  analysedMs: number;
  workMs: number;
  /** Resolves once nobody wants its voices any more. */
  discarded: PromiseWithResolvers<void>;
}

const open = new Map<string, DiarizerMeeting>();

async function analyse(meeting: DiarizerMeeting, piece: RecordedPiece): Promise<void> {
  try {
    const { windows, ms } = await ask('analyse', piece);
    meeting.windows[piece.channel].push(...windows);
    meeting.analysedMs += piece.pcm.length / SAMPLES_PER_MS;
    meeting.workMs += ms;
  } catch (error) {
    const at = Math.floor(piece.offsetMs / SECOND_MS);
    log.warn(`a ${piece.channel} chunk at ${at}s could not be analysed: ${errorMessage(error)}`);
  }
}

function dispatch(meeting: DiarizerMeeting, piece: RecordedPiece): void {
  const work = analyse(meeting, piece).finally(() => meeting.inflight.delete(work));
  meeting.inflight.add(work);
}

/** What has come meanwhile is analysed in its order. */
async function startFor(meeting: DiarizerMeeting): Promise<void> {
  const isRunning = await ensureWorker();
  meeting.worker = isRunning ? 'running' : 'without';
  const waiting = meeting.backlog.splice(0);
  meeting.backlogSamples = 0;
  if (isRunning && open.has(meeting.id)) for (const piece of waiting) dispatch(meeting, piece);
}

export function beginDiarising(meetingId: string): void {
  const meeting: DiarizerMeeting = {
    id: meetingId,
    windows: { mic: [], system: [] },
    worker: 'starting',
    started: Promise.resolve(),
    inflight: new Set(),
    backlog: [],
    backlogSamples: 0,
    dropped: 0,
    analysedMs: 0,
    workMs: 0,
    discarded: Promise.withResolvers(),
  };
  open.set(meetingId, meeting);
  keepWorker(true);
  meeting.started = startFor(meeting);
}

export function feedDiarizer(
  meetingId: string,
  channel: MeetChannel,
  offsetMs: number,
  pcm: Float32Array,
): void {
  const meeting = open.get(meetingId);
  if (!meeting || pcm.length === 0) return;
  if (meeting.worker === 'running' && !diariserIsReady()) meeting.worker = 'without';
  const piece = { channel, offsetMs, pcm };
  if (meeting.worker === 'running') dispatch(meeting, piece);
  if (meeting.worker !== 'starting') return;
  if (meeting.backlogSamples + pcm.length > BACKLOG_SAMPLES) {
    meeting.dropped++;
    return;
  }
  meeting.backlog.push(piece);
  meeting.backlogSamples += pcm.length;
}

async function analysed(meeting: DiarizerMeeting): Promise<void> {
  if (meeting.backlog.length > 0) await meeting.started;
  while (meeting.inflight.size > 0) await Promise.all(meeting.inflight);
}

function close(meetingId: string): void {
  open.delete(meetingId);
  if (open.size === 0) keepWorker(false);
}

/** Null when no voice was told apart. A worker that has ended is not waited for. */
export async function finishDiarising(meetingId: string): Promise<MeetingVoices | null> {
  const meeting = open.get(meetingId);
  if (!meeting) return null;
  await within(FINISH_MS, Promise.race([analysed(meeting), meeting.discarded.promise]), undefined);
  if (!open.has(meetingId)) return null;
  close(meetingId);

  const { dropped, windows, analysedMs, workMs } = meeting;
  if (dropped > 0) log.warn(`${dropped} chunk(s) arrived while the models loaded and were not kept`);
  const startedAt = Date.now();
  const system = await clusterChannel(windows.system);
  const mic = await clusterChannel(windows.mic);
  const seconds = (ms: number) => `${Math.round(ms / SECOND_MS)}s`;
  const count = (voices: ChannelVoices | null) => voices?.voices.length ?? 0;
  log.info(
    `${meetingId}: ${count(system)} voice(s) on the call, ${count(mic)} on the microphone — ${seconds(analysedMs)} analysed in ${seconds(workMs)}, clustered in ${Date.now() - startedAt}ms`,
  );
  return system || mic ? { mic, system } : null;
}

/** The meeting was cancelled. */
export function discardDiarising(meetingId: string): void {
  const meeting = open.get(meetingId);
  if (!meeting) return;
  meeting.discarded.resolve();
  close(meetingId);
}
