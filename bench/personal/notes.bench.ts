// Saving and searching among 2,000 notes, and how late a reminder shows and an alarm sounds.
import { addNoteReturning, listNotes } from '../../src/main/personal/notes/store/notes.ts';
import { createReminder } from '../../src/main/personal/notes/store/reminders.ts';
import { startScheduler, stopScheduler } from '../../src/main/personal/notes/reminders/scheduler.ts';
import { tickReminders } from '../../src/main/personal/notes/reminders/tick.ts';
import { searchNotes } from '../../src/main/personal/notes/search.ts';
import { dataPath } from '../../src/main/core/store/data-folder.ts';
import { writeStoredJson } from '../../src/main/core/store/stored-json.ts';
import { sleep } from '../../src/shared/basics/time.ts';
import { withSignedInWindow } from '../../test/support/e2e/signed-in-window.ts';
import { until } from '../../test/support/e2e/processes.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { type Figure, longestHold, median, timeRuns } from '../measure.ts';

const NOTES = 2000;
const RUNS = 40;
const WORDS = 'budget meeting garden winter letter office river school doctor station paper window'.split(
  ' ',
);

const sentence = (seed: number) =>
  Array.from(
    { length: 40 },
    (_, index) => `${WORDS[(seed * 7 + index * index) % WORDS.length]}${(seed + index) % 90}`,
  ).join(' ');

async function stores(): Promise<Figure[]> {
  const { host, remove } = installFakeHost();
  try {
    const notes = Array.from({ length: NOTES }, (_, index) => ({
      id: `note-${index}`,
      text: sentence(index),
      title: `Note ${index}`,
      createdAt: index,
      updatedAt: index,
      kind: 'note',
    }));
    writeStoredJson(dataPath('notes.json'), { version: 2, notes, migrations: [] }, { indent: 2 });
    const readingHold = await longestHold(async () => listNotes());
    const firstHold = await longestHold(() => searchNotes(listNotes(), 'budget letter'));
    let count = 0;
    const saves = await timeRuns(RUNS, () => addNoteReturning(`${sentence(count)} ${count++}`));
    const searches = await timeRuns(RUNS, () =>
      searchNotes(listNotes(), `${WORDS[count++ % WORDS.length]} letter`),
    );
    const hold = await longestHold(async () => addNoteReturning('held'));
    const ticks = await timeRuns(RUNS, () => tickReminders());

    startScheduler();
    const { dueAt } = createReminder({ text: 'stretch', dueAt: Date.now() + 300 });
    while (host.notifications.shown.length === 0) await sleep(1);
    const late = Date.now() - dueAt;
    stopScheduler();
    return [
      { name: 'saving one of 2,000 notes', value: median(saves), unit: 'ms', goal: 25 },
      { name: 'the longest hold of the event loop in a save', value: hold, unit: 'ms', goal: 50 },
      { name: 'searching them', value: median(searches), unit: 'ms', goal: 30 },
      { name: 'the longest hold while they are read', value: readingHold, unit: 'ms', goal: 50 },
      { name: 'the longest hold in the first search', value: firstHold, unit: 'ms', goal: 50 },
      { name: 'a tick with nothing due', value: median(ticks), unit: 'ms' },
      { name: 'a reminder shows after its time', value: late, unit: 'ms', goal: 400 },
    ];
  } finally {
    remove();
  }
}

/** The tone begins with the page's first paint. */
const SOUNDS_AT = `new Promise((resolve) =>
  new PerformanceObserver((list) =>
    list.getEntriesByName('first-contentful-paint').forEach(({ startTime }) => resolve(performance.timeOrigin + startTime)),
  ).observe({ type: 'paint', buffered: true }))`;

async function alarm(): Promise<Figure> {
  return withSignedInWindow({}, async (page, app) => {
    await until('the start to settle', () => app.output.includes('[symspell] index ready'));
    const dueAt = await page.evaluate<number>(`(async () => {
      const dueAt = Date.now() + 2000;
      await dorvane.alarms.add({ label: '', dueAt, repeat: 'none' });
      return dueAt;
    })()`);
    const soundsAt = await (await app.page('alarm')).evaluate<number>(SOUNDS_AT);
    return { name: 'an alarm sounds after its time', value: soundsAt - dueAt, unit: 'ms', goal: 1500 };
  });
}

export default async function notes(): Promise<Figure[]> {
  return [...(await stores()), await alarm()];
}
