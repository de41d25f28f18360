// The tool that records the screen. A file is reported only as it was measured after the recorder closed it.
import { basename } from 'node:path';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { minutesAndSeconds, SECOND_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { unproved, verifiedBy } from '../../../agent/tools/checked.ts';
import { str } from '../../../agent/tools/arguments.ts';
import { failed } from '../../../agent/tools/failure.ts';
import {
  type CheckedResult,
  KEEPS_TO_ITSELF,
  type Tool,
  type ToolContext,
} from '../../../agent/tools/tool.ts';
import { binarySize } from '../../files/operation.ts';
import { isUsable, measureRecording } from '../recording/file.ts';
import {
  lastRecording,
  recordingState,
  startRecording,
  stopRecording,
  whenRecordingEnds,
  type RecordingStarted,
} from '../recording/recorder.ts';
import type { RecordingResult } from '../recording/recording.ts';
import { NOTHING_RECORDING, recordingSeconds } from '../recording/state.ts';

/** A recording up to this long is waited for. */
const WAIT_LIMIT_S = 120;
const FINISH_GRACE_S = 20;

function lengthText(ms: number | null): string {
  return minutesAndSeconds(Math.max(0, Math.round((ms ?? 0) / SECOND_MS)));
}

function finishedText({
  ok,
  path,
  bytes,
  durationMs,
  source,
  reason,
  error,
}: RecordingResult): CheckedResult {
  if (!ok) {
    const kept = bytes > 0 ? `The file ${path} (${binarySize(bytes)}) was kept.` : 'No file was kept.';
    return failed(
      `the recording of ${source} did not produce a usable video — ${error ?? 'nothing was captured'}. ${kept}`,
    );
  }
  return {
    ok,
    text: `saved ${path} — ${lengthText(durationMs)} of ${source}, ${binarySize(bytes)}, WebM (${reason}). Measured after the recorder closed it: the size on disk and the duration read from the file's own timecodes.`,
    file: { path, name: basename(path), bytes },
  };
}

function status(): string {
  const { phase, source = 'the screen', path, startedAt, stopAt } = recordingState();
  if (phase === 'starting' || phase === 'recording') {
    const soFar = startedAt ? ` for ${lengthText(Date.now() - startedAt)} so far` : '';
    const end = stopAt ? new Date(stopAt).toLocaleTimeString() : 'the one-hour limit';
    return `recording ${source} to ${path}${soFar}; it stops on its own at ${end}.`;
  }
  const last = lastRecording();
  if (!last) return `${NOTHING_RECORDING}, and nothing has been recorded since Dorvane started.`;
  const outcome = last.ok
    ? `was saved to ${last.path} (${lengthText(last.durationMs)})`
    : `failed: ${last.error}`;
  return `${NOTHING_RECORDING}. The last recording ${outcome}.`;
}

async function stop(): Promise<CheckedResult> {
  const stopped = await stopRecording('asked to stop');
  if (stopped) return finishedText(stopped);
  const last = lastRecording();
  if (!last) return failed(`${NOTHING_RECORDING}.`);
  const size = await measureRecording(last.path);
  return finishedText({
    ...last,
    ...size,
    ok: last.ok && isUsable(size),
    reason: `${last.reason}, before this stop`,
  });
}

async function waitForEnd(
  started: RecordingStarted,
  seconds: number,
  context: ToolContext,
): Promise<CheckedResult> {
  const { signal } = context;
  const stopWithRun = () => void stopRecording('the run was stopped');
  context.progress(said('Recording {source}', { source: started.source }));
  context.waitUntil(started.stopAt, said('Recording'));
  if (signal.aborted) stopWithRun();
  signal.addEventListener('abort', stopWithRun);
  const result = await whenRecordingEnds((seconds + FINISH_GRACE_S) * SECOND_MS);
  signal.removeEventListener('abort', stopWithRun);
  context.waitUntil(null);
  if (result) return finishedText(result);
  return failed(
    `the recording to ${started.path} did not finish when it should have. Call screen.record {"action":"status"}.`,
  );
}

function stillRunning({ source, path, audio }: RecordingStarted, seconds: number | null): CheckedResult {
  const byItself = seconds ? `after ${seconds}s` : 'at the one-hour limit';
  return unproved(
    `recording ${source} to ${path} now${audio ? ', with sound' : ''}. The Recording indicator is on screen, with a Stop button. It keeps recording after this reply, until screen.record {"action":"stop"}, or on its own ${byItself}. There is no file to check until it stops.`,
  );
}

async function start(args: UnknownRecord, context: ToolContext): Promise<CheckedResult> {
  const seconds = recordingSeconds(args.seconds ?? args.duration);
  const audio = args.audio === true || args.sound === true;
  const started = await startRecording({ path: str(args.path), app: str(args.app).trim(), seconds, audio });
  if (!started.ok) return failed(started.error);

  const result =
    seconds && seconds <= WAIT_LIMIT_S
      ? await waitForEnd(started, seconds, context)
      : stillRunning(started, seconds);
  const renamed =
    started.renamedFrom &&
    `It is WebM, so it is saved as ${basename(started.path)} rather than ${basename(started.renamedFrom)} — if an MP4 is required, say so and use Snipping Tool (Win+Shift+R) instead.`;
  return { ...result, text: [result.text, renamed, started.note].filter(Boolean).join(' ') };
}

export const recordTool: Tool = {
  name: 'screen.record',
  summary: `Record the screen, or one app's window, to a video file — "record this", "record my screen". action "start", "stop" or "status". Saves WebM to the Desktop unless given a folder or file name; a small Recording indicator with a Stop button is on screen the whole time and is not in the video. With "seconds" up to ${WAIT_LIMIT_S} it waits and returns the finished file; otherwise it returns at once and records until "stop" (or the seconds, at most an hour). "audio": true adds the sound the machine is playing (whole screen only). WebM only: when MP4 is required, open Snipping Tool with keys.press win+shift+r instead — it records MP4 to Videos\\Screen Recordings.`,
  args: '{ "action": "start", "seconds": 30 } or { "action": "start", "app": "Figma", "path": "Desktop" } or { "action": "stop" }',
  step: 'record the screen',
  answers: 'file',
  actionClass: 'write',
  lane: 'quiet',
  asks: false,
  timeoutMs: 160 * SECOND_MS,
  paths: ['path'],
  ...KEEPS_TO_ITSELF,
  ...verifiedBy("the file's size and duration are measured after it is closed", async (args, context) => {
    const action = str(args.action).trim().toLowerCase() || 'start';
    if (action === 'start') return start(args, context);
    if (action === 'stop') return stop();
    return action === 'status' ? unproved(status()) : failed('action is "start", "stop" or "status".');
  }),
};
