// The screen recorder: at most one recording at a time, and the result of the last.
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { oneAtATime } from '../../../../shared/basics/in-turn.ts';
import { within } from '../../../../shared/basics/time.ts';
import { refuseChange } from '../../../core/files/guard.ts';
import { createRecordingFile, recordingPath } from './file.ts';
import { Recording, type RecordingResult } from './recording.ts';
import { chooseSource } from './source.ts';
import { alreadyRunning, IDLE, isLive, type RecordingState } from './state.ts';

export interface RecordingOptions {
  /** A file or a folder; the desktop when empty. */
  path: string;
  /** The app whose window is recorded; the screen when empty. */
  app: string;
  seconds: number | null;
  /** Adds the sound that the machine plays. */
  audio: boolean;
}

export interface RecordingStarted {
  ok: true;
  path: string;
  source: string;
  stopAt: number;
  audio: boolean;
  renamedFrom?: string;
  note?: string;
}

type StartResult = RecordingStarted | { ok: false; error: string };

let active: Recording | undefined;
let last: RecordingResult | null = null;
/** Starts take turns, so that two at once cannot both find the recorder free. */
const inTurn = oneAtATime();
const ended = new Emitter<[RecordingResult]>();

function keepResult(result: RecordingResult): void {
  last = result;
  active = undefined;
  ended.emit(result);
}

async function start({ path: requested, app, seconds, audio }: RecordingOptions): Promise<StartResult> {
  if (active && isLive(active.state)) return { ok: false, error: alreadyRunning(active.state) };
  const { path: wanted, renamedFrom } = recordingPath(requested);
  const refusal = refuseChange(wanted);
  if (refusal) return { ok: false, error: refusal };
  const source = await chooseSource(app);
  if ('error' in source) return { ok: false, ...source };
  const file = await createRecordingFile(wanted);
  if ('error' in file) return { ok: false, ...file };

  const { path } = file;
  const recording = (active = new Recording(
    { path, source, seconds, audio: audio && !source.window },
    keepResult,
  ));
  const started = await recording.begin();
  if ('error' in started) {
    if (!isLive(recording.state)) active = undefined;
    return { ok: false, ...started };
  }
  const whySilent = source.window
    ? 'sound is only recorded with the whole screen, so this window recording is picture only'
    : 'system sound could not be captured, so this recording is picture only';
  const note = audio && !started.audio ? whySilent : undefined;
  return {
    ok: true,
    path,
    source: source.label,
    stopAt: recording.stopAt,
    audio: started.audio,
    renamedFrom,
    note,
  };
}

export function startRecording(options: RecordingOptions): Promise<StartResult> {
  return inTurn(() => start(options));
}

/** Null when nothing is recording. */
export async function stopRecording(reason = 'asked to stop'): Promise<RecordingResult | null> {
  return active?.stop(reason) ?? null;
}

export function recordingState(): RecordingState {
  if (active) return { ...active.state };
  return last ? { phase: last.ok ? 'saved' : 'failed', path: last.path } : IDLE;
}

export function lastRecording(): RecordingResult | null {
  return last;
}

/** Null when the time runs out first. With nothing recording, the last result at once. */
export async function whenRecordingEnds(limitMs: number): Promise<RecordingResult | null> {
  if (!active) return last;
  const { promise, resolve } = Promise.withResolvers<RecordingResult>();
  return within(limitMs, promise, null).finally(ended.on(resolve));
}
