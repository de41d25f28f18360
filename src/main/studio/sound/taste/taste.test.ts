import { readFileSync, writeFileSync, mkdirSync } from 'node:fs';
import { expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { soundFeatures } from '../../../../../test/support/sound/entries.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { tasteBoost } from './boost.ts';
import { recordChoice, type Verdict } from './events.ts';

useFakeHost();

function choose(entryId: string, context: string, ...verdicts: Verdict[]): void {
  for (const verdict of verdicts) recordChoice({ entryId, context, verdict });
}

test('a sound rises when it is used, and sinks when it is skipped', () => {
  expect(tasteBoost('a', 'cut', null, [])).toEqual({ boost: 0, why: null });
  choose('a', 'cut', 'use', 'use');
  choose('b', 'transition', 'skip', 'skip', 'skip');
  choose('c', 'cut', 'use', 'skip', 'skip');
  const cases: [id: string, context: string, boost: number, why: string][] = [
    ['a', 'cut', 0.5, "you've used this 2 times for cuts"],
    ['a', 'impact', 0.1, "you've used this before"],
    ['b', 'transition', -0.5, 'you skipped this 3 times for transitions'],
    ['c', 'cut', 0.1, 'you used this before for cuts'],
  ];
  for (const [id, context, boost, why] of cases)
    expect(tasteBoost(id, context, null, []), `${id} ${context}`).toEqual({ boost, why });
});

test('what resembles the sounds of three uses rises a little', () => {
  const features = soundFeatures({ centroidHz: 3000, attackMs: 5 });
  const use = (entryId: string) =>
    recordChoice({ entryId, context: 'ui', verdict: 'use', features, words: ['Click', 'x'] });
  use('a');
  use('b');
  expect(tasteBoost('new', 'ui', features, []).boost).toBe(0);
  use('c');
  expect(tasteBoost('new', 'ui', features, [])).toEqual({
    boost: 0.2,
    why: 'close to what you picked before for screen sounds',
  });
  expect(tasteBoost('new', 'ui', null, ['click'])).toEqual({
    boost: 0.075,
    why: 'like the sounds you picked before for screen sounds',
  });
});

test('the oldest choice makes room, and a damaged file counts as none', () => {
  mkdirSync(dataPath('sound'), { recursive: true });
  writeFileSync(dataPath('sound', 'taste.json'), '{"events": 3}');
  const event = { t: 1, entryId: 'old', context: 'cut', verdict: 'use' };
  expect(tasteBoost('old', 'cut', null, []).boost).toBe(0);
  writeFileSync(dataPath('sound', 'taste.json'), JSON.stringify({ v: 1, events: Array(2000).fill(event) }));
  choose('new', 'cut', 'use');
  const stored = JSON.parse(readFileSync(dataPath('sound', 'taste.json'), 'utf8'));
  expect(stored.events.at(-1)).toMatchObject({ entryId: 'new', verdict: 'use' });
});
