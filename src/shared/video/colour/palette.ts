// All colours of a video, made from one accent colour and checked against each other.
import { clamp, roundTo } from '../../basics/numbers.ts';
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

interface ContrastAdjustment {
  /** The role, and the colour behind it. */
  pair: string;
  from: string;
  to: string;
  ratio: number;
}

export interface Palette {
  mode: VideoMode;
  seed: string;
  seedLch: Oklch;
  accent: AccentRamp;
  accentText: string;
  accentTextSmall: string;
  onAccent: string;
  neutrals: { bg: string; bg2: string; surface: string; ink: string; muted: string; line: string };
  positive: string;
  negative: string;
  warning: string;
  onNegative: string;
  onPositive: string;
  negativeHi: string;
  negativeLo: string;
  adjustments: ContrastAdjustment[];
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

const STATUS_COLOURS: Readonly<Record<VideoMode, Record<'positive' | 'negative' | 'warning', Oklch>>> = {
  light: {
    positive: { l: 0.6, c: 0.16, h: 150 },
    negative: { l: 0.62, c: 0.21, h: 25 },
    warning: { l: 0.66, c: 0.16, h: 80 },
  },
  dark: {
    positive: { l: 0.7, c: 0.16, h: 150 },
    negative: { l: 0.68, c: 0.21, h: 25 },
    warning: { l: 0.8, c: 0.16, h: 80 },
  },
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
  return behind.reduce((text, colour) => ensureContrast(text, colour, SMALL).color, dark);
}

function neutralHex([l, c, h]: NeutralSpec, seedHue: number): string {
  return oklchToHex({ l, c, h: h ?? seedHue });
}

function whiteOrDarkOn(colour: string): string {
  return contrastRatio(WHITE, colour) >= LARGE ? WHITE : ensureContrast('#1a1a1a', colour, LARGE).color;
}

export function buildPalette(seed: unknown, options: PaletteOptions): Palette {
  const { mode, neutrals: specs = DEFAULT_NEUTRALS[mode], seedBand = DEFAULT_BAND } = options;
  const seedColour = normHex(isHex(seed) ? seed : options.defaultSeed);
  const read = hexToOklch(seedColour) ?? FALLBACK_SEED;
  const seedLch = { ...read, l: clamp(read.l, ...seedBand[mode]) };
  const accent = rampHex(seedLch);

  const adjustments: ContrastAdjustment[] = [];
  const guard = (role: string, colour: string, backgrounds: readonly string[], target: number) =>
    backgrounds.reduce((from, background) => {
      const { color: to, ratio, adjusted } = ensureContrast(from, background, target);
      if (adjusted) adjustments.push({ pair: `${role}/${background}`, from, to, ratio: roundTo(ratio, 2) });
      return to;
    }, colour);

  const neutral = (role: keyof NeutralSpecs) => neutralHex(specs[role], seedLch.h);
  const [bg, bg2, surface] = [neutral('bg'), neutral('bg2'), neutral('surface')];
  const ink = guard('ink', neutral('ink'), [bg, bg2, surface], SMALL);
  const muted = guard('muted', neutral('muted'), [bg, bg2, surface], SMALL);
  const accentText = guard('accentText', accent.flat, [bg, surface], LARGE);
  const accentTextSmall = guard('accentTextSmall', accent.flat, [bg, surface], SMALL);
  const status = (role: 'positive' | 'negative' | 'warning') =>
    guard(role, oklchToHex(STATUS_COLOURS[mode][role]), [bg], LARGE);
  const [positive, negative, warning] = [status('positive'), status('negative'), status('warning')];
  const negativeLch = hexToOklch(negative) ?? STATUS_COLOURS[mode].negative;

  return {
    mode,
    seed: seedColour,
    seedLch,
    accent,
    accentText,
    accentTextSmall,
    onAccent: textOnAccent(accent, seedLch.h),
    neutrals: { bg, bg2, surface, ink, muted, line: rgba(ink, LINE_ALPHA[mode]) },
    positive,
    negative,
    warning,
    onNegative: whiteOrDarkOn(negative),
    onPositive: whiteOrDarkOn(positive),
    negativeHi: oklchToHex({
      ...negativeLch,
      l: Math.min(negativeLch.l + 0.1, 0.9),
      c: 0.85 * negativeLch.c,
    }),
    negativeLo: oklchToHex({ ...negativeLch, l: negativeLch.l - 0.08 }),
    adjustments,
  };
}

export interface OwnAccent extends AccentRamp {
  ink: string;
  text: string;
  /** Whether the colour's own hue was used. */
  own: boolean;
}

/** An accent of an element's own that still belongs to the video: its hue at the theme's lightness. */
export function harmonizeAccent(colour: unknown, themeMid: string, against: string): OwnAccent {
  const base = hexToOklch(themeMid) ?? FALLBACK_SEED;
  const given = hexToOklch(colour);
  const own = given !== null && given.c >= MIN_OWN_CHROMA;
  const seed = own ? { l: base.l, c: Math.max(base.c, 0.06), h: given.h } : base;
  const ramp = rampHex(seed);
  return {
    ...ramp,
    ink: textOnAccent(ramp, seed.h),
    text: ensureContrast(ramp.flat, against, LARGE).color,
    own,
  };
}
