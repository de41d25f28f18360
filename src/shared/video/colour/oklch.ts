// Conversions between hexadecimal colours, sRGB channels and OKLCH.
import { clamp } from '../../basics/numbers.ts';

/** Red, green and blue from 0 to 1, as the screen takes them. */
export type Channels = [red: number, green: number, blue: number];

export interface Oklch {
  /** Lightness, from 0 to 1. */
  l: number;
  /** Chroma, from 0. */
  c: number;
  /** Hue in degrees, from 0 up to 360. */
  h: number;
}

const GAMUT_TOLERANCE = 1e-4;
/** Below this a colour is grey, and has no hue. */
const GREY_CHROMA = 1e-4;
const BISECTIONS = 24;
const DEGREES = 180 / Math.PI;
const BLACK: Channels = [0, 0, 0];

export function parseHex(text: unknown): Channels | null {
  if (typeof text !== 'string') return null;
  const digits = text.trim().replace(/^#/, '');
  const six = /^[0-9a-f]{3}$/i.test(digits) ? digits.replace(/./g, '$&$&') : digits;
  if (!/^[0-9a-f]{6}$/i.test(six)) return null;
  const channel = (at: number) => parseInt(six.slice(at, at + 2), 16) / 255;
  return [channel(0), channel(2), channel(4)];
}

export function isHex(value: unknown): value is string {
  return parseHex(value) !== null;
}

/** The channels from 0 to 255. */
export function byteChannels(channels: Channels): number[] {
  return channels.map((channel) => Math.round(clamp(channel, 0, 1) * 255));
}

/** "#" and six small digits, as every colour that is given out. */
export function rgbToHex(channels: Channels): string {
  const pairs = byteChannels(channels).map((byte) => byte.toString(16).padStart(2, '0'));
  return `#${pairs.join('')}`;
}

/** An unreadable colour counts as black. */
export function channelsOf(colour: unknown): Channels {
  return parseHex(colour) ?? BLACK;
}

export function normHex(colour: unknown): string {
  return rgbToHex(channelsOf(colour));
}

export function toLinear(channel: number): number {
  return channel <= 0.04045 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4;
}

function toGamma(channel: number): number {
  return channel <= 0.0031308 ? channel * 12.92 : 1.055 * channel ** (1 / 2.4) - 0.055;
}

function rgbToOklch([r, g, b]: Channels): Oklch {
  const [red, green, blue] = [toLinear(r), toLinear(g), toLinear(b)];
  const long = Math.cbrt(0.4122214708 * red + 0.5363325363 * green + 0.0514459929 * blue);
  const medium = Math.cbrt(0.2119034982 * red + 0.6806995451 * green + 0.1073969566 * blue);
  const short = Math.cbrt(0.0883024619 * red + 0.2817188376 * green + 0.6299787005 * blue);
  const greenToRed = 1.9779984951 * long - 2.428592205 * medium + 0.4505937099 * short;
  const blueToYellow = 0.0259040371 * long + 0.7827717662 * medium - 0.808675766 * short;
  const c = Math.hypot(greenToRed, blueToYellow);
  return {
    l: 0.2104542553 * long + 0.793617785 * medium - 0.0040720468 * short,
    c,
    h: c < GREY_CHROMA ? 0 : wrapHue(Math.atan2(blueToYellow, greenToRed) * DEGREES),
  };
}

function wrapHue(degrees: number): number {
  return ((degrees % 360) + 360) % 360;
}

/** Colours that no screen shows have channels outside 0 to 1. */
function oklchToRgbRaw({ l, c, h }: Oklch): Channels {
  const greenToRed = c * Math.cos(h / DEGREES);
  const blueToYellow = c * Math.sin(h / DEGREES);
  const long = (l + 0.3963377774 * greenToRed + 0.2158037573 * blueToYellow) ** 3;
  const medium = (l - 0.1055613458 * greenToRed - 0.0638541728 * blueToYellow) ** 3;
  const short = (l - 0.0894841775 * greenToRed - 1.291485548 * blueToYellow) ** 3;
  const encode = (linear: number) => {
    const channel = toGamma(linear);
    return Number.isFinite(channel) ? channel : 0;
  };
  return [
    encode(4.0767416621 * long - 3.3077115913 * medium + 0.2309699292 * short),
    encode(-1.2684380046 * long + 2.6097574011 * medium - 0.3413193965 * short),
    encode(-0.0041960863 * long - 0.7034186147 * medium + 1.707614701 * short),
  ];
}

export function inGamut(channels: Channels): boolean {
  return channels.every((channel) => channel >= -GAMUT_TOLERANCE && channel <= 1 + GAMUT_TOLERANCE);
}

const clampChannels = ([red, green, blue]: Channels): Channels => [
  clamp(red, 0, 1),
  clamp(green, 0, 1),
  clamp(blue, 0, 1),
];

/** The colour itself, or the nearest of the same lightness and hue that a screen can show. */
export function oklchToRgb(colour: Oklch): Channels {
  const wanted = { l: clamp(colour.l, 0, 1), c: Math.max(0, colour.c), h: wrapHue(colour.h) };
  const exact = oklchToRgbRaw(wanted);
  if (inGamut(exact)) return clampChannels(exact);
  let low = 0;
  let high = wanted.c;
  for (let round = 0; round < BISECTIONS; round++) {
    const middle = (low + high) / 2;
    if (inGamut(oklchToRgbRaw({ ...wanted, c: middle }))) low = middle;
    else high = middle;
  }
  return clampChannels(oklchToRgbRaw({ ...wanted, c: low }));
}

export function oklchToHex(colour: Oklch): string {
  return rgbToHex(oklchToRgb(colour));
}

export function hexToOklch(colour: unknown): Oklch | null {
  const channels = parseHex(colour);
  return channels && rgbToOklch(channels);
}

/** "#" and six small digits, or null for what is no colour. */
export function normalizeHex(value: unknown): string | null {
  const channels = parseHex(value);
  return channels && rgbToHex(channels);
}
