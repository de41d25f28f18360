// A dictionary of 5,000 entries: applying it to a dictation, and searching it on its page.
import { writeLexicon } from '../../src/main/core/store/data/lexicon.ts';
import { applyLexicon } from '../../src/main/language/lexicon/apply/apply-lexicon.ts';
import { upsertEntry } from '../../src/main/language/lexicon/records/entries.ts';
import { seedLockedBrands, seedTermLibrary } from '../../src/main/language/lexicon/records/seed.ts';
import type { LexiconState } from '../../src/shared/data/lexicon.ts';
import { showRoute } from '../../test/support/e2e/routes.ts';
import { withSignedInWindow } from '../../test/support/e2e/signed-in-window.ts';
import { inventedName, lexiconOf } from '../../test/support/dictation/lexicon.ts';
import { type Figure, median, percentile, timeRuns } from '../measure.ts';

const ENTRIES = 5000;
const RUNS = 100;
const FRAME_MS = 16;
const DICTATION =
  `could you ask zorvekpla and the team whether we deploy to versel before friday because the deep seek
  invoice is still open and munvekzor wants the numbers in a spreadsheet that she can send to git hub together with a
  short note about what changed since our last meeting in cairo`.replace(/\s+/g, ' ');

function largeDictionary(): LexiconState {
  const names = Array.from({ length: ENTRIES }, (_, at) => inventedName(at));
  const state = lexiconOf(['example.com', ...names]);
  for (const entry of state.entries.slice(0, 500)) entry.variants.push(`${entry.canonical.toLowerCase()}e`);
  seedLockedBrands(state);
  seedTermLibrary(state);
  return state;
}

/** Runs in the page: the time from each keystroke until the field shows it and the page is laid out. */
async function timeKeystrokes(word: string): Promise<number[]> {
  document.querySelector<HTMLElement>('input[type="search"]')?.focus();
  const times: number[] = [];
  for (const command of ['insertText', 'delete']) {
    for (const letter of word) {
      const start = performance.now();
      document.execCommand(command, false, letter);
      await Promise.resolve();
      document.body.getBoundingClientRect();
      times.push(performance.now() - start);
      await new Promise(requestAnimationFrame);
    }
  }
  return times;
}

export default async function lexiconBenchmark(): Promise<Figure[]> {
  const state = largeDictionary();
  const apply = (fuzzy: boolean) => applyLexicon(DICTATION, state, { threshold: 2, fuzzy });
  let added = 0;
  const exact = await timeRuns(RUNS, () => apply(false));
  const guessing = await timeRuns(RUNS, () => apply(true));
  const changed = await timeRuns(RUNS, () => {
    upsertEntry(state, inventedName(ENTRIES + added++));
    apply(false);
  });
  const keystrokes = await withSignedInWindow(
    {},
    async (page) => {
      await showRoute(page, 'dictionary');
      return page.evaluate(timeKeystrokes, 'zorvekpla');
    },
    { fillStores: () => writeLexicon(state) },
  );
  return [
    { name: '50 words through 5,000 entries', value: median(exact), unit: 'ms', goal: 5 },
    { name: 'the same, guessing at sound-alikes', value: median(guessing), unit: 'ms', goal: 5 },
    { name: 'the same, right after a new entry', value: median(changed), unit: 'ms', goal: 5 },
    { name: 'a keystroke in the search, median', value: median(keystrokes), unit: 'ms', goal: FRAME_MS },
    { name: 'a keystroke in the search, worst', value: percentile(keystrokes, 100), unit: 'ms' },
  ];
}
