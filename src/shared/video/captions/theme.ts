// How spoken words look on a video: their style, size and colours, taken from the look of the video itself.
import { roundTo } from '../../basics/numbers.ts';
import { contrastRatio, ensureContrast, mixHex, rgba } from '../colour/contrast.ts';
import { accentTextZone, type AccentRamp } from '../colour/palette.ts';
import type { PresetId, VideoMode } from '../storyboard.ts';
import {
  CAPTION_POSITIONS,
  CAPTION_STYLES,
  isCaptionScale,
  type CaptionPrefs,
  type CaptionStyle,
} from './preferences.ts';
import { isRtlLang } from '../../language/direction.ts';
import { captionSafeArea, captionTypeShare, type FrameSize } from './safe-area.ts';
import { oneOf } from '../../basics/records.ts';

const CAPTION_DEFAULTS: Readonly<Record<PresetId, CaptionStyle>> = {
  glossy_grid: 'karaoke',
  midnight: 'plate',
  clean_product: 'plate',
  bold_pop: 'stroke',
  terminal_finance: 'plate',
  warm_story: 'plate',
};

const MAX_LINES = 2;
const MIN_LINE_CHARS = 12;
const PLATE_ALPHA = 0.86;
const WHITE = '#ffffff';
const BLACK = '#000000';
const OUTLINE = '#0b0b0f';
const NONE = 'transparent';

/** What captions take from the look of the whole video. */
export interface CaptionStage {
  preset: PresetId;
  mode: VideoMode;
  lang: string;
  digits: 'western' | 'eastern';
  colors: { bg: string; bg2: string; surface: string; ink: string; accent: AccentRamp; onAccent: string };
  fonts: { headline: { family: string; weight: number; caps: boolean } };
  radius: number;
}

interface CaptionColours {
  text: string;
  stroke: string;
  strokePx: number;
  plate: string;
  /** Of the word that is being spoken. */
  activeBg: string;
  activeText: string;
  glossHi: string;
  glossMid: string;
  glossLow: string;
  glossDeep: string;
}

export interface CaptionTheme {
  preset: PresetId;
  style: CaptionStyle;
  position: (typeof CAPTION_POSITIONS)[number];
  dir: 'rtl' | 'ltr';
  lang: string;
  digits: CaptionStage['digits'];
  font: {
    family: string;
    weight: number;
    caps: boolean;
    /** In ems. */
    tracking: number;
    sizePx: number;
    lineHeight: number;
  };
  maxCharsPerLine: number;
  maxLines: number;
  safe: ReturnType<typeof captionSafeArea>;
  colors: CaptionColours;
  plate: { padXPx: number; padYPx: number; radiusPx: number };
  /** How well the text reads on whatever is behind it at its worst. */
  minContrast: number;
}

/** On a see-through plate over the darkest and the brightest picture, whichever is worse. */
function plateContrast(text: string, plate: string, alpha: number): number {
  const over = (frame: string) => contrastRatio(text, mixHex(frame, plate, alpha));
  return Math.min(over(BLACK), over(WHITE));
}

type Backing = Pick<CaptionColours, 'text' | 'stroke' | 'strokePx' | 'plate'> & { contrast: number };

function plateBacking({ preset, mode, colors }: CaptionStage): Backing {
  const isInverted = mode === 'light' && preset === 'bold_pop';
  const plate = mode === 'dark' ? colors.bg2 : isInverted ? colors.ink : colors.surface;
  const start = isInverted ? colors.bg : colors.ink;
  const text = [BLACK, WHITE].reduce(
    (colour, frame) => ensureContrast(colour, mixHex(frame, plate, PLATE_ALPHA)),
    start,
  );
  const contrast = plateContrast(text, plate, PLATE_ALPHA);
  return { text, stroke: NONE, strokePx: 0, plate: rgba(plate, PLATE_ALPHA), contrast };
}

function backingOf(style: CaptionStyle, stage: CaptionStage, sizePx: number): Backing {
  if (style === 'plate') return plateBacking(stage);
  const { accent, onAccent } = stage.colors;
  if (style === 'glossy') {
    const contrast = contrastRatio(onAccent, accentTextZone(accent));
    return { text: onAccent, stroke: NONE, strokePx: 0, plate: accent.mid, contrast };
  }
  const strokePx = Math.max(2, Math.round(sizePx * (style === 'karaoke' ? 0.1 : 0.13)));
  return { text: WHITE, stroke: OUTLINE, strokePx, plate: NONE, contrast: contrastRatio(WHITE, OUTLINE) };
}

export function captionTheme(
  stage: CaptionStage,
  frame: FrameSize,
  preferences: CaptionPrefs = {},
): CaptionTheme {
  const { width, height } = frame;
  const { preset, lang, digits, colors, fonts, radius } = stage;
  const style = oneOf(preferences.style, CAPTION_STYLES, CAPTION_DEFAULTS[preset] ?? 'plate');
  const rtl = isRtlLang(lang);
  const caps = fonts.headline.caps && !rtl;
  const scale = isCaptionScale(preferences.scale) ? preferences.scale : 1;
  const sizePx = Math.round(Math.min(width, height) * captionTypeShare(frame) * scale);
  const safe = captionSafeArea(width, height);
  const charWidth = sizePx * (caps ? 0.62 : rtl ? 0.5 : 0.56);
  const lineChars = Math.floor((width - safe.left - safe.right) / charWidth);
  const { contrast, ...backing } = backingOf(style, stage, sizePx);
  const { accent, onAccent } = colors;
  return {
    preset,
    style,
    position: oneOf(preferences.position, CAPTION_POSITIONS, 'bottom'),
    dir: rtl ? 'rtl' : 'ltr',
    lang,
    digits,
    font: {
      family: fonts.headline.family,
      weight: Math.max(600, fonts.headline.weight),
      caps,
      tracking: rtl ? 0 : caps ? 0.01 : -0.005,
      sizePx,
      lineHeight: rtl ? 1.45 : 1.18,
    },
    maxCharsPerLine: Math.max(MIN_LINE_CHARS, lineChars),
    maxLines: MAX_LINES,
    safe,
    colors: {
      ...backing,
      activeBg: accent.mid,
      activeText: onAccent,
      glossHi: accent.hi,
      glossMid: accent.mid,
      glossLow: accent.low,
      glossDeep: accent.deep,
    },
    plate: {
      padXPx: Math.round(sizePx * 0.42),
      padYPx: Math.round(sizePx * 0.18),
      radiusPx: Math.round(style === 'glossy' ? sizePx : Math.min(radius, sizePx * 0.4)),
    },
    minContrast: roundTo(contrast, 2),
  };
}

/** From where on downwards they may stand at the lower edge, in pixels. */
export function captionsFrom({ font, safe, plate, maxLines }: CaptionTheme, height: number): number {
  return height - safe.bottom - maxLines * font.lineHeight * font.sizePx - 4 * plate.padYPx;
}

/** The theme as the caption layer's CSS variables. */
export function captionVars({ font, colors, plate, safe }: CaptionTheme): Record<`--cap-${string}`, string> {
  return {
    '--cap-font': font.family,
    '--cap-weight': String(font.weight),
    '--cap-case': font.caps ? 'uppercase' : 'none',
    '--cap-track': `${font.tracking}em`,
    '--cap-size': `${font.sizePx}px`,
    '--cap-lh': String(font.lineHeight),
    '--cap-text': colors.text,
    '--cap-stroke': colors.stroke,
    '--cap-stroke-w': `${colors.strokePx}px`,
    '--cap-plate': colors.plate,
    '--cap-active-bg': colors.activeBg,
    '--cap-active-text': colors.activeText,
    '--cap-gloss-hi': colors.glossHi,
    '--cap-gloss-mid': colors.glossMid,
    '--cap-gloss-low': colors.glossLow,
    '--cap-gloss-deep': colors.glossDeep,
    '--cap-pad-x': `${plate.padXPx}px`,
    '--cap-pad-y': `${plate.padYPx}px`,
    '--cap-radius': `${plate.radiusPx}px`,
    '--cap-safe-top': `${safe.top}px`,
    '--cap-safe-bottom': `${safe.bottom}px`,
    '--cap-safe-left': `${safe.left}px`,
    '--cap-safe-right': `${safe.right}px`,
  };
}
