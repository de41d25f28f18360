// Commands that only look at a page.
import { asNumber, asString, type UnknownRecord } from '../../../src/shared/basics/records.ts';
import { SECOND_MS, sleep } from '../../../src/shared/basics/time.ts';
import { preferInView } from '../../page/elements/in-view-first.ts';
import { Page } from '../frames.ts';
import { aboutTab, poll, tabFor } from '../tabs.ts';

/** About as many as fit into what the model is shown. */
const MAX_ELEMENTS = 100;
/** Shorter than the time that the program gives one reading. */
const SELECTOR_WAIT_MS = 5000;
const WAIT_POLL_MS = 250;
/** Time for a feed to load what a scroll has asked for, and longer at what seems to be its end. */
const SWEEP_PAUSE_MS = 150;
const SWEEP_END_PAUSE_MS = 900;

/** Undefined while the tab is between two pages. */
async function showsNow(
  tabId: number,
  wanted: { text?: string; selector?: string },
): Promise<boolean | undefined> {
  try {
    const page = await Page.of({ tabId });
    return (await page.askAll('shows', wanted)).some(({ value }) => value);
  } catch (error) {
    const betweenPages = /went away|still loading|was removed|No (?:document|frame) with/i.test(
      String(error),
    );
    if (betweenPages) return undefined;
    throw error;
  }
}

async function wholeText(page: Page): Promise<string> {
  return (await page.askAll('pageText'))
    .map(({ value }) => value)
    .filter(Boolean)
    .join('\n\n');
}

export async function readPage(params: UnknownRecord) {
  const selector = asString(params.waitForSelector);
  const { id } = await tabFor(params);
  if (selector) await poll(SELECTOR_WAIT_MS, () => showsNow(id, { selector }));
  const page = await Page.of({ tabId: id });
  const text = await wholeText(page);
  const shown = text.slice(0, asNumber(params.maxChars, 4000)).toWellFormed();
  return {
    ...aboutTab(page.tab),
    text: shown,
    chars: text.length,
    truncated: shown.length < text.length,
    morePages: await page.ask(page.top, 'morePages'),
  };
}

export async function stateOf(page: Page) {
  const answers = await page.askAll('describe', MAX_ELEMENTS);
  const found = answers.flatMap(({ frame, value }) =>
    value.elements.map((element) => (frame === page.top ? element : { ...element, frame: frame.label })),
  );
  const elements = preferInView(found, MAX_ELEMENTS, ({ inView }) => inView);
  return {
    ...aboutTab(page.tab),
    scroll: answers[0]?.value.scroll,
    attached: answers.flatMap(({ value }) => value.attached),
    version: Math.max(...answers.map(({ value }) => value.version)),
    elements,
    dropped: answers.reduce((sum, { value }) => sum + value.dropped, found.length - elements.length),
    morePages: await page.ask(page.top, 'morePages'),
  };
}

export async function pageState(params: UnknownRecord) {
  return stateOf(await Page.of(params));
}

export async function pageLinks(params: UnknownRecord) {
  const page = await Page.of(params);
  return { links: await page.ask(page.top, 'links', asNumber(params.max, 100)) };
}

export async function pageAttachments(params: UnknownRecord) {
  const page = await Page.of(params);
  return { attached: (await page.askAll('attachedFiles')).flatMap(({ value }) => value) };
}

export async function waitFor(params: UnknownRecord) {
  const wanted = { text: asString(params.text), selector: asString(params.selector) };
  const what = wanted.selector || wanted.text;
  if (!what) throw new Error('say what to wait for, as text or selector');
  const gone = params.gone === true;
  const timeoutMs = asNumber(params.timeoutMs, 10_000);
  const { id } = await tabFor(params);
  if (!(await poll(timeoutMs, async () => (await showsNow(id, wanted)) === !gone, WAIT_POLL_MS))) {
    const seconds = Math.round(timeoutMs / SECOND_MS);
    throw new Error(`timed out after ${seconds}s: "${what}" ${gone ? 'is still there' : 'did not appear'}`);
  }
  return gone ? { gone } : { found: what };
}

/** A long list drops the rows that have scrolled away, so each screen adds only the lines that are new. */
function collectLines(collected: string[], counts: Map<string, number>, text: string): void {
  const onScreen = new Map<string, number>();
  for (const line of text.split('\n').filter((words) => words.trim())) {
    const count = (onScreen.get(line) ?? 0) + 1;
    onScreen.set(line, count);
    if (count <= (counts.get(line) ?? 0)) continue;
    counts.set(line, count);
    collected.push(line);
  }
}

export async function sweep(params: UnknownRecord) {
  const [maxSteps, maxChars] = [asNumber(params.maxSteps, 40), asNumber(params.maxChars, 60_000)];
  const page = await Page.of(params);
  const scrollDown = async () => (await page.ask(page.top, 'scroll', { direction: 'down' })).moved;
  const unfold = async () => (params.expand === false ? 0 : page.ask(page.top, 'unfoldSections'));
  const { y: startedAt } = await page.ask(page.top, 'scrollPosition');
  let expanded = await unfold();
  await sleep(SWEEP_PAUSE_MS);
  const { height } = await page.ask(page.top, 'scrollPosition');
  await page.ask(page.top, 'scrollTo', 0);

  const lines: string[] = [];
  const counts = new Map<string, number>();
  let screens = 0;
  let stopped = '';
  while (!stopped) {
    await Promise.all([page.drawn(), sleep(SWEEP_PAUSE_MS)]);
    expanded += await unfold();
    collectLines(lines, counts, await wholeText(page));
    screens++;
    if (lines.join('\n').length >= maxChars) stopped = 'the character limit was reached';
    else if (screens >= maxSteps) stopped = 'the step limit was reached';
    else if (!(await poll(SWEEP_END_PAUSE_MS, scrollDown))) stopped = 'the end of the page was reached';
  }

  const grew = (await page.ask(page.top, 'scrollPosition')).height - height;
  const morePages = await page.ask(page.top, 'morePages');
  await page.ask(page.top, 'scrollTo', startedAt);
  const text = lines.join('\n').slice(0, maxChars).toWellFormed();
  return { ...aboutTab(page.tab), text, screens, chars: text.length, expanded, stopped, grew, morePages };
}
