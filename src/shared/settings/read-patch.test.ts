import { expect, test } from 'vitest';
import { defaultSettingsFor } from './defaults.ts';
import { readSettingsPatch } from './read-patch.ts';

const defaults = defaultSettingsFor();

test.each([
  [{ barTheme: 'neon' }, 'There is no such choice for: barTheme.'],
  [{ soundVolume: 7, agentLength: 'long' }, 'There is no such choice for: soundVolume, agentLength.'],
  [{ polishDictation: 'yes' }, 'Wrong type of value for: polishDictation.'],
])('%j is refused', (patch, error) => {
  expect(() => readSettingsPatch(patch, defaults, defaults)).toThrow(error);
});

test('what a later version stored passes on its way back, and so does a key that is not known', () => {
  const later = { barTheme: 'neon', hologram: true };
  expect(readSettingsPatch(later, defaults, { ...defaults, ...JSON.parse(JSON.stringify(later)) })).toEqual(
    later,
  );
});
