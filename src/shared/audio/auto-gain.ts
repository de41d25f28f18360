// Lifts a quiet microphone to a steady speech level. It never attenuates, keeps the room's noise under a ceiling and
// limits peaks. `process` runs on the audio thread for every block, so it must not allocate.
import { clamp } from '../basics/numbers.ts';
import { positiveOr, smoothing } from './levels.ts';

export const AUTOGAIN_PROCESSOR = 'dorvane-autogain';

const DEFAULTS = {
  sampleRate: 48_000,
  /** The speech level that the gain aims at. */
  targetLevel: 0.05,
  maxGain: 10,
  /** The highest output peak. */
  ceiling: 0.89,
  /** The lowest level that can count as speech. */
  speechFloor: 0.002,
  /** Speech is at least this many times the noise. */
  noiseMargin: 2.5,
  /** The noise is never lifted above this. */
  noiseCeiling: 0.015,
  /** From here on a window counts as sound, speech or not. */
  soundLevel: 0.0072,
  initialGain: 1,
  /** A remembered speech level. With one, the gain need not wait to hear enough speech. */
  initialLevel: 0,
};

export type AutoGainOptions = Partial<typeof DEFAULTS>;

const WINDOWS_PER_SECOND = 100;
const LEAST_WINDOW = 16;
const SPEECH_WINDOWS_TO_TRUST = 20;
const LEVEL_FALL_MS = 1000;
const NOISE_RISE_MS = 2000;
const GAIN_FALL_MS = 5;
const GAIN_RISE_MS = 50;
const LIMITER_RELEASE_MS = 80;

/** Frames are sample indices, and -1 stands for "none yet". */
export interface AutoGainReport {
  frames: number;
  sampleRate: number;
  gain: number;
  maxGainApplied: number;
  level: number;
  noise: number;
  speechWindows: number;
  /** Samples at which the limiter had to pull down. */
  limited: number;
  peakIn: number;
  peakOut: number;
  lastSoundFrame: number;
  lastSpeechFrame: number;
  markFrame: number;
  firstSoundAfterMark: number;
}

export function lastVoiceFrame(report: AutoGainReport): number {
  return Math.max(report.lastSoundFrame, report.lastSpeechFrame);
}

export function msSinceFrame(report: AutoGainReport, frame: number): number {
  return ((report.frames - Math.max(0, frame)) * 1000) / report.sampleRate;
}

/** The whole length so far when nothing has been heard. */
export function quietMsOf(report: AutoGainReport): number {
  return msSinceFrame(report, lastVoiceFrame(report));
}

function resolveOptions(given: AutoGainOptions): typeof DEFAULTS {
  const option = (name: keyof typeof DEFAULTS) => positiveOr(given[name], DEFAULTS[name]);
  const maxGain = Math.max(1, option('maxGain'));
  return {
    sampleRate: option('sampleRate'),
    targetLevel: option('targetLevel'),
    maxGain,
    ceiling: option('ceiling'),
    speechFloor: option('speechFloor'),
    noiseMargin: option('noiseMargin'),
    noiseCeiling: option('noiseCeiling'),
    soundLevel: option('soundLevel'),
    initialGain: clamp(option('initialGain'), 1, maxGain),
    initialLevel: option('initialLevel'),
  };
}

export class AutoGain {
  readonly #options: typeof DEFAULTS;
  readonly #windowSize: number;
  readonly #steps;
  readonly #measured: AutoGainReport;
  readonly #working;

  constructor(options: AutoGainOptions = {}) {
    this.#options = resolveOptions(options);
    const { sampleRate, initialGain, initialLevel } = this.#options;
    this.#windowSize = Math.max(LEAST_WINDOW, Math.round(sampleRate / WINDOWS_PER_SECOND));
    const sampleMs = 1000 / sampleRate;
    const windowMs = this.#windowSize * sampleMs;
    this.#steps = {
      levelFall: smoothing(windowMs, LEVEL_FALL_MS),
      noiseRise: smoothing(windowMs, NOISE_RISE_MS),
      gainFall: smoothing(sampleMs, GAIN_FALL_MS),
      gainRise: smoothing(sampleMs, GAIN_RISE_MS),
      limiterRelease: smoothing(sampleMs, LIMITER_RELEASE_MS),
    };
    this.#working = { wanted: initialGain, primed: initialLevel > 0, limiter: 1, squares: 0, count: 0 };
    this.#measured = {
      frames: 0,
      sampleRate,
      gain: initialGain,
      maxGainApplied: initialGain,
      level: initialLevel,
      noise: -1,
      speechWindows: 0,
      limited: 0,
      peakIn: 0,
      peakOut: 0,
      lastSoundFrame: -1,
      lastSpeechFrame: -1,
      markFrame: -1,
      firstSoundAfterMark: -1,
    };
  }

  process(input: Float32Array, output: Float32Array): Float32Array {
    const measured = this.#measured;
    const working = this.#working;
    const { gainFall, gainRise, limiterRelease } = this.#steps;
    const { ceiling } = this.#options;
    const length = Math.min(input.length, output.length);
    for (let position = 0; position < length; position++) {
      const sample = input[position] ?? 0;
      measured.peakIn = Math.max(measured.peakIn, Math.abs(sample));
      working.squares += sample * sample;

      const toGo = working.wanted - measured.gain;
      measured.gain += toGo * (toGo < 0 ? gainFall : gainRise);
      const amplified = sample * measured.gain;
      const magnitude = Math.abs(amplified);

      working.limiter += (1 - working.limiter) * limiterRelease;
      if (magnitude * working.limiter > ceiling) {
        working.limiter = ceiling / magnitude;
        measured.limited++;
      }
      output[position] = amplified * working.limiter;
      measured.peakOut = Math.max(measured.peakOut, magnitude * working.limiter);

      if (++working.count === this.#windowSize) this.#closeWindow(measured.frames + position);
    }
    measured.frames += length;
    return output;
  }

  /** From now on the report tells whether any sound has come since this moment. */
  mark(): void {
    this.#measured.markFrame = this.#measured.frames;
    this.#measured.firstSoundAfterMark = -1;
  }

  report(): AutoGainReport {
    return { ...this.#measured, noise: Math.max(0, this.#measured.noise) };
  }

  #closeWindow(frame: number): void {
    const measured = this.#measured;
    const working = this.#working;
    const { soundLevel, speechFloor, noiseMargin } = this.#options;
    const rms = Math.sqrt(working.squares / working.count);
    working.squares = 0;
    working.count = 0;

    if (measured.noise < 0 || rms < measured.noise) measured.noise = rms;
    else measured.noise += (rms - measured.noise) * this.#steps.noiseRise;

    const isSound = rms >= soundLevel;
    const isSpeech = rms >= speechFloor && rms >= measured.noise * noiseMargin;
    if (isSound) measured.lastSoundFrame = frame;
    if ((isSound || isSpeech) && measured.markFrame >= 0 && measured.firstSoundAfterMark < 0) {
      measured.firstSoundAfterMark = frame;
    }
    if (isSpeech) {
      measured.speechWindows++;
      measured.lastSpeechFrame = frame;
      measured.level += (rms - measured.level) * (rms >= measured.level ? 1 : this.#steps.levelFall);
    }
    this.#aimGain();
  }

  #aimGain(): void {
    const measured = this.#measured;
    const working = this.#working;
    const { maxGain, noiseCeiling, targetLevel } = this.#options;
    const noiseCap = measured.noise > 0 ? noiseCeiling / measured.noise : maxGain;
    const trustsLevel = working.primed || measured.speechWindows >= SPEECH_WINDOWS_TO_TRUST;
    const levelGain = trustsLevel && measured.level > 0 ? targetLevel / measured.level : working.wanted;
    working.wanted = Math.max(1, Math.min(maxGain, noiseCap, levelGain));
    measured.maxGainApplied = Math.max(measured.maxGainApplied, working.wanted);
  }
}
