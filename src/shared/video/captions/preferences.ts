// How a user or a brand kit wants the captions.
import { isFiniteNumber, isOneOf, isRecord } from '../../basics/records.ts';
import { roundTo } from '../../basics/numbers.ts';

/** "karaoke" marks the word that is being spoken. */
export const CAPTION_STYLES = ['plate', 'glossy', 'stroke', 'karaoke'] as const;
export type CaptionStyle = (typeof CAPTION_STYLES)[number];

export const CAPTION_POSITIONS = ['bottom', 'center', 'top'] as const;

export interface CaptionPrefs {
  style?: CaptionStyle;
  position?: (typeof CAPTION_POSITIONS)[number];
  scale?: number;
}

export function isCaptionScale(scale: unknown): scale is number {
  return isFiniteNumber(scale) && scale >= 0.8 && scale <= 1.3;
}

/** Undefined when nothing of it is usable. */
export function sanitizeCaptionPrefs(value: unknown): CaptionPrefs | undefined {
  if (!isRecord(value)) return undefined;
  const { style, position, scale } = value;
  const kept: CaptionPrefs = {
    ...(isOneOf(style, CAPTION_STYLES) && { style }),
    ...(isOneOf(position, CAPTION_POSITIONS) && { position }),
    ...(isCaptionScale(scale) && { scale: roundTo(scale, 2) }),
  };
  return Object.keys(kept).length > 0 ? kept : undefined;
}
