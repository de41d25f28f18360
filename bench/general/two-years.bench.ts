// The built program with the data of two years: its start, its pages, a search, and an export that holds everything.
import { execFileSync } from 'node:child_process';
import path from 'node:path';
import type { Page } from '@playwright/test';
import type { ExportResult } from '../../src/shared/account/account.ts';
import { sleep } from '../../src/shared/basics/time.ts';
import { fillPlaceholders } from '../../src/shared/language/said.ts';
import { until } from '../../test/support/e2e/processes.ts';
import { PAGE_ROUTES, showRoute } from '../../test/support/e2e/routes.ts';
import type { Desktop } from '../../test/support/e2e/desktop.ts';
import type { RunningApp } from '../../test/support/e2e/running-app.ts';
import { withSignedInWindow } from '../../test/support/e2e/signed-in-window.ts';
import { ARMED, timeUntil } from '../fixtures/start-times.ts';
import { switchTo } from '../fixtures/switch-to.ts';
import { fillTwoYears, TWO_YEARS } from '../fixtures/two-years.ts';
import { type Benchmark, type Figure, median } from '../measure.ts';

const WATCHED = path.join(import.meta.dirname, '../fixtures/watched-program.ts');
const HELD = /\[bench\] held (\[.*\])/g;
const SEARCHED_ROUTES = ['notes', 'dictionary', 'ask'];
const WORD = 'w1x harbour';
/** Starts every coding agent that is installed, to ask its version. That takes as long on any day. */
const STARTS_PROGRAMS = 'settings/agent';
const SETTLED_MS = 5000;
const STARTS = 7;
/** Whoever has 600 meetings keeps them. */
const SETTINGS = { meet: { retentionDays: 0 } };

/** Runs in the page: the longest that a letter waited for the frame that shows it, while results come in. */
async function slowestKeystroke(word: string): Promise<number> {
  document.querySelector<HTMLElement>('main input[type="search"]')?.focus();
  let slowest = 0;
  for (const letter of word) {
    const start = performance.now();
    document.execCommand('insertText', false, letter);
    await new Promise((resolve) => requestAnimationFrame(() => setTimeout(resolve)));
    slowest = Math.max(slowest, performance.now() - start);
    // As somebody types, and long enough for the search to begin.
    await new Promise((resolve) => setTimeout(resolve, 200));
  }
  return slowest;
}

/** The starts that count are those after the first, which finds less on disk. */
async function timeOfStart(app: RunningApp, desktop: Desktop): Promise<number> {
  await app.quit();
  const times: number[] = [];
  for (let start = 0; start < STARTS; start++) times.push(await timeUntil(ARMED, desktop, [WATCHED]));
  return median(times);
}

/** The longest hold of the main process since the last call. While it starts, nobody waits for anything else. */
async function longestHold(app: RunningApp): Promise<number> {
  const before = [...app.output.matchAll(HELD)].length;
  app.process.kill('SIGUSR2');
  const [, answer = ''] = await until('the holds', () => [...app.output.matchAll(HELD)][before]);
  const holds: { at: number; ms: number }[] = JSON.parse(answer);
  const started = Number(ARMED.exec(app.output)?.[1] ?? NaN);
  return Math.max(0, ...holds.filter(({ at }) => at >= started).map(({ ms }) => ms));
}

async function exportedCounts(page: Page): Promise<{ dictations: number; requests: number }> {
  const result = await page.evaluate<ExportResult>('dorvane.account.exportData()');
  if (!result.ok) throw new Error(fillPlaceholders(result.message));
  const count = (name: string) => {
    const json = execFileSync('unzip', ['-p', result.file, name], { maxBuffer: 1 << 30, encoding: 'utf8' });
    return JSON.parse(json).length;
  };
  return { dictations: count('dictations.json'), requests: count('agent-requests.json') };
}

export default (async () => {
  const empty = await withSignedInWindow(SETTINGS, (_page, app, desktop) => timeOfStart(app, desktop));
  let filling = 0;
  async function fillStores(): Promise<void> {
    const start = performance.now();
    await fillTwoYears();
    filling = performance.now() - start;
    // What two years have left is on the disk long since, and the program does not wait for it to get there.
    execFileSync('sync');
  }
  return withSignedInWindow(
    SETTINGS,
    async (page, app, desktop): Promise<Figure[]> => {
      await until('the index', () => app.output.includes('[graph] ready'));
      await sleep(SETTLED_MS);
      const startHold = await longestHold(app);
      const pages: { route: string; ms: number; hold: number }[] = [];
      let programsHold = 0;
      for (const route of PAGE_ROUTES) {
        const ms = await page.evaluate(switchTo, route);
        if (route === STARTS_PROGRAMS) {
          await page.evaluate('dorvane.agent.codingTools()');
          programsHold = await longestHold(app);
        } else pages.push({ route, ms, hold: await longestHold(app) });
      }
      const slowest = pages.toSorted((first, second) => second.ms - first.ms)[0]!;
      const longest = pages.toSorted((first, second) => second.hold - first.hold)[0]!;
      const searches: number[] = [];
      for (const route of SEARCHED_ROUTES) {
        await showRoute(page, route);
        searches.push(await page.evaluate(slowestKeystroke, WORD));
      }
      const searchHold = await longestHold(app);
      const exported = await exportedCounts(page);
      const start = await timeOfStart(app, desktop);
      return [
        { name: 'making the folder', value: filling, unit: 'ms', goal: 60_000 },
        { name: 'hotkeys, later than with an empty folder', value: start - empty, unit: 'ms', goal: 200 },
        { name: 'event loop held after the start, longest', value: startHold, unit: 'ms', goal: 50 },
        { name: 'a page, median', value: median(pages.map(({ ms }) => ms)), unit: 'ms', goal: 200 },
        { name: `a page, slowest (${slowest.route})`, value: slowest.ms, unit: 'ms', goal: 200 },
        { name: `event loop held by a page (${longest.route})`, value: longest.hold, unit: 'ms', goal: 50 },
        { name: 'event loop held as it starts other programs', value: programsHold, unit: 'ms', goal: 50 },
        { name: 'a keystroke in a search, slowest', value: Math.max(...searches), unit: 'ms', goal: 50 },
        { name: 'event loop held by the searches', value: searchHold, unit: 'ms', goal: 50 },
        {
          name: 'dictations and requests missing in an export',
          value: TWO_YEARS.dictations + TWO_YEARS.runs - exported.dictations - exported.requests,
          unit: '',
          goal: 0,
        },
      ];
    },
    { fillStores, main: WATCHED },
  );
}) satisfies Benchmark;
