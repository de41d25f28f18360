// Starting, pausing and stopping a session in which the user shows a job.
import { platform } from '../../../platform/current.ts';
import { cleanLearnBrief } from '../../../shared/agent/skills/learn-evidence.ts';
import type { OkResult } from '../../../shared/basics/errors.ts';
import { HOUR_MS, type Timer } from '../../../shared/basics/time.ts';
import { logger } from '../../core/log/logger.ts';
import { beginStretch, noteHeard, resetEvidence, SAMPLE_MS, sampleWindow } from './evidence.ts';
import { startListening } from './listening.ts';
import { isReviewing, publishLearnState, recordedMs, type Recording, session } from './recording.ts';
import { resetScreenshots } from './screenshots.ts';

const log = logger('learn');

const MAX_SESSION_MS = 12 * HOUR_MS;

let sampling: Timer | undefined;

function sample(recording: Recording): void {
  if (recording.pausedAt !== null) return;
  if (recordedMs(recording) > MAX_SESSION_MS) void stopLearning();
  else void sampleWindow(recording);
}

function listenFor(recording: Recording): void {
  recording.listening = startListening(
    (line, saidAt) => noteHeard(recording, line, saidAt),
    publishLearnState,
  );
  if (!recording.listening)
    log.info('listening not started (a meeting is being recorded, or capture is unavailable)');
}

export function startLearning({ brief, listen }: { brief?: unknown; listen?: unknown } = {}): OkResult {
  if (platform().app.os !== 'win32') return { ok: false, message: 'Learn my job is on Windows for now.' };
  if (isReviewing()) return { ok: false, message: 'Finish reviewing the previous Learn session first.' };
  if (session.recording) return { ok: true, message: 'Already learning.' };

  resetEvidence();
  resetScreenshots();
  const recording: Recording = {
    startedAt: Date.now(),
    brief: cleanLearnBrief(brief),
    pausedAt: null,
    pauses: [],
    timeline: [],
    narration: [],
    activity: [],
    screenshots: [],
    listening: null,
  };
  session.recording = recording;
  sampling = setInterval(() => sample(recording), SAMPLE_MS).unref();
  sample(recording);
  const isListening = listen === true;
  log.info(
    `recording a work session${recording.brief ? ' with a brief' : ''}${isListening ? ', listening' : ''}`,
  );
  if (isListening) listenFor(recording);
  publishLearnState();
  return {
    ok: true,
    message: isListening
      ? 'Learning and listening. Work as you normally do, talk it through, and play any voice note that explains the job.'
      : 'Learning. Work as you normally do, and say what you are doing when it helps.',
  };
}

export function pauseLearning(paused: boolean): void {
  const { recording } = session;
  if (!recording || paused === (recording.pausedAt !== null)) return;
  if (recording.pausedAt === null) recording.pausedAt = Date.now();
  else {
    recording.pauses.push({ from: recording.pausedAt, to: Date.now() });
    recording.pausedAt = null;
    beginStretch();
  }
  publishLearnState();
}

let stopping: Promise<void> | undefined;

async function stop(recording: Recording): Promise<void> {
  clearInterval(sampling);
  resetScreenshots();
  pauseLearning(false);
  await recording.listening?.stop();
  const { startedAt, timeline, narration, activity, screenshots, brief } = recording;
  session.recording = null;
  session.stopped = { startedAt, endedAt: Date.now(), timeline, narration, activity, screenshots, brief };
  publishLearnState();
}

export async function stopLearning(): Promise<OkResult> {
  const { recording, stopped } = session;
  if (!recording)
    return { ok: true, message: stopped ? 'Review the session before sending it.' : 'Not learning.' };
  stopping ??= stop(recording).finally(() => (stopping = undefined));
  await stopping;
  return {
    ok: true,
    message:
      'Review the captured apps, narration and pointer actions. Remove anything you do not want to send.',
  };
}

/** As the program quits: the microphone must not stay open, and nothing is kept. */
export async function abandonLearning(): Promise<void> {
  clearInterval(sampling);
  resetScreenshots();
  const listening = session.recording?.listening;
  Object.assign(session, { recording: null, stopped: null, drafts: null });
  await listening?.stop({ atOnce: true });
}
