import os from 'node:os';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { DAY_MS, HOUR_MS, SECOND_MS } from '../../../shared/basics/time.ts';

useFakeHost();
beforeEach(() => void vi.useFakeTimers({ toFake: ['Date'] }));
afterEach(() => void vi.useRealTimers());

const TODAY = Date.UTC(2026, 2, 1, 9);
const YEAR_MS = 365 * DAY_MS;

/** A start of the program, with nothing in memory. */
async function startAt(time: number) {
  vi.resetModules();
  const { setPlatform, platform } = await import('../../../platform/current.ts');
  const fresh = await import('./sure-date.ts');
  setPlatform(host ?? platform());
  vi.setSystemTime(time);
  return fresh;
}
let host: Parameters<typeof import('../../../platform/current.ts').setPlatform>[0] | undefined;
beforeEach(async () => {
  host = (await import('../../../platform/current.ts')).platform();
});

test('one start with the clock a year ahead is not believed, nor is the clock of that start later on', async () => {
  expect((await startAt(TODAY)).dateIsSure()).toBe(true);
  const ahead = await startAt(TODAY + YEAR_MS);
  expect(ahead.dateIsSure()).toBe(false);
  vi.setSystemTime(TODAY + YEAR_MS + DAY_MS);
  expect(ahead.dateIsSure()).toBe(false);
  expect((await startAt(TODAY + DAY_MS)).dateIsSure()).toBe(true);
});

test('after a long pause the date is confirmed by the network, or by a start on another day', async () => {
  await startAt(TODAY).then(({ dateIsSure }) => dateIsSure());
  const back = TODAY + 40 * DAY_MS;
  const first = await startAt(back);
  const confirmed = vi.fn();
  first.onDateConfirmed(confirmed);
  expect(first.dateIsSure()).toBe(false);
  expect((await startAt(back + HOUR_MS)).dateIsSure()).toBe(false);
  expect((await startAt(back + DAY_MS)).dateIsSure()).toBe(true);

  const again = await startAt(back + 80 * DAY_MS);
  again.onDateConfirmed(confirmed);
  expect(again.dateIsSure()).toBe(false);
  again.confirmDate();
  expect([again.dateIsSure(), confirmed.mock.calls.length]).toEqual([true, 1]);
});

test('a clock that is set while the program runs is not believed until it is right again', async () => {
  const { dateIsSure, confirmDate } = await startAt(TODAY);
  confirmDate();
  const uptime = vi.spyOn(os, 'uptime').mockReturnValue(os.uptime());
  vi.setSystemTime(TODAY + 3 * DAY_MS);
  expect(dateIsSure()).toBe(false);
  vi.setSystemTime(TODAY);
  expect(dateIsSure()).toBe(true);
  vi.setSystemTime(TODAY - 3 * DAY_MS);
  expect(dateIsSure()).toBe(false);
  confirmDate();
  expect(dateIsSure()).toBe(true);
  // Three days of sleep are no such thing.
  uptime.mockReturnValue(os.uptime() + (3 * DAY_MS) / SECOND_MS);
  vi.setSystemTime(TODAY);
  expect(dateIsSure()).toBe(true);
});
