// All colours of a video, made from one accent colour and checked against each other.
import { clamp } from '../../basics/numbers.ts';
import type { VideoMode } from '../storyboard.ts';
import { contrastRatio, ensureContrast, mixHex, rgba } from './contrast.ts';
import { hexToOklch, isHex, normHex, oklchToHex, type Oklch } from './oklch.ts';

/** Lightness, chroma and hue. A null hue leans towards the accent. */
type NeutralSpec = readonly [l: number, c: number, h: number | null];

export type NeutralSpecs = Readonly<Record<'bg' | 'bg2' | 'surface' | 'ink' | 'muted', NeutralSpec>>;

/** The accent in five steps of lightness. */
export interface AccentRamp<Colour = string> {
  hi: Colour;
  mid: Colour;
  low: Colour;
  deep: Colour;
  flat: Colour;
}

export interface Palette {
  accent: AccentRamp;
  accentText: string;
  onAccent: string;
  neutrals: { bg: string; bg2: string; surface: string; ink: string; muted: string; line: string };
  negative: string;
}

export interface PaletteOptions {
  mode: VideoMode;
  /** Used when the seed is no colour. */
  defaultSeed: string;
  neutrals?: NeutralSpecs;
  /** How light the accent may be. */
  seedBand?: SeedBand;
}

export type SeedBand = Readonly<Record<VideoMode, readonly [low: number, high: number]>>;

const DEFAULT_NEUTRALS: Readonly<Record<VideoMode, NeutralSpecs>> = {
  light: {
    bg: [0.97, 0.012, null],
    bg2: [0.94, 0.016, null],
    surface: [0.99, 0.006, null],
    ink: [0.16, 0.01, null],
    muted: [0.45, 0.01, null],
  },
  dark: {
    bg: [0.14, 0.02, null],
    bg2: [0.11, 0.02, null],
    surface: [0.2, 0.02, null],
    ink: [0.97, 0.005, null],
    muted: [0.7, 0.01, null],
  },
};

const DEFAULT_BAND: SeedBand = { light: [0.42, 0.8], dark: [0.58, 0.86] };

const NEGATIVE: Readonly<Record<VideoMode, Oklch>> = {
  light: { l: 0.62, c: 0.21, h: 25 },
  dark: { l: 0.68, c: 0.21, h: 25 },
};

const LINE_ALPHA: Readonly<Record<VideoMode, number>> = { light: 0.1, dark: 0.14 };
const FALLBACK_SEED: Oklch = { l: 0.62, c: 0.18, h: 255 };
const WHITE = '#ffffff';
/** Large type and shapes need 3, small type 4.5. */
const LARGE = 3;
const SMALL = 4.5;
/** Less chroma than this is a grey, which says nothing about an accent. */
const MIN_OWN_CHROMA = 0.035;

function accentRampLch({ l, c, h }: Oklch): AccentRamp<Oklch> {
  return {
    hi: { l: Math.min(l + 0.12, 0.92), c: 0.85 * c, h },
    mid: { l, c, h },
    low: { l: l - 0.1, c, h },
    deep: { l: l - 0.18, c: 0.95 * c, h },
    flat: { l: l - 0.04, c, h },
  };
}

export function rampHex(seed: Oklch): AccentRamp {
  const { hi, mid, low, deep, flat } = accentRampLch(seed);
  return {
    hi: oklchToHex(hi),
    mid: oklchToHex(mid),
    low: oklchToHex(low),
    deep: oklchToHex(deep),
    flat: oklchToHex(flat),
  };
}

/** The colour behind the text of a glossy chip, whose gradient runs through the whole ramp. */
export function accentTextZone({ mid, low }: Pick<AccentRamp, 'mid' | 'low'>): string {
  return mixHex(mid, low, 0.35);
}

/** White where it reads, else a dark tone of the accent's hue. */
export function textOnAccent(ramp: Pick<AccentRamp, 'mid' | 'low'>, hue: number): string {
  const behind = [accentTextZone(ramp), ramp.mid];
  if (behind.every((colour) => contrastRatio(WHITE, colour) >= LARGE)) return WHITE;
  const dark = oklchToHex({ l: 0.2, c: 0.03, h: hue });
  return readableOn(behind, dark, SMALL);
}

function neutralHex([l, c, h]: NeutralSpec, seedHue: number): string {
  return oklchToHex({ l, c, h: h ?? seedHue });
}

/** The colour, changed until it can be read on each of the backgrounds. */
function readableOn(backgrounds: readonly string[], colour: string, target: number): string {
  return backgrounds.reduce((from, background) => ensureContrast(from, background, target), colour);
}

export function buildPalette(seed: unknown, options: PaletteOptions): Palette {
  const { mode, neutrals: specs = DEFAULT_NEUTRALS[mode], seedBand = DEFAULT_BAND } = options;
  const read = hexToOklch(normHex(isHex(seed) ? seed : options.defaultSeed)) ?? FALLBACK_SEED;
  const seedLch = { ...read, l: clamp(read.l, ...seedBand[mode]) };
  const accent = rampHex(seedLch);

  const neutral = (role: keyof NeutralSpecs) => neutralHex(specs[role], seedLch.h);
  const [bg, bg2, surface] = [neutral('bg'), neutral('bg2'), neutral('surface')];
  const ink = readableOn([bg, bg2, surface], neutral('ink'), SMALL);
  const muted = readableOn([bg, bg2, surface], neutral('muted'), SMALL);
  return {
    accent,
    accentText: readableOn([bg, surface], accent.flat, LARGE),
    onAccent: textOnAccent(accent, seedLch.h),
    neutrals: { bg, bg2, surface, ink, muted, line: rgba(ink, LINE_ALPHA[mode]) },
    negative: readableOn([bg], oklchToHex(NEGATIVE[mode]), LARGE),
  };
}

export interface OwnAccent extends AccentRamp {
  ink: string;
  text: string;
}

/** An accent of an element's own that still belongs to the video: its hue at the theme's lightness. */
export function harmonizeAccent(colour: unknown, themeMid: string, against: string): OwnAccent {
  const base = hexToOklch(themeMid) ?? FALLBACK_SEED;
  const given = hexToOklch(colour);
  const seed =
    given && given.c >= MIN_OWN_CHROMA ? { l: base.l, c: Math.max(base.c, 0.06), h: given.h } : base;
  const ramp = rampHex(seed);
  return { ...ramp, ink: textOnAccent(ramp, seed.h), text: ensureContrast(ramp.flat, against, LARGE) };
}
