// The states of a screen recording, its length limit and its file name. Pure.
import { extname, join } from 'node:path';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { clockFields, HOUR_MS, localDayKey, SECOND_MS } from '../../../../shared/basics/time.ts';
import { num } from '../../../agent/tools/arguments.ts';

export const MAX_RECORDING_MS = HOUR_MS;

export interface RecordingState {
  phase: 'idle' | 'starting' | 'recording' | 'stopping' | 'saved' | 'failed';
  path?: string;
  /** What is recorded, in words. */
  source?: string;
  stopAt?: number;
  startedAt?: number;
  stoppedAt?: number;
  bytes?: number;
  durationMs?: number | null;
  error?: string;
}

export type RecordingEvent = { at: number } & (
  | { type: 'start'; path: string; source: string; stopAt: number }
  | { type: 'started' }
  | { type: 'stop' }
  | { type: 'saved'; bytes: number; durationMs: number | null }
  | { type: 'failed'; error: string }
);

export const IDLE: Readonly<RecordingState> = Object.freeze({ phase: 'idle' });
export const NOTHING_RECORDING = 'nothing is recording';

export function isLive({ phase }: RecordingState): boolean {
  return phase === 'starting' || phase === 'recording' || phase === 'stopping';
}

export function alreadyRunning({ path }: RecordingState): string {
  return `a recording is already running${path ? ` to ${path}` : ''} — stop it first`;
}

export function recordingTransition(
  state: RecordingState,
  event: RecordingEvent,
): RecordingState | { refused: string } {
  const { phase } = state;
  const stoppedAt = state.stoppedAt ?? event.at;
  switch (event.type) {
    case 'start':
      if (isLive(state)) return { refused: alreadyRunning(state) };
      return { phase: 'starting', path: event.path, source: event.source, stopAt: event.stopAt };
    case 'started':
      if (phase !== 'starting') return { refused: `the recorder reported it started while ${phase}` };
      return { ...state, phase: 'recording', startedAt: event.at };
    case 'stop':
      return isLive(state) ? { ...state, phase: 'stopping', stoppedAt } : { refused: NOTHING_RECORDING };
    case 'saved':
      if (phase !== 'stopping' && phase !== 'recording') {
        return { refused: `the recorder reported a saved file while ${phase}` };
      }
      return { ...state, phase: 'saved', stoppedAt, bytes: event.bytes, durationMs: event.durationMs };
    case 'failed':
      if (phase === 'idle') return { refused: 'the recorder reported a failure with nothing running' };
      return { ...state, phase: 'failed', stoppedAt, error: event.error };
    default:
      return { refused: 'unknown recording event' };
  }
}

/** Whole seconds up to the limit; null when no length was given. */
export function recordingSeconds(value: unknown): number | null {
  const seconds = num(value, 0);
  return seconds > 0 ? clamp(Math.round(seconds), 1, MAX_RECORDING_MS / SECOND_MS) : null;
}

function recordingFileName(date: Date): string {
  return `Dorvane recording ${localDayKey(date)} ${clockFields(date).join('.')}.webm`;
}

/** `renamedFrom` is the request, when it asked for another kind of file. */
export function recordingTarget(
  requested: string,
  isFolder: (path: string) => boolean,
  now: Date,
  defaultFolder: string,
): { path: string; renamedFrom?: string } {
  const wanted = requested.trim();
  if (!wanted || /[\\/]$/.test(wanted) || isFolder(wanted)) {
    return { path: join(wanted || defaultFolder, recordingFileName(now)) };
  }
  const extension = extname(wanted);
  if (extension.toLowerCase() === '.webm') return { path: wanted };
  const path = `${wanted.slice(0, wanted.length - extension.length)}.webm`;
  return extension ? { path, renamedFrom: wanted } : { path };
}
