import { expect, test } from 'vitest';
import { independent } from './footprint.ts';
import { describeSchedule, scheduleSteps } from './schedule.ts';

const step = (tool: string, args = {}) => ({ tool, args });
const read = (path: string) => step('files.read', { path });

test.each([
  [read('C:\\Notes\\A.txt'), step('files.write', { path: 'c:/notes/a.txt/' }), false],
  [read('a.txt'), step('files.write', { path: 'b.txt' }), true],
  [read('x/../b.txt'), step('files.write', { path: 'b.txt' }), false],
  [step('page.read', { tabId: 3 }), step('page.read', { tabId: 4 }), true],
  [step('page.read', { tabId: 3 }), step('page.click', { tab: '3' }), false],
  [step('page.read'), step('page.read'), false],
  [step('memory.search'), step('memory.save'), false],
  [step('time.now'), step('cursor.move'), true],
  [step('time.now'), step('note.write', { text: 'summarise it' }), false],
  [step('time.now'), step('note.write', { items: ['<total from step 1>'] }), false],
])('%j beside %j: %s', (first, second, expected) => {
  expect(independent(first, second, { outward: () => false })).toBe(expected);
});

test('steps are grouped in their order, and those that act outside, wait or are unknown run alone', () => {
  const steps = [
    ...[...'abcde'].map(read),
    step('wait'),
    step('page.click', { text: 'Submit order' }),
    step('shell.run'),
    step('time.now'),
  ];
  const schedule = scheduleSteps(steps, { concurrency: 10 });
  expect(schedule).toMatchObject({ concurrency: 3, saved: 3, sequential: false });
  expect(describeSchedule(schedule).split('\n')).toEqual([
    'round 1: files.read + files.read + files.read — the cap of 3 was reached',
    'round 2: files.read + files.read — step 6 depends on this round',
    'round 3: wait — everything after it waits on it',
    'round 4: page.click [machine] [alone] — acts outside this app, so it runs alone',
    'round 5: shell.run [machine] — nothing is known about this tool',
    'round 6: time.now — no further step was independent of these',
  ]);
  expect(scheduleSteps(steps, { concurrency: 0 })).toMatchObject({ concurrency: 1, sequential: true });
});
