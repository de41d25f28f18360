// The look of one video: a preset, tuned to the storyboard's style, its language and the user's brand.
import type { BrandKit } from '../../../shared/video/brand-kit.ts';
import { withAskedColours } from '../../../shared/video/colour/asked-colours.ts';
import { mixHex, rgba } from '../../../shared/video/colour/contrast.ts';
import { isHex } from '../../../shared/video/colour/oklch.ts';
import { type AccentRamp, buildPalette } from '../../../shared/video/colour/palette.ts';
import {
  MODES,
  type PresetId,
  type StoryboardStyle,
  type VideoMode,
} from '../../../shared/video/storyboard.ts';
import type { VideoProject } from '../../../shared/video/project.ts';
import { oneOf } from '../../../shared/basics/records.ts';
import { isRtlLang } from '../../../shared/language/direction.ts';
import { FONT_FACES, fontStack } from './font-faces.ts';
import { type FontRole, presetById, type VisualPreset } from './presets.ts';

export interface StageFont {
  /** The families as CSS names them. */
  family: string;
  weight: number;
  style: 'normal' | 'italic';
  caps: boolean;
  tracking: number;
}

type AskedLogo = NonNullable<StoryboardStyle['logo']>;

export interface StageTheme {
  preset: PresetId;
  mode: VideoMode;
  dir: 'ltr' | 'rtl';
  lang: string;
  digits: 'western' | 'eastern';
  /** Whether a scene's numbers of four figures have a comma too. */
  commas?: boolean;
  /** Whether they are prices, which say "3.40". */
  arePrices?: boolean;
  colors: {
    bg: string;
    bg2: string;
    surface: string;
    ink: string;
    muted: string;
    line: string;
    accent: AccentRamp;
    onAccent: string;
    negative: string;
  };
  fonts: Readonly<Record<'headline' | 'accent' | 'label' | 'mono' | 'body', StageFont>>;
  radius: number;
  chip: VisualPreset['chip'];
  /** Whether the user chose colours, which nothing may lighten, shade or tint. */
  isPlain: boolean;
  /** And a ground among them, on which their pictures stand too. */
  hasAskedGround: boolean;
  background: VisualPreset['background'];
  /** From where on downwards subtitles stand, in pixels. */
  subtitlesFrom?: number;
  /** Its address, and where this video wants it. A brand's stands on cards. */
  logo?: { url: string; at: 'cards' | AskedLogo['at']; corner?: AskedLogo['corner'] };
}

export interface ThemeOptions {
  lang?: string;
  dir?: StageTheme['dir'];
  digits?: StageTheme['digits'];
  /** No preset puts its texts into capitals. */
  asWritten?: boolean;
  /** The address of this video's own logo. */
  logo?: string;
}

const ARABIC_SCRIPT = /^(?:ar|fa|ur|ps|sd|ug|ku|ckb)\b/i;
const HAS_SCHEME = /^(?:data|file|https?|blob):/i;

export function arabicScriptLang(lang: string): boolean {
  return ARABIC_SCRIPT.test(lang);
}

/** Arabic letters are never spaced, slanted or capital. */
function resolveFontRole(
  role: FontRole,
  { arabic, asWritten }: { arabic: boolean; asWritten: boolean },
  brandFamily = '',
): StageFont {
  const family = fontStack(
    Object.hasOwn(FONT_FACES, brandFamily) ? brandFamily : role.family,
    role.ar.family,
  );
  if (arabic) return { family, weight: role.ar.weight, style: 'normal', caps: false, tracking: 0 };
  const { weight, style, caps, tracking } = role;
  if (asWritten && caps) return { family, weight, style, caps: false, tracking: Math.min(0, tracking) };
  return { family, weight, style, caps, tracking };
}

/** A path becomes an address; an address stays as it is. */
export function logoUrl(logo: string | undefined): string | undefined {
  if (!logo) return undefined;
  if (HAS_SCHEME.test(logo)) return logo;
  const segments = logo.replaceAll('\\', '/').replace(/^\/+/, '').split('/').map(encodeURIComponent);
  return `file:///${segments.join('/').replace(/^([a-z])%3A/i, '$1:')}`;
}

const EASTERN_DIGIT = /[٠-٩]/;

/** Those of the brand, or else of the video's own texts, so that one film has only one kind. */
export function digitsOf({
  brand,
  storyboard: { scenes },
}: Pick<VideoProject, 'brand' | 'storyboard'>): StageTheme['digits'] {
  const isEastern = EASTERN_DIGIT.test(JSON.stringify(scenes.map(({ slots }) => slots)));
  return brand?.digits ?? (isEastern ? 'eastern' : 'western');
}

export function buildStageTheme(
  style: Partial<Pick<StoryboardStyle, 'preset' | 'mode' | 'seed' | 'colors' | 'logo'>>,
  options: ThemeOptions = {},
  brand: BrandKit | null = null,
): StageTheme {
  const preset = presetById(style.preset);
  const mode = oneOf(style.mode, MODES, preset.defaultMode);
  const look = preset[mode];
  const usual = buildPalette(isHex(style.seed) ? style.seed : null, {
    mode,
    defaultSeed: preset.defaultSeed,
    neutrals: look.neutrals,
    seedBand: preset.seedBand,
  });
  const { neutrals, accent, accentText, ...palette } = style.colors
    ? withAskedColours(usual, style.colors, mode)
    : usual;
  const lang = options.lang ?? brand?.lang ?? 'en';
  const arabic = arabicScriptLang(lang);
  const writing = { arabic, asWritten: options.asWritten === true };
  // A brand's fonts were chosen for its own preset.
  const brandFonts = !brand?.preset || brand.preset === preset.id ? brand?.fonts : undefined;
  const { headline, accent: accentRole, label, num, body } = preset.fonts;
  const { bg, bg2, surface, ink, muted } = neutrals;
  const logo = options.logo ?? logoUrl(brand?.logo);
  return {
    preset: preset.id,
    mode,
    dir: options.dir ?? (isRtlLang(lang) ? 'rtl' : 'ltr'),
    lang,
    digits: options.digits ?? (brand?.digits === 'eastern' ? 'eastern' : 'western'),
    colors: {
      bg,
      bg2,
      surface,
      ink,
      muted,
      line: look.lineAlpha >= 1 ? ink : rgba(ink, look.lineAlpha),
      accent: { ...accent, flat: accentText },
      onAccent: palette.onAccent,
      negative: palette.negative,
    },
    fonts: {
      headline: resolveFontRole(headline, writing, brandFonts?.headline),
      accent: resolveFontRole(accentRole, writing, brandFonts?.accent),
      label: resolveFontRole(label, writing),
      mono: resolveFontRole(num, writing),
      body: resolveFontRole(body, writing),
    },
    radius: preset.radius,
    chip: preset.chip,
    isPlain: style.colors !== undefined,
    hasAskedGround: style.colors?.background !== undefined,
    background: preset.background,
    ...(logo && { logo: { url: logo, at: 'cards', ...style.logo } }),
  };
}

/** Puts the colours into a preset's background. */
export function fillBgTemplate(
  template: string,
  { bg, bg2 }: Pick<StageTheme['colors'], 'bg' | 'bg2'>,
): string {
  const values: Partial<Record<string, string>> = { bg, bg2, bgMid: mixHex(bg, bg2, 0.3) };
  return template.replace(/\{(\w+)\}/g, (_place, name: string) => values[name] ?? 'transparent');
}
