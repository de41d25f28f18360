import { expect, it } from 'vitest';
import { habitLanguage } from './habit-language.ts';
import {
  isSilenceArtifact,
  pinForShortClip,
  shortClipPrompt,
  shortClipVerdict,
  snapShortClip,
  trimPromptForClip,
} from './short-clips.ts';

it('knows the phrases that are written for silence', () => {
  const phrases = [
    '[ Music ]',
    '(soft  music)',
    'music',
    '.',
    "Don't forget to like and subscribe!",
    'Vielen Dank.',
  ];
  expect([...phrases, 'some music', '', '..'].filter(isSilenceArtifact)).toEqual(phrases);
});

it.each([
  ['word '.repeat(17), 2000, true, true],
  ['word '.repeat(4), 500, true, false],
  ['word '.repeat(17), 0, true, false],
  ['Thank you.', 1200, false, true],
  ['Thank you.', 1200, true, false],
  ['Thank you.', 4000, false, false],
])('judges "%s" from %ims', (text, ms, heardSpeech, drop) => {
  expect(shortClipVerdict(text, ms, heardSpeech).drop).toBe(drop);
});

it('pins to the only language, or to the habit', () => {
  const both = ['en', 'ar'];
  expect([
    pinForShortClip(['en'], 2500, ''),
    pinForShortClip(both, 4000, '', 'ar'),
    pinForShortClip(both, 0, 'fr'),
  ]).toEqual(['en', 'ar', 'fr']);
  expect([
    pinForShortClip(both, 2500, ''),
    pinForShortClip(['en'], 0, ''),
    pinForShortClip(both, 5000, '', 'ar'),
  ]).toEqual(['', '', '']);
});

it('fits a prompt to a short clip', () => {
  expect(trimPromptForClip('Kubernetes, '.repeat(20), 1500)).toBe(`${'Kubernetes, '.repeat(6)}Kubernetes.`);
  expect(shortClipPrompt([' one', 'ONE', '', 'two', 'three', 'x'], 12)).toBe('one, two');
});

it('snaps the spoken letters, in a short clip only', () => {
  const spoken = ['A.I.', 'a eye', 'Eboy!', 'ai?'];
  expect([...spoken, 'AI', 'aye', 'a boy'].filter((text) => snapShortClip(text, 1000).snapped)).toEqual(
    spoken,
  );
  expect(snapShortClip('ai', 4000).text).toBe('ai');
});

it('finds a habit in nine of ten texts, when their script names one language', () => {
  const arabic = (count: number) => Array<string>(count).fill('صباح الخير يا جماعة');
  const english = Array<string>(9).fill('good morning all');
  expect(habitLanguage([...arabic(9), 'good morning all', 'ok'], ['en', 'ar'])).toBe('ar');
  expect([
    habitLanguage(arabic(7), ['en', 'ar']),
    habitLanguage(arabic(9), ['ar']),
    habitLanguage(english, ['en', 'fr']),
  ]).toEqual(['', '', '']);
});
