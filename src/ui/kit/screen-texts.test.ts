import { expect, it } from 'vitest';
import { MINUTE_MS } from '../../shared/basics/time.ts';
import { hotkeyLabel, keyComboLabel, pushKeyLabel } from './keys/key-names.ts';
import { captionStatusLine, meetStartReasonLine, rosterSourceBadge } from './language/meeting-texts.tsx';
import { translateFor } from './language/ui-language.ts';
import { minutesHoursText } from './language/time-texts.ts';
import { describeSchedule } from '../../shared/agent/routines/schedule.ts';
import { fillPlaceholders } from '../../shared/language/said.ts';
import { timeOfDay } from '../../shared/language/local-times.ts';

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
  const once = { kind: 'once', date: '2027-01-01', time: '16:00' };
  const shown = ['en', 'ar'].map((code) =>
    describeSchedule(once, (schedule) => translateFor(code, schedule)),
  );
  expect([describeSchedule(once), ...shown]).toEqual([
    'Once, on 2027-01-01 at 16:00',
    'Once, on Jan 1, 2027 at 4:00 PM',
    'مرة واحدة في 1 يناير 2027 الساعة 4:00\u00a0م',
  ]);
});

it('says nothing of a meeting state that it does not know', () => {
  expect(captionStatusLine('constructor', fillPlaceholders)).toBe('');
  expect(meetStartReasonLine('manual', fillPlaceholders)).toBe('');
  expect(rosterSourceBadge({}).label).toBe("Who's this?");
});
