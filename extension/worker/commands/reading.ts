// Commands that only look at a page.
import { asNumber, asString, type UnknownRecord } from '../../../src/shared/basics/records.ts';
import { SECOND_MS, sleep } from '../../../src/shared/basics/time.ts';
import { seenFirst, type Sight } from '../../page/elements/sight.ts';
import type { ReadText } from '../../page/reading/text.ts';
import { type Frame, Page } from '../frames.ts';
import { aboutTab, poll, tabFor } from '../tabs.ts';

/** About as many as fit into what the model is shown. */
const MAX_ELEMENTS = 100;
const ABOVE = '--- above this on the page:';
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

/** The page as one reads it: its own words from where they begin, then its frames, and last what stands above. */
async function readAll(page: Page, selector = ''): Promise<ReadText> {
  const parts = (await page.askAll('readFrom', selector)).map(({ value }) => value);
  const joined = (texts: string[]) => texts.filter(Boolean).join('\n\n');
  return { text: joined(parts.map(({ text }) => text)), above: joined(parts.map(({ above }) => above)) };
}

const inOne = ({ text, above }: ReadText) => (above ? `${text}\n\n${ABOVE}\n\n${above}` : text);

export async function readPage(params: UnknownRecord) {
  const selector = asString(params.waitForSelector);
  const { id } = await tabFor(params);
  if (selector) await poll(SELECTOR_WAIT_MS, () => showsNow(id, { selector }));
  const page = await Page.of({ tabId: id });
  const read = await readAll(page, selector);
  const text = inOne(read);
  const shown = text.slice(0, asNumber(params.maxChars, 4000)).toWellFormed();
  return {
    ...aboutTab(page.tab),
    text: shown,
    chars: text.length,
    /** Without what stands above the headline. */
    mainChars: read.text.length,
    truncated: shown.length < text.length,
    morePages: await page.ask(page.top, 'morePages'),
  };
}

/** A frame is seen only as far as the page around it shows it. */
async function sightWithin(page: Page, { path }: Frame): Promise<Sight> {
  const around = page.frames.find(
    (frame) => path.length > 0 && frame.path.join() === path.slice(0, -1).join(),
  );
  return around ? page.ask(around, 'frameSight', path.at(-1) ?? 0) : 'inView';
}

export async function stateOf(page: Page) {
  const answers = await page.askAll('describe', MAX_ELEMENTS);
  const found = [];
  const news = [];
  for (const { frame, value } of answers) {
    const around = await sightWithin(page, frame);
    if (around !== 'away') news.push(value.news);
    for (const element of value.elements) {
      const sight = element.inView && around !== 'inView' ? around : element.sight;
      found.push({
        ...element,
        sight,
        inView: sight !== 'away',
        frame: frame === page.top ? undefined : frame.label,
      });
    }
  }
  const elements = seenFirst(found, MAX_ELEMENTS);
  return {
    ...aboutTab(page.tab),
    scroll: answers[0]?.value.scroll,
    attached: answers.flatMap(({ value }) => value.attached),
    version: Math.max(...answers.map(({ value }) => value.version)),
    news: news.filter(Boolean).join(' / '),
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
class Collected {
  readonly #lines: string[] = [];
  readonly #counts = new Map<string, number>();

  add(text: string): void {
    const onScreen = new Map<string, number>();
    for (const line of text.split('\n').filter((words) => words.trim())) {
      const count = (onScreen.get(line) ?? 0) + 1;
      onScreen.set(line, count);
      if (count <= (this.#counts.get(line) ?? 0)) continue;
      this.#counts.set(line, count);
      this.#lines.push(line);
    }
  }

  get text(): string {
    return this.#lines.join('\n');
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

  const [collected, above] = [new Collected(), new Collected()];
  const textSoFar = () => inOne({ text: collected.text, above: above.text });
  let screens = 0;
  let stopped = '';
  while (!stopped) {
    await Promise.all([page.drawn(), sleep(SWEEP_PAUSE_MS)]);
    expanded += await unfold();
    const onScreen = await readAll(page);
    collected.add(onScreen.text);
    above.add(onScreen.above);
    screens++;
    if (textSoFar().length >= maxChars) stopped = 'the character limit was reached';
    else if (screens >= maxSteps) stopped = 'the step limit was reached';
    else if (!(await poll(SWEEP_END_PAUSE_MS, scrollDown))) stopped = 'the end of the page was reached';
  }

  const grew = (await page.ask(page.top, 'scrollPosition')).height - height;
  const morePages = await page.ask(page.top, 'morePages');
  await page.ask(page.top, 'scrollTo', startedAt);
  const text = textSoFar().slice(0, maxChars).toWellFormed();
  return { ...aboutTab(page.tab), text, screens, chars: text.length, expanded, stopped, grew, morePages };
}
