// The looks of videos: colours, type and the brand's part in them.
import { expect, test } from 'vitest';
import type { BrandKit } from '../../../shared/video/brand-kit.ts';
import { changedColours, withLook } from '../../../shared/video/colour/asked-colours.ts';
import { contrastRatio } from '../../../shared/video/colour/contrast.ts';
import { PRESET_IDS } from '../../../shared/video/storyboard.ts';
import { normalizeStyle } from '../../../main/studio/video/storyboard/schema.ts';
import { sampleVideo } from '../../../../test/support/video/scene-samples.ts';
import { fontFacesToLoad } from './load-fonts.ts';
import { buildStageTheme, digitsOf, logoUrl } from './stage-theme.ts';
import { groundVars, stageThemeVars } from './stage-vars.ts';

test('a look takes its own colours, or those of a seed within its band', () => {
  const { colors } = buildStageTheme({ preset: 'glossy_grid', mode: 'light' });
  expect(colors).toMatchObject({
    bg: '#f7f2ea',
    bg2: '#ede5d9',
    surface: '#fefbf5',
    ink: '#0a0a0c',
    muted: '#615951',
    accent: { hi: '#84bbff', mid: '#2f93ff', low: '#0074d9', deep: '#005db1', flat: '#1e86f1' },
    onAccent: '#ffffff',
    negative: '#ea3c3f',
  });
  const defaults = buildStageTheme({ preset: 'midnight', seed: 'no colour' });
  expect(defaults.mode).toBe('dark');
  expect(defaults.colors).toEqual(buildStageTheme({ preset: 'midnight' }).colors);
  // A pale seed would not carry white text.
  expect(buildStageTheme({ seed: '#fff2b0' }).colors.accent.mid).not.toBe('#fff2b0');
});

test('colours that were asked for are used as they are, and only letters that nobody could read change', () => {
  const cafe = { background: '#0b3d2e', letters: '#fff4dc', accent: '#f4c95d' };
  for (const preset of PRESET_IDS) {
    const style = normalizeStyle({ preset, mode: 'light', colors: cafe });
    const { colors } = buildStageTheme(style);
    expect(style.mode).toBe('dark');
    const { bg, bg2, ink, muted, accent } = colors;
    expect({ bg, bg2, ink, muted, flat: accent.flat, low: accent.low }).toEqual({
      bg: cafe.background,
      bg2: cafe.background,
      ink: cafe.letters,
      muted: cafe.letters,
      flat: cafe.accent,
      low: cafe.accent,
    });
    expect(stageThemeVars(buildStageTheme(style))).toMatchObject({
      '--bg': cafe.background,
      '--vig': 'none',
      '--wash': 'transparent',
    });
    expect(changedColours(style)).toEqual([]);
  }
  const pale = normalizeStyle({ colors: { background: '#ffffff', letters: '#ffe97a', accent: 'red-ish' } });
  const { ink } = buildStageTheme(pale).colors;
  expect(contrastRatio(ink, '#ffffff')).toBeGreaterThanOrEqual(3);
  expect(changedColours(pale)).toEqual([
    expect.stringContaining(`letters in #ffe97a, which could not be read there (${ink}`),
  ]);
  // White on pink becomes no grey, but the colour of the letters.
  const party = normalizeStyle({ colors: { background: '#ff7eb6', letters: '#2b0a1a', accent: '#ffffff' } });
  expect(buildStageTheme(party).colors.accent.flat).toBe('#2b0a1a');
  // A video on black with white letters is not drawn in the preset's blue.
  const plain = buildStageTheme(normalizeStyle({ colors: { background: '#000000', letters: '#ffffff' } }));
  expect(plain.colors.accent.mid).toBe('#ffffff');
  const relit = withLook(pale, { mode: 'dark' });
  expect([relit.colors, withLook(pale, { seed: '#2f6bff' }).colors?.background]).toEqual([
    undefined,
    '#ffffff',
  ]);
});

test('Arabic type is upright, unspaced and in its own faces, which only it loads', () => {
  const arabic = buildStageTheme({}, { lang: 'ar-EG' });
  expect(arabic).toMatchObject({ dir: 'rtl', lang: 'ar-EG' });
  expect(arabic.fonts.accent).toEqual({
    family: '"Cormorant Garamond", "Amiri", serif',
    weight: 400,
    style: 'normal',
    caps: false,
    tracking: 0,
  });
  expect(buildStageTheme({}, { lang: 'he' })).toMatchObject({
    dir: 'rtl',
    fonts: { headline: { caps: true } },
  });
  const scriptsOf = (lang: string) =>
    new Set(fontFacesToLoad(buildStageTheme({}, { lang })).map(({ text }) => /^[ -~]+$/.test(text)));
  expect([scriptsOf('en'), scriptsOf('ar')]).toEqual([new Set([true]), new Set([true, false])]);
});

test("a brand's fonts are for its own look, and its logo may be a path", () => {
  const brand: BrandKit = {
    preset: 'warm_story',
    digits: 'eastern',
    fonts: { headline: 'Cairo', accent: 'Comic Sans' },
  };
  const headlineOf = (preset: BrandKit['preset']) =>
    buildStageTheme({ preset }, {}, brand).fonts.headline.family;
  expect(headlineOf('warm_story')).toMatch(/^"Cairo"/);
  expect(headlineOf('midnight')).toMatch(/^"Readex Pro"/);
  expect(buildStageTheme({ preset: 'warm_story' }, {}, brand)).toMatchObject({
    digits: 'eastern',
    fonts: { accent: { family: '"Fraunces", "Amiri", serif' } },
  });
  expect([logoUrl('C:\\My brand\\logo 1.png'), logoUrl('DATA:image/png;base64,AA'), logoUrl('')]).toEqual([
    'file:///C:/My%20brand/logo%201.png',
    'DATA:image/png;base64,AA',
    undefined,
  ]);
});

test('texts read on whatever colour a scene stands on, and letters that were asked for stay', () => {
  const asked = normalizeStyle({ colors: { background: '#000000', letters: '#ffffff' } });
  for (const ground of ['#e53935', '#fdd835', '#1e3fd0', '#43a047', '#808080', '#ffffff', '#000000']) {
    for (const style of [...PRESET_IDS.map((preset) => ({ preset })), asked]) {
      const vars = groundVars(ground, buildStageTheme(style));
      const reads = (letters: string, on = ground) => contrastRatio(String(vars[`--${letters}`]), on);
      const least = style === asked ? 3 : 4.4;
      expect([reads('ink') >= least, reads('muted') >= least, reads('acc-flat') >= 3]).toEqual([
        true,
        true,
        true,
      ]);
      expect(reads('acc-surface', vars['--surface'])).toBeGreaterThanOrEqual(3);
    }
  }
  expect(groundVars('#e53935', buildStageTheme(asked))['--ink']).toBe('#ffffff');
});

test('the numbers of a film have the digits of its texts, unless the brand has its own', () => {
  const { project } = sampleVideo({ scenes: [{ t: 'stat', slots: { value: 56, label: 'من ٤٥٨ كيلو' } }] });
  expect([digitsOf(project), digitsOf({ ...project, brand: { digits: 'western' } })]).toEqual([
    'eastern',
    'western',
  ]);
});
