// The output formats of a video, and their pixel sizes.
import { clamp } from '../basics/numbers.ts';
import { isOneOf, toText } from '../basics/records.ts';

export const NAMED_FORMATS = ['9:16', '16:9', '1:1', '4:5'] as const;
export type NamedFormat = (typeof NAMED_FORMATS)[number];

/** A named format, or a width and a height in even pixels such as "1280x720". */
export type FormatId = NamedFormat | `${number}x${number}`;

const FORMAT_SIZES: Readonly<Record<NamedFormat, { width: number; height: number }>> = {
  '9:16': { width: 1080, height: 1920 },
  '16:9': { width: 1920, height: 1080 },
  '1:1': { width: 1080, height: 1080 },
  '4:5': { width: 1080, height: 1350 },
};

const MIN_SIDE = 240;
const MAX_SIDE = 3840;
/** How far from 1 the aspect of a square may be. */
const SQUARE_TOLERANCE = 0.08;
const DEFAULT_FPS = 30;
const CUSTOM_FORMAT = /^(\d{2,5})[x×*](\d{2,5})$/;

export interface VideoFormat {
  id: FormatId;
  width: number;
  height: number;
  fps: number;
  aspect: number;
  orientation: 'square' | 'portrait' | 'landscape';
}

/** The nearest side that the encoder takes: even, and within bounds. */
function evenSide(pixels: number): number {
  const side = clamp(Math.round(pixels), MIN_SIDE, MAX_SIDE);
  return side - (side % 2);
}

function sizeOf(id: FormatId): { width: number; height: number } {
  if (isOneOf(id, NAMED_FORMATS)) return FORMAT_SIZES[id];
  const [width, height] = id.split('x').map(Number);
  return { width: evenSide(width ?? 0), height: evenSide(height ?? 0) };
}

/** What a person or a model wrote, such as " 16 : 9 " or "1920 X 1080". */
export function parseFormat(value: unknown): FormatId | null {
  const text = toText(value).toLowerCase().replace(/\s+/g, '');
  if (isOneOf(text, NAMED_FORMATS)) return text;
  const [, width, height] = CUSTOM_FORMAT.exec(text) ?? [];
  return width && height ? `${evenSide(Number(width))}x${evenSide(Number(height))}` : null;
}

/** An unreadable value gives the portrait format. */
export function resolveFormat(value?: unknown, fps = DEFAULT_FPS): VideoFormat {
  const id = parseFormat(value) ?? '9:16';
  const { width, height } = sizeOf(id);
  const aspect = width / height;
  const isSquare = Math.abs(aspect - 1) < SQUARE_TOLERANCE;
  const orientation = isSquare ? 'square' : aspect < 1 ? 'portrait' : 'landscape';
  return { id, width, height, fps, aspect, orientation };
}
