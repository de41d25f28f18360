// The six looks of a video: their colours, type, background and surfaces.
import type { NeutralSpecs, SeedBand } from '../../../shared/video/colour/palette.ts';
import { isOneOf } from '../../../shared/basics/records.ts';
import {
  PRESET_DEFAULT_MODE,
  PRESET_IDS,
  type PresetId,
  type VideoMode,
} from '../../../shared/video/storyboard.ts';

export interface FontRole {
  family: string;
  weight: number;
  style: 'normal' | 'italic';
  caps: boolean;
  /** In ems. */
  tracking: number;
  /** What Arabic text is set in. */
  ar: { family: string; weight: number };
}

export interface ModeLook {
  neutrals: NeutralSpecs;
  /** With places for the colours {bg}, {bg2} and {bgMid}. */
  bgCss: string;
  /** Size and offset in pixels. */
  grid: { color: string; alpha: number; size: number; offset: number } | null;
  vig: string | null;
  /** How strongly the accent tints the background. */
  wash: number;
  /** The highlight and the shadow of quiet cards. */
  glossSoft: string;
  edgeSoft: string;
  /** Of hairlines. At 1 they are solid ink. */
  lineAlpha: number;
}

type ChipStyle = 'glossy' | 'soft' | 'flat_outline' | 'mono';

export interface VisualPreset {
  id: PresetId;
  label: { en: string; ar: string };
  defaultMode: VideoMode;
  defaultSeed: string;
  chip: ChipStyle;
  background: 'grid' | 'radial' | 'whisper' | 'blocks' | 'blueprint' | 'cream';
  /** Of cards, in pixels. */
  radius: number;
  seedBand: SeedBand;
  fonts: Readonly<Record<'headline' | 'accent' | 'label' | 'num' | 'body', FontRole>>;
  light: ModeLook;
  dark: ModeLook;
}

const NONE = 'transparent';

function role(
  family: string,
  weight: number,
  [arabicFamily, arabicWeight]: [family: string, weight: number],
  { italic = false, caps = false, tracking = 0 } = {},
): FontRole {
  const ar = { family: arabicFamily, weight: arabicWeight };
  return { family, weight, style: italic ? 'italic' : 'normal', caps, tracking, ar };
}

/** Clear up to a share of the way to the edge, in percent. */
function vignette(centre: string, channels: string, clear: number, alpha: number): string {
  return `radial-gradient(ellipse at ${centre}, rgba(${channels}, 0) ${clear}%, rgba(${channels}, ${alpha}) 100%)`;
}

const PRESETS: { readonly [Id in PresetId]: VisualPreset } = {
  glossy_grid: {
    id: 'glossy_grid',
    label: { en: 'Studio', ar: 'استوديو' },
    defaultMode: PRESET_DEFAULT_MODE.glossy_grid,
    defaultSeed: '#2f93ff',
    chip: 'glossy',
    background: 'grid',
    radius: 26,
    seedBand: { light: [0.5, 0.74], dark: [0.6, 0.82] },
    fonts: {
      headline: role('Readex Pro', 700, ['Readex Pro', 700], { caps: true, tracking: -0.02 }),
      accent: role('Cormorant Garamond', 500, ['Amiri', 400], { italic: true }),
      label: role('IBM Plex Sans', 700, ['IBM Plex Sans Arabic', 700], { caps: true, tracking: 0.02 }),
      num: role('Cormorant Garamond', 700, ['Amiri', 700], { tracking: -0.01 }),
      body: role('Readex Pro', 400, ['Readex Pro', 400]),
    },
    light: {
      neutrals: {
        bg: [0.963, 0.012, 79.8],
        bg2: [0.925, 0.018, 78.2],
        surface: [0.988, 0.008, 80],
        ink: [0.146, 0.004, 286],
        muted: [0.47, 0.016, 70],
      },
      bgCss: 'linear-gradient(160deg, {bg} 0%, {bgMid} 45%, {bg2} 100%)',
      grid: { color: '#0a0a0c', alpha: 0.07, size: 60, offset: 30 },
      vig: vignette('50% 45%', '180, 160, 130', 55, 0.18),
      wash: 0,
      glossSoft: 'rgb(255 255 255 / 80%)',
      edgeSoft: 'rgb(60 40 10 / 7%)',
      lineAlpha: 0.09,
    },
    dark: {
      neutrals: {
        bg: [0.215, 0.014, 70],
        bg2: [0.165, 0.012, 65],
        surface: [0.265, 0.016, 70],
        ink: [0.965, 0.012, 80],
        muted: [0.76, 0.022, 75],
      },
      bgCss: 'linear-gradient(160deg, {bg} 0%, {bgMid} 45%, {bg2} 100%)',
      grid: { color: '#fff6e8', alpha: 0.055, size: 60, offset: 30 },
      vig: vignette('50% 45%', '10, 6, 2', 50, 0.42),
      wash: 0,
      glossSoft: 'rgb(255 248 236 / 12%)',
      edgeSoft: 'rgb(0 0 0 / 28%)',
      lineAlpha: 0.13,
    },
  },
  midnight: {
    id: 'midnight',
    label: { en: 'Midnight', ar: 'منتصف الليل' },
    defaultMode: PRESET_DEFAULT_MODE.midnight,
    defaultSeed: '#2f93ff',
    chip: 'glossy',
    background: 'radial',
    radius: 26,
    seedBand: { light: [0.5, 0.72], dark: [0.6, 0.8] },
    fonts: {
      headline: role('Readex Pro', 700, ['Readex Pro', 700], { tracking: -0.03 }),
      accent: role('Cormorant Garamond', 600, ['Amiri', 400], { italic: true }),
      label: role('IBM Plex Sans', 600, ['IBM Plex Sans Arabic', 600], { caps: true, tracking: 0.12 }),
      num: role('Cormorant Garamond', 700, ['Amiri', 700], { tracking: -0.01 }),
      body: role('Readex Pro', 400, ['Readex Pro', 400]),
    },
    light: {
      neutrals: {
        bg: [0.978, 0.006, null],
        bg2: [0.935, 0.012, null],
        surface: [0.993, 0.005, null],
        ink: [0.17, 0.02, null],
        muted: [0.47, 0.025, null],
      },
      bgCss: 'radial-gradient(ellipse at 50% 0%, {bg} 0%, {bg2} 75%)',
      grid: null,
      vig: vignette('50% 40%', '20, 30, 60', 60, 0.1),
      wash: 0.16,
      glossSoft: 'rgb(255 255 255 / 80%)',
      edgeSoft: 'rgb(10 20 50 / 7%)',
      lineAlpha: 0.09,
    },
    dark: {
      neutrals: {
        bg: [0.165, 0.022, null],
        bg2: [0.128, 0.013, null],
        surface: [0.215, 0.026, null],
        ink: [0.97, 0.006, null],
        muted: [0.73, 0.024, null],
      },
      bgCss: 'radial-gradient(ellipse at 50% 0%, {bg} 0%, {bg2} 70%)',
      grid: null,
      vig: vignette('50% 40%', '0, 0, 0', 55, 0.38),
      wash: 0.34,
      glossSoft: 'rgb(255 255 255 / 11%)',
      edgeSoft: 'rgb(0 0 0 / 30%)',
      lineAlpha: 0.13,
    },
  },
  clean_product: {
    id: 'clean_product',
    label: { en: 'Clean', ar: 'نقي' },
    defaultMode: PRESET_DEFAULT_MODE.clean_product,
    defaultSeed: '#2f6bff',
    chip: 'soft',
    background: 'whisper',
    radius: 22,
    seedBand: { light: [0.5, 0.7], dark: [0.62, 0.8] },
    fonts: {
      headline: role('Inter', 700, ['IBM Plex Sans Arabic', 700], { tracking: -0.035 }),
      accent: role('IBM Plex Serif', 500, ['Amiri', 400], { italic: true, tracking: -0.01 }),
      label: role('Inter', 600, ['IBM Plex Sans Arabic', 600], { tracking: -0.005 }),
      num: role('Inter', 700, ['IBM Plex Sans Arabic', 700], { tracking: -0.04 }),
      body: role('Inter', 500, ['IBM Plex Sans Arabic', 500], { tracking: -0.01 }),
    },
    light: {
      neutrals: {
        bg: [0.984, 0.008, null],
        bg2: [0.984, 0.01, 72.7],
        surface: [1, 0, 0],
        ink: [0.21, 0.02, null],
        muted: [0.5, 0.02, null],
      },
      bgCss: 'linear-gradient(135deg, {bg} 0%, #ffffff 40%, {bg2} 100%)',
      grid: null,
      vig: null,
      wash: 0.07,
      glossSoft: 'rgb(255 255 255 / 90%)',
      edgeSoft: 'rgb(20 30 60 / 3.5%)',
      lineAlpha: 0.09,
    },
    dark: {
      neutrals: {
        bg: [0.205, 0.016, null],
        bg2: [0.17, 0.014, null],
        surface: [0.25, 0.018, null],
        ink: [0.97, 0.006, null],
        muted: [0.74, 0.018, null],
      },
      bgCss: 'linear-gradient(135deg, {bg} 0%, {bgMid} 45%, {bg2} 100%)',
      grid: null,
      vig: null,
      wash: 0.12,
      glossSoft: 'rgb(255 255 255 / 8%)',
      edgeSoft: 'rgb(0 0 0 / 20%)',
      lineAlpha: 0.12,
    },
  },
  bold_pop: {
    id: 'bold_pop',
    label: { en: 'Bold', ar: 'جريء' },
    defaultMode: PRESET_DEFAULT_MODE.bold_pop,
    defaultSeed: '#ff5a36',
    chip: 'flat_outline',
    background: 'blocks',
    radius: 10,
    seedBand: { light: [0.55, 0.72], dark: [0.6, 0.78] },
    fonts: {
      headline: role('Space Grotesk', 700, ['Cairo', 800], { caps: true, tracking: -0.005 }),
      accent: role('Fraunces', 700, ['Amiri', 700], { italic: true, tracking: -0.02 }),
      label: role('Space Grotesk', 700, ['Cairo', 700], { caps: true, tracking: 0.03 }),
      num: role('Space Grotesk', 700, ['Cairo', 800], { tracking: -0.05 }),
      body: role('Space Grotesk', 500, ['Cairo', 500], { tracking: -0.01 }),
    },
    light: {
      neutrals: {
        bg: [0.968, 0.018, 85],
        bg2: [0.945, 0.024, 85],
        surface: [0.995, 0.006, 85],
        ink: [0.13, 0.01, null],
        muted: [0.4, 0.02, null],
      },
      bgCss: '{bg}',
      grid: null,
      vig: null,
      wash: 0,
      glossSoft: NONE,
      edgeSoft: NONE,
      lineAlpha: 1,
    },
    dark: {
      neutrals: {
        bg: [0.15, 0.012, null],
        bg2: [0.12, 0.01, null],
        surface: [0.22, 0.014, null],
        ink: [0.975, 0.008, 85],
        muted: [0.78, 0.02, 85],
      },
      bgCss: '{bg}',
      grid: null,
      vig: null,
      wash: 0,
      glossSoft: NONE,
      edgeSoft: NONE,
      lineAlpha: 1,
    },
  },
  terminal_finance: {
    id: 'terminal_finance',
    label: { en: 'Markets', ar: 'أسواق' },
    defaultMode: PRESET_DEFAULT_MODE.terminal_finance,
    defaultSeed: '#f2a516',
    chip: 'mono',
    background: 'blueprint',
    radius: 8,
    seedBand: { light: [0.5, 0.7], dark: [0.62, 0.84] },
    fonts: {
      headline: role('IBM Plex Sans', 700, ['IBM Plex Sans Arabic', 700], { tracking: -0.025 }),
      accent: role('IBM Plex Serif', 500, ['Amiri', 400], { italic: true, tracking: -0.01 }),
      label: role('JetBrains Mono', 600, ['IBM Plex Sans Arabic', 600], { caps: true, tracking: 0.06 }),
      num: role('JetBrains Mono', 600, ['IBM Plex Sans Arabic', 600], { tracking: -0.03 }),
      body: role('IBM Plex Sans', 400, ['IBM Plex Sans Arabic', 400]),
    },
    light: {
      neutrals: {
        bg: [0.972, 0.004, 250],
        bg2: [0.945, 0.006, 250],
        surface: [0.995, 0.002, 250],
        ink: [0.18, 0.012, 250],
        muted: [0.46, 0.014, 250],
      },
      bgCss: 'radial-gradient(ellipse at 30% 0%, {bg} 0%, {bg2} 80%)',
      grid: { color: '#1c2a44', alpha: 0.06, size: 48, offset: 0 },
      vig: null,
      wash: 0,
      glossSoft: NONE,
      edgeSoft: NONE,
      lineAlpha: 0.12,
    },
    dark: {
      neutrals: {
        bg: [0.215, 0.006, 250],
        bg2: [0.17, 0.006, 250],
        surface: [0.255, 0.008, 250],
        ink: [0.955, 0.004, 250],
        muted: [0.72, 0.01, 250],
      },
      bgCss: 'radial-gradient(ellipse at 30% 0%, {bg} 0%, {bg2} 80%)',
      grid: { color: '#ffffff', alpha: 0.06, size: 48, offset: 0 },
      vig: vignette('50% 45%', '0, 0, 0', 55, 0.32),
      wash: 0,
      glossSoft: NONE,
      edgeSoft: NONE,
      lineAlpha: 0.14,
    },
  },
  warm_story: {
    id: 'warm_story',
    label: { en: 'Story', ar: 'حكاية' },
    defaultMode: PRESET_DEFAULT_MODE.warm_story,
    defaultSeed: '#c8553d',
    chip: 'soft',
    background: 'cream',
    radius: 24,
    seedBand: { light: [0.46, 0.68], dark: [0.62, 0.8] },
    fonts: {
      headline: role('Fraunces', 700, ['Amiri', 700], { tracking: -0.02 }),
      accent: role('Fraunces', 500, ['Amiri', 400], { italic: true, tracking: -0.01 }),
      label: role('Inter', 600, ['IBM Plex Sans Arabic', 600], { caps: true, tracking: 0.14 }),
      num: role('Fraunces', 700, ['Amiri', 700], { tracking: -0.02 }),
      body: role('Inter', 500, ['IBM Plex Sans Arabic', 500], { tracking: -0.01 }),
    },
    light: {
      neutrals: {
        bg: [0.967, 0.022, 82],
        bg2: [0.93, 0.034, 72],
        surface: [0.985, 0.014, 82],
        ink: [0.235, 0.03, 50],
        muted: [0.48, 0.035, 55],
      },
      bgCss: 'linear-gradient(170deg, {bg} 0%, {bgMid} 50%, {bg2} 100%)',
      grid: null,
      vig: vignette('50% 40%', '150, 100, 55', 50, 0.17),
      wash: 0.12,
      glossSoft: 'rgb(255 252 245 / 75%)',
      edgeSoft: 'rgb(90 50 20 / 6%)',
      lineAlpha: 0.1,
    },
    dark: {
      neutrals: {
        bg: [0.225, 0.022, 55],
        bg2: [0.175, 0.018, 50],
        surface: [0.275, 0.024, 55],
        ink: [0.95, 0.022, 82],
        muted: [0.76, 0.03, 75],
      },
      bgCss: 'linear-gradient(170deg, {bg} 0%, {bgMid} 50%, {bg2} 100%)',
      grid: null,
      vig: vignette('50% 40%', '15, 8, 3', 50, 0.4),
      wash: 0.14,
      glossSoft: 'rgb(255 245 230 / 10%)',
      edgeSoft: 'rgb(0 0 0 / 25%)',
      lineAlpha: 0.13,
    },
  },
};

export function presetById(id: unknown): VisualPreset {
  return PRESETS[isOneOf(id, PRESET_IDS) ? id : 'glossy_grid'];
}
