// The colours that somebody asked for. They are used as they are, but for letters that nobody could read.
import type { AskedColours, StoryboardStyle, VideoMode } from '../storyboard.ts';
import { contrastRatio, ensureContrast, luminance, mixHex } from './contrast.ts';
import type { Palette } from './palette.ts';

const WHITE = '#ffffff';
const BLACK = '#000000';
/** Large type needs 3, and the small type on a button 4.5. */
const LARGE = 3;
const SMALL = 4.5;
/** How much lighter a card is than what lies behind it. */
const CARD_LIGHT: Readonly<Record<VideoMode, number>> = { light: 0.4, dark: 0.08 };

/** Light letters stand on a dark ground, whatever the preset has. */
export function modeOf({ background, letters }: AskedColours, usual: VideoMode): VideoMode {
  if (!background && !letters) return usual;
  const ground = background ?? (contrastRatio(letters ?? BLACK, WHITE) >= LARGE ? WHITE : BLACK);
  const reads = (colour: string) => contrastRatio(colour, ground);
  return reads(WHITE) > reads(BLACK) ? 'dark' : 'light';
}

/** Light on dark, or the other way round. */
const isAbove = (colour: string, ground: string) => luminance(colour) > luminance(ground);

/** An accent that can be read only on the other side of its ground, as white on pink, would be a grey that nobody chose. */
function legibleAccent(accent: string, ground: string, letters?: string): string {
  const nearest = ensureContrast(accent, ground, LARGE);
  return isAbove(nearest, ground) === isAbove(accent, ground) ? nearest : (letters ?? nearest);
}

/** What letters and accented words are written in. */
function legible({ background, letters, accent }: AskedColours, mode: VideoMode): AskedColours {
  const ground = background ?? (mode === 'light' ? WHITE : BLACK);
  const written = letters && ensureContrast(letters, ground, LARGE);
  return {
    ...(written && { letters: written }),
    ...(accent && { accent: legibleAccent(accent, ground, written) }),
  };
}

/** A preset's palette with the colours that were asked for in it, and the others fit to go with them. */
export function withAskedColours(palette: Palette, asked: AskedColours, mode: VideoMode): Palette {
  const { letters, accent: accentText } = legible(asked, mode);
  const { neutrals } = palette;
  const bg = asked.background ?? neutrals.bg;
  const surface = asked.background ? mixHex(bg, WHITE, CARD_LIGHT[mode]) : neutrals.surface;
  const onBoth = (colour: string) => ensureContrast(ensureContrast(colour, bg), surface);
  const ink = letters ?? onBoth(neutrals.ink);
  const main = asked.accent ?? letters;
  const accent = main ? { hi: main, mid: main, low: main, deep: main, flat: main } : palette.accent;
  const written = accentText ?? letters ?? ensureContrast(palette.accentText, bg, LARGE);
  return {
    accent,
    accentText: written,
    onAccent: [bg, ink].find((colour) => contrastRatio(colour, accent.mid) >= SMALL) ?? palette.onAccent,
    neutrals: {
      ...neutrals,
      bg,
      bg2: asked.background ?? neutrals.bg2,
      surface,
      ink,
      muted: letters ?? onBoth(neutrals.muted),
    },
    negative: written,
  };
}

/** Another look has colours of its own, and a new accent takes the place of the one before. */
export function withLook(
  { colors, ...style }: StoryboardStyle,
  change: Partial<Omit<StoryboardStyle, 'colors'>>,
): StoryboardStyle {
  const next = { ...style, ...change };
  if (!colors || change.preset || change.mode) return next;
  return { ...next, colors: 'seed' in change ? { ...colors, accent: undefined } : colors };
}

/** What the user is told of colours that are not quite those that were asked for. */
export function changedColours({ colors = {}, mode }: Pick<StoryboardStyle, 'colors' | 'mode'>): string[] {
  const written = legible(colors, mode);
  return (['letters', 'accent'] as const).flatMap((part) =>
    written[part] === colors[part]
      ? []
      : `${part === 'accent' ? 'marked words' : part} in ${colors[part]}, which could not be read there (${written[part]} instead)`,
  );
}
