import { expect, test } from 'vitest';
import { soundFeatures } from '../../../../../test/support/sound/entries.ts';
import type { Features } from '../analysis/features.ts';
import { checkFeatures, type CheckOptions } from './delivery.ts';
import { distance } from './similar.ts';

const check = (target: 'youtube' | 'spotify', features: Partial<Features>, options?: CheckOptions) => {
  const { gainDb, findings } = checkFeatures(soundFeatures(features), target, options);
  return { gainDb, findings: findings.map(({ level, text }) => `${level}: ${text}`) };
};

test('a mix is told how far it is from its target', () => {
  expect(check('youtube', { lufs: -14.4, peakDb: -1.5 })).toEqual({
    gainDb: 0.4,
    findings: ['ok: Loudness -14.4 LUFS is on target for YouTube (-14 LUFS).', 'ok: Nothing to fix.'],
  });
  const loud = check('spotify', { lufs: -9, peakDb: -0.2 });
  expect(loud.gainDb).toBe(-5);
  expect(loud.findings[0]).toMatch(/^warn: 5 dB louder than Spotify's target/);
  expect(loud.findings[1]).toMatch(/^fix: Peaks reach -0\.2 dBFS; Spotify wants -1 or lower/);
  expect(check('youtube', { lufs: -70, peakDb: -120 }).findings).toEqual(['fix: It is silent.']);
});

test('voices, phones and mastering have their own rules', () => {
  const bands = { ...soundFeatures().bands, presence: -2 };
  const faulty = { lufs: -14, peakDb: -2, stereoCorrelation: -0.1, bands, vocalLikelihood: 0.7, lra: 16 };
  const { findings } = check('youtube', faulty, { underVoice: true, premaster: true });
  expect(findings.slice(1).map((finding) => finding.slice(0, 20))).toEqual([
    'warn: Leave about 6 ',
    'fix: Below +0.2 corr',
    'warn: Strong in 1–4 ',
    'warn: It has singing',
    'warn: Its loudness s',
  ]);
  expect(check('youtube', { ...faulty, channels: 1, lra: 5 }).findings).toHaveLength(2);
});

test('half the tempo is the same beat', () => {
  expect(distance(soundFeatures({ bpm: 120 }), soundFeatures({ bpm: 60 }))).toBe(0);
});
