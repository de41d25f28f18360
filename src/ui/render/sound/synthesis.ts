// The short sounds that accompany a video's movements, made from seeded noise and oscillators.
import { bandPass, fadeEdges, highPass, lowPass, normalise, SOUND_RATE } from './filters.ts';

export interface EffectOptions {
  /** For a sweep or a riser, which last as long as their movement. */
  durSec?: number;
  /** The place in a quick series of the same effect. */
  step?: number;
  seed?: number;
}

type Curve = (t: number) => number;

const { sin, exp, PI } = Math;

/** The published Mulberry32 generator: numbers from 0 up to 1. */
function randomNumbers(seed: number): () => number {
  let state = seed | 0;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32;
  };
}

function sampleCount(seconds: number): number {
  return Math.max(1, Math.round(seconds * SOUND_RATE));
}

function noise(count: number, seed: number): Float64Array {
  const random = randomNumbers(seed);
  return Float64Array.from({ length: count }, () => (random() + random() + random() + random() - 2) * 1.7);
}

/** `make` gets the seconds from the start, and the share of the whole length. */
function draw(count: number, make: (t: number, share: number, at: number) => number): Float64Array {
  return Float64Array.from({ length: count }, (_, at) => make(at / SOUND_RATE, at / count, at));
}

/** The running phase of a tone whose pitch follows a curve. */
function phases(count: number, pitch: Curve): Float64Array {
  let phase = 0;
  return draw(count, (t) => (phase += (2 * PI * pitch(t)) / SOUND_RATE));
}

function pop(step: number, seed: number): Float64Array {
  const count = sampleCount(0.09);
  const from = 420 + 30 * step;
  const to = 880 + 40 * step;
  const phase = phases(count, (t) => from + (to - from) * (1 - exp(-60 * t)));
  const snap = highPass(noise(count, seed), 2500);
  const made = draw(count, (t, _, at) => {
    const turn = phase[at] ?? 0;
    return (
      sin(turn) * exp(-38 * t) + 0.25 * sin(2 * turn) * exp(-60 * t) + 0.35 * (snap[at] ?? 0) * exp(-220 * t)
    );
  });
  return fadeEdges(normalise(lowPass(made, 6000)), 0.004);
}

export function tickPitch(step: number): number {
  return 2400 + 120 * (step % 5);
}

function tick(step: number, seed: number): Float64Array {
  const count = sampleCount(0.03);
  const snap = highPass(noise(count, seed), 4000);
  const made = draw(
    count,
    (t, _, at) => sin(2 * PI * tickPitch(step) * t) * exp(-140 * t) + 0.5 * (snap[at] ?? 0) * exp(-400 * t),
  );
  return fadeEdges(normalise(made), 0.001);
}

const WHOOSH_SLICES = 24;

function whoosh(seed: number): Float64Array {
  const count = sampleCount(0.3);
  const air = noise(count, seed);
  const perSlice = Math.floor(count / WHOOSH_SLICES);
  const swept = new Float64Array(count);
  for (let slice = 0; slice < WHOOSH_SLICES; slice++) {
    const centre = 400 * (2600 / 400) ** (slice / WHOOSH_SLICES);
    const from = slice * perSlice;
    const to = slice === WHOOSH_SLICES - 1 ? count : from + perSlice;
    swept.set(bandPass(air, 0.7 * centre, 1.4 * centre).subarray(from, to), from);
  }
  const made = draw(count, (_, share, at) => (swept[at] ?? 0) * sin(PI * share) ** 1.5);
  return fadeEdges(normalise(lowPass(made, 5000)), 0.004);
}

function sweep(seconds: number, seed: number): Float64Array {
  const count = sampleCount(Math.max(0.15, seconds));
  const air = bandPass(noise(count, seed), 900, 3200);
  const made = draw(count, (t, share, at) => {
    const swell = exp(-(((t - 0.6 * seconds) / (0.55 * seconds)) ** 2));
    const tone = 0.15 * sin(2 * PI * (500 + 300 * share) * t) * sin(PI * share);
    return (air[at] ?? 0) * (0.4 + 0.6 * share) * swell + tone;
  });
  return fadeEdges(normalise(lowPass(made, 6000)), 0.012);
}

function thunk(seed: number): Float64Array {
  const count = sampleCount(0.18);
  const phase = phases(count, (t) => 160 * exp(-18 * t) + 55);
  const knock = bandPass(noise(count, seed), 1800, 6000);
  const made = draw(
    count,
    (t, _, at) => sin(phase[at] ?? 0) * exp(-22 * t) + 0.12 * (knock[at] ?? 0) * exp(-300 * t),
  );
  return fadeEdges(normalise(made), 0.004);
}

function riser(seconds: number, seed: number): Float64Array {
  const count = sampleCount(Math.max(0.2, seconds));
  const air = bandPass(noise(count, seed), 400, 3000);
  const made = draw(
    count,
    (t, share, at) =>
      (air[at] ?? 0) * share ** 2.2 + 0.3 * sin(2 * PI * (220 + 660 * share ** 2) * t) * share ** 2,
  );
  return fadeEdges(normalise(made), 0.006);
}

function impact(seed: number): Float64Array {
  const count = sampleCount(0.45);
  const phase = phases(count, (t) => 120 * exp(-14 * t) + 42);
  const crash = lowPass(noise(count, seed), 3500);
  const made = draw(count, (t, _, at) => {
    const turn = phase[at] ?? 0;
    return (
      sin(turn) * exp(-9 * t) +
      0.45 * (crash[at] ?? 0) * exp(-45 * t) +
      0.18 * sin(2.01 * turn) * exp(-16 * t)
    );
  });
  return fadeEdges(normalise(made), 0.006);
}

/** One channel. A type that nobody knows sounds as a plain pop. */
export function synthesise(type: string, { durSec, step = 0, seed = 1 }: EffectOptions = {}): Float64Array {
  switch (type) {
    case 'pop':
      return pop(step, seed);
    case 'tick':
      return tick(step, seed);
    case 'whoosh':
      return whoosh(seed);
    case 'sweep':
      return sweep(durSec ?? 0.5, seed);
    case 'thunk':
      return thunk(seed);
    case 'riser':
      return riser(durSec ?? 0.7, seed);
    case 'impact':
      return impact(seed);
    default:
      return pop(0, 1);
  }
}
