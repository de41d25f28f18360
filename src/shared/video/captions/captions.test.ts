import { describe, expect, test } from 'vitest';
import { buildPalette } from '../colour/palette.ts';
import type { PresetId, VideoMode } from '../storyboard.ts';
import { sanitizeCaptionPrefs, type CaptionStyle } from './preferences.ts';
import { captionTheme, captionVars, type CaptionStage } from './theme.ts';

function stage(preset: PresetId, more: Partial<CaptionStage> = {}, mode: VideoMode = 'light'): CaptionStage {
  const { neutrals, accent, onAccent } = buildPalette('#2f93ff', { mode, defaultSeed: '#2f93ff' });
  return {
    preset,
    mode,
    lang: 'en',
    digits: 'western',
    colors: { ...neutrals, accent, onAccent },
    fonts: { headline: { family: '"Inter"', weight: 500, caps: false } },
    radius: 26,
    ...more,
  };
}

const tall = { width: 1080, height: 1920 };
const caps = { headline: { family: '"Inter"', weight: 700, caps: true } };

describe('captions', () => {
  test('keep clear of the edges, in a size for the frame', () => {
    expect(captionTheme(stage('glossy_grid'), tall)).toMatchObject({
      style: 'karaoke',
      position: 'bottom',
      font: { sizePx: 67, weight: 600 },
      safe: { top: 211, bottom: 384, left: 76, right: 151 },
      maxCharsPerLine: 22,
      colors: { strokePx: 7 },
      plate: { padXPx: 28, padYPx: 12 },
      minContrast: 19.64,
    });
    expect(captionTheme(stage('bold_pop'), { width: 1920, height: 1080 })).toMatchObject({
      style: 'stroke',
      font: { sizePx: 56 },
      safe: { top: 76, bottom: 97, left: 134, right: 134 },
      maxCharsPerLine: 52,
    });
  });

  test('leave Arabic without capitals and tracking', () => {
    expect(captionTheme(stage('midnight', { fonts: caps }), tall).maxCharsPerLine).toBe(20);
    expect(captionTheme(stage('midnight', { fonts: caps, lang: 'ar' }), tall)).toMatchObject({
      dir: 'rtl',
      font: { caps: false, tracking: 0 },
      maxCharsPerLine: 25,
    });
  });

  test.each<[PresetId, VideoMode, CaptionStyle]>([
    ['warm_story', 'light', 'plate'],
    ['bold_pop', 'light', 'plate'],
    ['terminal_finance', 'dark', 'plate'],
    ['midnight', 'dark', 'glossy'],
  ])('can be read: %s in %s as %s', (preset, mode, style) => {
    const theme = captionTheme(stage(preset, {}, mode), tall, { style, scale: 1.5 });
    expect(theme.minContrast).toBeGreaterThan(style === 'plate' ? 4.4 : 3);
    expect(theme.font.sizePx).toBe(67);
    const radius = style === 'glossy' ? 67 : 26;
    expect(captionVars(theme)).toMatchObject({ '--cap-radius': `${radius}px`, '--cap-track': '-0.005em' });
  });
});

test.each([
  [
    { style: 'plate', position: 'left', scale: 1.234 },
    { style: 'plate', scale: 1.23 },
  ],
  [{ style: 'neon', scale: 1.5 }, undefined],
  ['plate', undefined],
])('the preferences %j are kept as %j', (written, kept) => {
  expect(sanitizeCaptionPrefs(written)).toEqual(kept);
});
