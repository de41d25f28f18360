// The session that is being recorded, and the stopped one that waits for the user. Nothing of them is written to disk.
import type {
  LearnActivity,
  LearnBrief,
  LearnEvidence,
  LearnScreenshot,
  TimelineEntry,
} from '../../../shared/agent/skills/learn-evidence.ts';
import type { LearnState, ProcedureDraft } from '../../../shared/agent/skills/learn-session.ts';
import { Emitter } from '../../../shared/basics/emitter.ts';
import { sum } from '../../../shared/basics/numbers.ts';
import type { ForegroundWindow } from '../../../shared/focus/focus-context.ts';
import { getForegroundWindow } from '../../core/win32/focus.ts';
import type { Listening } from './listening.ts';

export interface Recording {
  readonly startedAt: number;
  readonly brief: LearnBrief | null;
  pausedAt: number | null;
  /** Those that are over. */
  readonly pauses: { from: number; to: number }[];
  readonly timeline: TimelineEntry[];
  readonly narration: { at: number; text: string }[];
  readonly activity: LearnActivity[];
  readonly screenshots: LearnScreenshot[];
  listening: Listening | null;
}

interface Session {
  recording: Recording | null;
  stopped: LearnEvidence | null;
  drafts: ProcedureDraft[] | null;
}

export const session: Session = { recording: null, stopped: null, drafts: null };

const states = new Emitter<[LearnState]>();
export const onLearnState = states.on;

export function recordedMs({ startedAt, pausedAt, pauses }: Recording, now = Date.now()): number {
  const pausedMs = sum(pauses.map(({ from, to }) => to - from));
  return Math.max(0, (pausedAt ?? now) - startedAt - pausedMs);
}

export function isReviewing(): boolean {
  return session.stopped !== null || session.drafts !== null;
}

export function learnState(): LearnState {
  const { recording } = session;
  return {
    running: recording !== null,
    paused: recording !== null && recording.pausedAt !== null,
    reviewing: isReviewing(),
    startedAt: recording?.startedAt ?? null,
    elapsedMs: recording ? recordedMs(recording, Date.now()) : 0,
    stretches: recording?.timeline.length ?? 0,
    listening: recording?.listening?.isOn() ?? false,
  };
}

export function publishLearnState(): void {
  states.emit(learnState());
}

/** Asked again after every wait: the recording may have ended, or been paused, meanwhile. */
export function isGoing(recording: Recording): boolean {
  return session.recording === recording && recording.pausedAt === null;
}

const OWN_PROCESS = /^dorvane(?:\.exe)?$/i;

/** Null for the program's own windows, and when the desktop can't be read. */
export async function windowInFront(): Promise<ForegroundWindow | null> {
  const front = await getForegroundWindow().catch(() => null);
  return front?.process && !OWN_PROCESS.test(front.process) ? front : null;
}
