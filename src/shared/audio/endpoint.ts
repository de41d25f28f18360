// Decides, one level reading at a time, when a spoken request has ended or that nobody spoke.
import { clamp } from '../basics/numbers.ts';
import { asNumber } from '../basics/records.ts';
import { positiveOr } from './levels.ts';

const MIN_WINDOW_MS = 1200;
const DEFAULT_WINDOW_MS = 1800;
const MAX_WINDOW_MS = 3200;
const GAP_ALLOWANCE_MS = 700;
const MIN_NOISE_FLOOR = 0.004;
const SPEECH_OVER_FLOOR = 2.5;
const MIN_SPEECH_LEVEL = 0.008;
const MAX_SPEECH_LEVEL = 0.05;
const FLOOR_FOLLOW = 0.1;

export interface EndpointState {
  noiseFloor: number;
  heardSpeech: boolean;
  /** 0 while not in a silence. */
  silenceSince: number;
  longestGapMs: number;
}

export interface EndpointReading {
  rms: number;
  now: number;
  startedAt: number;
  /** The silence that ends a request of a speaker who has not paused yet. */
  baseMs: number;
  noSpeechMs: number;
  maxRecordingMs: number;
}

export interface EndpointStep {
  state: EndpointState;
  action: 'continue' | 'stop' | 'give-up';
}

export function newEndpointState(): EndpointState {
  return { noiseFloor: MIN_NOISE_FLOOR, heardSpeech: false, silenceSince: 0, longestGapMs: 0 };
}

export function speechThreshold(floor: number): number {
  const noise = Math.max(asNumber(floor), MIN_NOISE_FLOOR);
  return clamp(noise * SPEECH_OVER_FLOOR, MIN_SPEECH_LEVEL, MAX_SPEECH_LEVEL);
}

/** A speaker who pauses long between phrases is given longer to go on. */
export function windowFor(baseMs: number, longestGapMs = 0): number {
  const wanted = Math.max(positiveOr(baseMs, DEFAULT_WINDOW_MS), longestGapMs + GAP_ALLOWANCE_MS);
  return clamp(Math.round(wanted), MIN_WINDOW_MS, MAX_WINDOW_MS);
}

export function step(before: EndpointState, reading: EndpointReading): EndpointStep {
  const { rms, now, startedAt, baseMs, noSpeechMs, maxRecordingMs } = reading;
  const state = { ...before };
  const isTooLong = now - startedAt > maxRecordingMs;
  if (!state.heardSpeech && rms < speechThreshold(state.noiseFloor)) {
    state.noiseFloor += (rms - state.noiseFloor) * FLOOR_FOLLOW;
  }

  if (rms > speechThreshold(state.noiseFloor)) {
    if (state.silenceSince > 0) state.longestGapMs = Math.max(state.longestGapMs, now - state.silenceSince);
    return {
      state: { ...state, heardSpeech: true, silenceSince: 0 },
      action: isTooLong ? 'stop' : 'continue',
    };
  }
  if (!state.heardSpeech) return { state, action: now - startedAt > noSpeechMs ? 'give-up' : 'continue' };

  state.silenceSince ||= now;
  const hasEnded = now - state.silenceSince >= windowFor(baseMs, state.longestGapMs);
  return { state, action: hasEnded || isTooLong ? 'stop' : 'continue' };
}
