import { expect, it } from 'vitest';
import { waitForWindow, windowMatches } from './window-ready.ts';

const windowOf = (process: string, hwnd = 2, pid = 20, title = '') => ({ hwnd, pid, process, title });

it.each([
  ['Visual Studio Code', 'Code', '', true],
  ['notepad.exe', 'Notepad', '', true],
  ['https://example.com', 'msedge', '', true],
  ['https://example.com', 'archive', 'example com', false],
  ['Arcade Hall', 'arc', '', false],
  ['Paint', 'host', 'Untitled - Paint', true],
  ['Paint', '', 'Painting', false],
  ['الحاسبة', 'host', 'الحاسبة', true],
])('"%s" against process "%s", title "%s": %s', (target, process, title, matches) => {
  expect(windowMatches(target, windowOf(process, 2, 20, title))).toBe(matches);
});

it.each([
  ['settles', [windowOf('old', 1), windowOf('word')], { how: 'match', ms: 240 }],
  ['settles after a gap', [windowOf('word'), null, windowOf('word')], { how: 'match', ms: 360 }],
  ['has another name', [windowOf('splash')], { how: 'new-window', ms: 4080 }],
  ['is our own', [windowOf('word', 2, 10)], { how: 'timeout', ready: false }],
  ['never comes', [windowOf('old', 1)], { how: 'timeout', window: { hwnd: 1 } }],
  ['cannot be read', [null], { how: 'no-helper', ready: true, ms: 900 }],
])('waits for a window that %s', async (_, readings, expected) => {
  let time = 0;
  const watch = {
    foreground: async () => (readings.length > 1 ? readings.shift() : readings[0]) ?? null,
    ownPid: 10,
    now: () => time,
    sleep: async (ms: number) => void (time += ms),
  };
  expect(await waitForWindow('Word', watch, { baselineHwnd: 1 })).toMatchObject(expected);
});
