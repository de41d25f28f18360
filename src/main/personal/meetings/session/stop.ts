// The end of a meeting: the last words, the speakers, the Wrap. Or nothing at all, when it is discarded.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { said, type Sayable } from '../../../../shared/language/said.ts';
import type { MeetSegment } from '../../../../shared/meetings/segments.ts';
import { NOT_SAVED } from '../../../../shared/meetings/view.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import { logger } from '../../../core/log/logger.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { noteUse } from '../../../core/telemetry/usage.ts';
import { resumeMedia } from '../../../speech/quiet/quiet.ts';
import { retitleMeetingNotes } from '../../notes/notebook/meeting-notes.ts';
import { wrapBuilder } from '../slots.ts';
import { withNamesGiven } from '../people/names-given.ts';
import { purgeMeeting } from '../store/meetings.ts';
import { releaseAll } from '../store/unread-audio.ts';
import { destroyRecorderWindow, recorderFinished, stopRecorder } from '../windows/recorder-window.ts';
import { discardDiarising, finishDiarising } from '../voices/host/meeting-voices.ts';
import { attributedSegments, finalSegments } from './attributed.ts';
import { toFinishLater } from './joined-write-ups.ts';
import { bareWrap, completed, languageOf, tooLittle, transcriptAlone } from './bare-wrap.ts';
import { removeAudio } from './kept-audio.ts';
import { lastedMs, type LiveMeeting, meetingTime } from './live-meeting.ts';
import { storeWrap } from './open-wrap.ts';
import { readyStatus } from './ready-status.ts';
import { deletionStatus } from './deletion.ts';
import { closeSpan, pollCaptions, stopRosterPolling } from './roster-poll.ts';
import { readFailed } from './ingest.ts';
import { forgetSoFar, keepForNextStart, saveSoFar } from './so-far.ts';
import { meetState, updateFor, updateState } from './state.ts';
import { cancelTranscribingAgain } from './transcribe-again.ts';
import { tellsWhatIsKept } from './what-is-kept.ts';
import { writeUpLater } from './write-up-again.ts';
import { stopViewTick } from './view-tick.ts';

const log = logger('meet');

const NOT_ANALYSED = said('The meeting was recorded but could not be analysed. The transcript is saved.');
const NOT_FINISHED = said('The meeting could not be written up.');

export interface StopOptions {
  /** Keeps nothing of it. */
  discard?: boolean;
  /** Forgets also whoever was met in it. */
  deleteEverything?: boolean;
  /** Yet keeps what has been transcribed, which the next start writes up. */
  forLater?: boolean;
}

function endCapture(meeting: LiveMeeting): void {
  stopRecorder();
  stopRosterPolling();
  stopViewTick();
  closeSpan(meeting, meetingTime(meeting));
  // Whatever the setting says by now: what was paused at the start has to come back.
  void resumeMedia(false, 'meet');
}

/** Lets go of the meeting. When another has begun meanwhile, that one has the recorder and the bar. */
function release(meeting: LiveMeeting, change: Partial<ReturnType<typeof meetState>>): void {
  const { live, earlier, error } = meetState();
  if (live !== meeting) return updateState({ earlier: earlier.filter((each) => each !== meeting) });
  destroyRecorderWindow();
  // Of what is said from now on, nothing is kept.
  const stillHolds = tellsWhatIsKept(error) ? null : error;
  updateState({ live: null, askingWhosHere: false, error: stillHolds, ...change });
}

function showProgress(meeting: LiveMeeting, status: Sayable): void {
  updateFor(meeting, { phase: 'wrapping', status });
}

function retitleNotes({ meetingId: id, title }: Wrap): void {
  try {
    retitleMeetingNotes({ id, title });
  } catch (error) {
    log.error("could not give the user's notes the meeting's new title:", error);
  }
}

function deleteRecording(meeting: LiveMeeting): void {
  removeAudio(meeting.id);
  releaseAll(meeting.id);
  forgetSoFar(meeting);
}

function discardMeeting(meeting: LiveMeeting, { deleteEverything, forLater }: StopOptions): void {
  if (forLater) meeting.inItsScope(() => saveSoFar(meeting));
  meeting.abort.abort();
  discardDiarising(meeting.id);
  if (!deleteEverything && !forLater) deleteRecording(meeting);
  const status = deleteEverything ? deletionStatus(purgeMeeting(meeting.id)) : '';
  release(meeting, { phase: 'idle', status });
}

async function lastWords(meeting: LiveMeeting): Promise<void> {
  const { signal } = meeting.abort;
  const endedAt = Date.now();
  showProgress(meeting, said('Finishing up'));
  if (!(await recorderFinished())) log.warn('the recorder did not confirm it had stopped — wrapping anyway');
  signal.throwIfAborted();
  showProgress(meeting, said('Transcribing the last of it'));
  await meeting.queue.drain();
  // What has just failed again is read later, and does not keep the user waiting.
  if ((meeting.lastFailure?.at ?? 0) < endedAt) await readFailed(meeting);
  signal.throwIfAborted();
}

/** Captions that first show after the stop was asked for belong to the meeting no more. */
async function lastCaptions(meeting: LiveMeeting, askedAt: number): Promise<void> {
  if (meeting.call.platform !== 'google_meet') return;
  meeting.pauses.push({ from: askedAt, to: Infinity });
  await pollCaptions(meeting).catch(() => {});
  meeting.abort.signal.throwIfAborted();
}

async function tellVoicesApart(meeting: LiveMeeting): Promise<void> {
  showProgress(meeting, said('Telling the voices apart'));
  try {
    meeting.voices = await finishDiarising(meeting.id);
  } catch (error) {
    log.error('diarisation failed — attributing from the meeting app alone:', error);
  }
  meeting.abort.signal.throwIfAborted();
}

async function writeUp(meeting: LiveMeeting, bare: Wrap): Promise<Wrap> {
  const build = wrapBuilder.current;
  if (!build) return bare;
  try {
    return await build({
      meetingId: meeting.id,
      title: meeting.title,
      platform: meeting.call.platform,
      startedAt: new Date(meeting.clockZero),
      durationSec: bare.durationSec,
      roster: meeting.roster,
      segments: bare.segments,
      language: languageOf(meeting),
      thoughts: meeting.thoughts,
      signal: meeting.abort.signal,
      progress: (status) => showProgress(meeting, status),
    });
  } catch (error) {
    meeting.abort.signal.throwIfAborted();
    log.error('the Wrap could not be built:', error);
    updateFor(meeting, { error: NOT_ANALYSED });
    return bare;
  }
}

async function finish(meeting: LiveMeeting, reason: string): Promise<Wrap | null> {
  const askedAt = Date.now();
  await lastWords(meeting);
  await lastCaptions(meeting, askedAt);
  const lasted = lastedMs(meeting);
  const heard = await attributedSegments(meeting);
  meeting.abort.signal.throwIfAborted();
  const shortness = tooLittle(meeting, heard);
  if (shortness !== null && heard.length === 0) {
    discardDiarising(meeting.id);
    deleteRecording(meeting);
    release(meeting, { openWrap: null, phase: 'idle', status: shortness });
    return null;
  }

  // What follows takes minutes. Should the program end meanwhile, the next start goes on from what is stored here.
  const bareOf = (segments: MeetSegment[]) => bareWrap(meeting, segments, reason, lasted);
  keepForNextStart(meeting, bareOf(heard));
  await tellVoicesApart(meeting);
  const segments = await finalSegments(meeting);
  meeting.abort.signal.throwIfAborted();
  const bare = bareOf(segments);
  if (shortness !== null) {
    storeWrap(transcriptAlone(bare));
    release(meeting, { openWrap: null, phase: 'idle', status: shortness });
    return null;
  }
  keepForNextStart(meeting, bare);
  const { roster } = meeting;
  const written = withNamesGiven(await writeUp(meeting, bare), roster, meeting.roster);
  meeting.abort.signal.throwIfAborted();
  const wrap = toFinishLater(completed(meeting, written, reason));
  if (isIncognito()) {
    forgetSoFar(meeting);
    releaseAll(meeting.id);
  }
  const stored = storeWrap(wrap);
  retitleNotes(wrap);
  const kept = isIncognito() ? null : wrap;
  release(meeting, {
    openWrap: kept,
    ended: kept,
    phase: 'ready',
    status: stored ? readyStatus(wrap) : NOT_SAVED,
  });
  if (wrap.writeUps) writeUpLater();
  noteUse('meeting', 'recorded');
  return wrap;
}

/** Ends the recording. What was said last is then in the live transcript, and the meeting is still to be stopped. */
export async function hearLastWords(meeting: LiveMeeting): Promise<void> {
  endCapture(meeting);
  await meeting.inItsScope(() => lastWords(meeting));
}

/** Null when nothing is left of it, and for a second stop while the first is under way. */
export async function stopMeeting(reason: string, options: StopOptions = {}): Promise<Wrap | null> {
  const { discard = false } = options;
  const { live: meeting, phase } = meetState();
  if (!meeting || (!discard && phase === 'wrapping')) return null;
  log.info(`stopping — ${reason}`);
  endCapture(meeting);
  if (discard) {
    discardMeeting(meeting, options);
    return null;
  }
  try {
    return await meeting.inItsScope(() => finish(meeting, reason));
  } catch (error) {
    // It was cancelled meanwhile, and everything is settled.
    if (meeting.abort.signal.aborted) return null;
    log.error(`the meeting could not be finished: ${errorMessage(error)}`);
    release(meeting, { phase: 'error', status: '', error: NOT_FINISHED });
    return null;
  }
}

/** The one that the bar shows: recorded, written up, or transcribed again. */
export async function cancelMeeting(): Promise<void> {
  if (meetState().live) await stopMeeting('the user cancelled it', { discard: true, deleteEverything: true });
  else cancelTranscribingAgain();
}
