import { converter, wcagContrast } from 'culori';
import * as fc from 'fast-check';
import { describe, expect, test } from 'vitest';
import { contrastRatio, ensureContrast, rgba } from './contrast.ts';
import { hexToOklch, inGamut, oklchToHex, oklchToRgb, parseHex, rgbToHex } from './oklch.ts';
import { buildPalette, harmonizeAccent, rampHex, textOnAccent } from './palette.ts';

const anyHex = fc
  .integer({ min: 0, max: 0xffffff })
  .map((value) => `#${value.toString(16).padStart(6, '0')}`);

describe('conversions', () => {
  const toOklch = converter('oklch');

  test('agree with an independent implementation, there and back', async () => {
    await fc.assert(
      fc.property(anyHex, anyHex, (colour, other) => {
        const ours = hexToOklch(colour);
        const theirs = toOklch(colour);
        expect(ours?.l).toBeCloseTo(theirs?.l ?? NaN, 4);
        expect(ours?.c).toBeCloseTo(theirs?.c ?? NaN, 4);
        // A hue means nothing on a grey, and little near one.
        if (ours && ours.c > 0.01) expect(ours.h).toBeCloseTo(theirs?.h ?? NaN, 0);
        expect(ours && oklchToHex(ours)).toBe(colour);
        expect(contrastRatio(colour, other)).toBeCloseTo(wcagContrast(colour, other), 2);
      }),
    );
  });

  test('a colour that no screen shows keeps its lightness and hue', () => {
    const shown = oklchToRgb({ l: 0.7, c: 0.4, h: -30 });
    expect(inGamut(shown)).toBe(true);
    const read = hexToOklch(rgbToHex(shown));
    expect(read?.l).toBeCloseTo(0.7, 2);
    expect(read?.h).toBeCloseTo(330, 0);
  });

  test.each([
    ['ABC', '#aabbcc'],
    [' #a1B2c3 ', '#a1b2c3'],
    ['#abcd', null],
    [42, null],
  ])('%j is read as %j', (written, colour) => {
    const channels = parseHex(written);
    expect(channels && rgbToHex(channels)).toBe(colour);
  });
});

describe('contrast', () => {
  test('a foreground crosses its background when its own side has no room', () => {
    expect(ensureContrast('#777777', '#777777')).toBe('#040404');
    expect(ensureContrast('#000', '#ABC')).toBe('#000000');
  });

  test('colours become CSS text, unreadable ones black', () => {
    expect([rgba('#fff', 0.1), rgba('nonsense', 0.12345)]).toEqual([
      'rgba(255,255,255,0.1)',
      'rgba(0,0,0,0.123)',
    ]);
  });
});

test('an accent becomes a ramp, and white reads on it', () => {
  const ramp = rampHex({ l: 0.62, c: 0.18, h: 255 });
  expect(ramp).toEqual({ hi: '#6dadff', mid: '#2885ef', low: '#0066c8', deep: '#0051a0', flat: '#1779e1' });
  expect(textOnAccent(ramp, 255)).toBe('#ffffff');
});

test('whatever the accent, every text of the palette can be read', async () => {
  await fc.assert(
    fc.property(anyHex, fc.constantFrom('light', 'dark'), (seed, mode) => {
      const palette = buildPalette(seed, { mode, defaultSeed: '#2f93ff' });
      const { bg, surface, ink, muted } = palette.neutrals;
      for (const text of [ink, muted]) {
        expect(contrastRatio(text, bg)).toBeGreaterThan(4.4);
        expect(contrastRatio(text, surface)).toBeGreaterThan(4.4);
      }
      expect(contrastRatio(palette.onAccent, palette.accent.mid)).toBeGreaterThanOrEqual(3);
      expect(contrastRatio(palette.negative, bg)).toBeGreaterThanOrEqual(3);
    }),
  );
});

test('an element takes the hue of its own colour, but a grey keeps the accent', () => {
  const [red, grey] = ['#e8343d', '#808080'].map((colour) => harmonizeAccent(colour, '#2885ef', '#ffffff'));
  expect(hexToOklch(red?.mid)?.h).toBeCloseTo(hexToOklch('#e8343d')?.h ?? NaN, 0);
  expect(grey?.mid).toBe('#2885ef');
});
