import { expect, it } from 'vitest';
import { MINUTE_MS } from '../../shared/basics/time.ts';
import { hotkeyLabel, keyComboLabel, pushKeyLabel } from './keys/key-names.ts';
import { captionStatusLine, meetStartReasonLine, rosterSourceBadge } from './language/meeting-texts.tsx';
import { minutesHoursText, timeOfDay } from './language/time-texts.ts';
import { fillPlaceholders } from '../../shared/language/said.ts';

it('gives a key one name, whoever names it', () => {
  expect(['', 'meta+shift+'].map(hotkeyLabel)).toEqual(['Ctrl', 'Shift+Win']);
  expect(['', 'meta+capslock'].map(pushKeyLabel)).toEqual(['Ctrl+Space', 'Win+Caps Lock']);
  expect(['', 'shift+escape', 'alt+ctrl+pageup'].map(keyComboLabel)).toEqual([
    '',
    'Shift+Esc',
    'Ctrl+Alt+Page Up',
  ]);
});

it('writes clocks and durations', () => {
  const durations = [0.1, 90, 119.8].map((minutes) =>
    minutesHoursText(minutes * MINUTE_MS, fillPlaceholders),
  );
  expect(durations).toEqual(['1 min', '1 h 30 min', '2 h']);
  expect(timeOfDay(new Date(2025, 0, 1, 9, 5), 'ar')).toContain('9:05');
});

it('says nothing of a meeting state that it does not know', () => {
  expect(captionStatusLine('constructor', fillPlaceholders)).toBe('');
  expect(meetStartReasonLine('manual', fillPlaceholders)).toBe('');
  expect(rosterSourceBadge({}).label).toBe("Who's this?");
});
