// How long a page switch takes in the built program, and how Markdown parsing grows on markers that never close.
import { linkify } from '../../src/shared/markdown/answer.ts';
import { parseMarkdown } from '../../src/shared/markdown/parse.ts';
import { PAGE_ROUTES, showRoute } from '../../test/support/e2e/routes.ts';
import { withSignedInWindow } from '../../test/support/e2e/signed-in-window.ts';
import { switchTo } from '../fixtures/switch-to.ts';
import { type Figure, median, percentile } from '../measure.ts';

const ROUNDS = 5;
const SHORT = 250_000;
const UNMATCHED = [
  '*a ',
  '**a ',
  '_a ',
  '~~a ',
  '==a ',
  '[',
  '[a](',
  '[a](<',
  '[a](b "',
  '`',
  ' ',
  '# ',
  '- a\n\n',
  'a.',
  '> ',
];

function pageSwitches(): Promise<number[]> {
  return withSignedInWindow({}, async (page) => {
    await showRoute(page, 'settings/advanced');
    await page.emulateMedia({ reducedMotion: null });
    await page.waitForLoadState('networkidle');
    const times: number[] = [];
    for (let round = 0; round < ROUNDS; round++) {
      for (const route of PAGE_ROUTES) times.push(await page.evaluate(switchTo, route));
    }
    return times;
  });
}

/** In processor time, so that a busy machine does not bend the ratio between two lengths. */
function parseTime(marker: string, length: number): number {
  const text = `x ${marker.repeat(length / marker.length)}x`;
  const times = Array.from({ length: ROUNDS }, () => {
    const before = process.threadCpuUsage();
    parseMarkdown(text);
    linkify(text);
    const { user, system } = process.threadCpuUsage(before);
    return (user + system) / 1000;
  });
  return median(times);
}

export default async function measure(): Promise<Figure[]> {
  const growth: number[] = [];
  const longTimes: number[] = [];
  for (const marker of UNMATCHED) {
    const long = parseTime(marker, 4 * SHORT);
    longTimes.push(long);
    growth.push(long / parseTime(marker, SHORT));
  }
  const switches = await pageSwitches();
  return [
    { name: 'page switch, median', value: median(switches), unit: 'ms', goal: 100 },
    { name: 'page switch, 95th percentile', value: percentile(switches, 95), unit: 'ms', goal: 100 },
    // Linear is 4, quadratic 16.
    { name: 'unmatched markers, four times the text, worst', value: Math.max(...growth), unit: '×', goal: 8 },
    { name: 'unmatched markers, a million characters, worst', value: Math.max(...longTimes), unit: 'ms' },
  ];
}
