// A stage theme as the variables that the style sheets read.
import {
  contrastRatio,
  ensureContrast,
  luminance,
  mixHex,
  rgba,
} from '../../../shared/video/colour/contrast.ts';
import { hexToOklch, oklchToHex } from '../../../shared/video/colour/oklch.ts';
import { harmonizeAccent } from '../../../shared/video/colour/palette.ts';
import { type ModeLook, presetById } from './presets.ts';
import { fillBgTemplate, type StageFont, type StageTheme } from './stage-theme.ts';

type Variables = Record<`--${string}`, string>;

const WHITE = '#ffffff';
const BLACK = '#000000';
const NONE = 'transparent';
/** Large type needs 3, small type 4.5. */
const LARGE = 3;
const SMALL = 4.5;
/** One colour from edge to edge. */
const PLAIN = { bgCss: '{bg}', grid: null, vig: null, wash: 0, glossSoft: NONE, edgeSoft: NONE } as const;
const MAJOR_GRID_STRENGTH = 1.8;
const FALLBACK_NEGATIVE = { l: 0.62, c: 0.21, h: 25 };

const casing = ({ caps }: StageFont) => (caps ? 'uppercase' : 'none');

function backgroundVars({ colors, isPlain }: StageTheme, look: ModeLook): Variables {
  const { grid, wash, vig, bgCss, glossSoft, edgeSoft } = isPlain ? { ...look, ...PLAIN } : look;
  const { accent } = colors;
  return {
    '--bg': fillBgTemplate(bgCss, colors),
    '--grid': grid ? rgba(grid.color, grid.alpha) : NONE,
    '--grid-major': grid ? rgba(grid.color, Math.min(1, MAJOR_GRID_STRENGTH * grid.alpha)) : NONE,
    '--grid-size': `${grid?.size ?? 60}px`,
    '--grid-off': `${grid?.offset ?? 30}px`,
    '--vig': vig ?? 'none',
    '--wash': wash ? rgba(accent.mid, wash) : NONE,
    '--wash-2': wash ? rgba(accent.low, 0.7 * wash) : NONE,
    '--gloss-soft': glossSoft,
    '--edge-soft': edgeSoft,
  };
}

function colourVars({ colors }: StageTheme): Variables {
  const { accent, negative } = colors;
  const { l, c, h } = hexToOklch(negative) ?? FALLBACK_NEGATIVE;
  return {
    '--ink': colors.ink,
    '--muted': colors.muted,
    '--surface': colors.surface,
    '--surface-line': colors.line,
    '--acc-hi': accent.hi,
    '--acc-mid': accent.mid,
    '--acc-low': accent.low,
    '--acc-deep': accent.deep,
    '--acc-flat': accent.flat,
    '--acc-text-sm': ensureContrast(accent.flat, colors.bg, SMALL),
    '--acc-ink': colors.onAccent,
    '--neg': negative,
    '--neg-hi': oklchToHex({ l: Math.min(l + 0.1, 0.9), c: 0.85 * c, h }),
    '--neg-lo': oklchToHex({ l: l - 0.08, c, h }),
  };
}

function typeVars({ fonts }: StageTheme): Variables {
  const { headline, accent, label, mono, body } = fonts;
  return {
    '--f-head': headline.family,
    '--f-accent': accent.family,
    '--f-label': label.family,
    '--f-num': mono.family,
    '--f-body': body.family,
    '--head-weight': String(headline.weight),
    '--head-case': casing(headline),
    '--head-track': `${headline.tracking}em`,
    '--acc-style': accent.style,
    '--acc-weight': String(accent.weight),
    '--label-weight': String(label.weight),
    '--label-case': casing(label),
    '--label-track': `${label.tracking}em`,
    '--num-weight': String(mono.weight),
    '--num-track': `${mono.tracking}em`,
    '--body-weight': String(body.weight),
  };
}

/** For a scene on a coloured ground of its own: its letters are the accent too. */
export function groundVars(field: string, { colors, isPlain }: StageTheme): Variables {
  const reads = (colour: string) => contrastRatio(colour, field);
  // Letters that somebody asked for stay as long as they can be read.
  const least = isPlain ? LARGE : SMALL;
  const keepsInk = reads(colors.ink) >= (isPlain ? LARGE : reads(colors.bg));
  const [strong, weak] = keepsInk ? [colors.ink, colors.bg] : [colors.bg, colors.ink];
  const surface = mixHex(field, luminance(strong) < luminance(weak) ? WHITE : BLACK, 0.72);
  return {
    '--ground': field,
    '--ink': ensureContrast(strong, field, least),
    '--muted': ensureContrast(mixHex(strong, field, 0.3), field, least),
    '--surface': surface,
    '--surface-line': strong,
    '--gloss-soft': NONE,
    '--edge-soft': NONE,
    '--acc-hi': strong,
    '--acc-mid': strong,
    '--acc-low': strong,
    '--acc-deep': strong,
    '--acc-flat': strong,
    '--acc-text-sm': strong,
    '--acc-ink': weak,
    '--acc-surface': [weak, field].find((colour) => contrastRatio(colour, surface) >= LARGE) ?? strong,
  };
}

/** The variables of an element with an accent colour of its own. */
export function accentOverrideVars(colour: string, { colors }: StageTheme): Variables {
  const { hi, mid, low, deep, text, ink } = harmonizeAccent(colour, colors.accent.mid, colors.bg);
  return {
    '--acc-hi': hi,
    '--acc-mid': mid,
    '--acc-low': low,
    '--acc-deep': deep,
    '--acc-flat': text,
    '--acc-ink': ink,
  };
}

export function stageThemeVars(theme: StageTheme): Variables {
  return {
    ...backgroundVars(theme, presetById(theme.preset)[theme.mode]),
    ...colourVars(theme),
    ...typeVars(theme),
    '--radius': `${theme.radius}px`,
  };
}
