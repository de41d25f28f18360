// Keeps Google Meet's captions as they are written, from the first request on. Meet itself drops them after seconds.
import { squeeze } from '../elements/dom.ts';
import { findAll, findShown } from '../elements/known-elements.ts';
import { MEET } from './meet-elements.ts';

/** An hour of lively talk. */
const MOST_KEPT = 2000;
const MOST_ANSWERED = 500;
/** Of a long line Meet drops the beginning. What is left is found in the old text by its first characters. */
const OVERLAP_CHARS = 20;
const SPEAKING_MS = 3000;
const SELF = /^(?:you|أنت)$/i;

interface CaptionLine {
  id: number;
  speaker: string;
  /** The user's own line. */
  self: boolean;
  text: string;
  /** When it appeared, and when it last changed, in ms of the wall clock. */
  first: number;
  last: number;
  /** Rises with every change of any line. */
  change: number;
}

let lines: CaptionLine[] = [];
const lineIn = new WeakMap<Element, CaptionLine>();
let region: Element | undefined;
let isWatching = false;
/** Ids and changes are counted on from the time, so that they go on rising when the page is loaded again. */
let counter = 0;

/** A line is its speaker's picture and name, and beside them the words. */
function readBlock(
  picture: Element,
  within: Element,
): { block: Element; speaker: string; text: string } | null {
  let header: Element | null = picture;
  while (header && header !== within && !squeeze(header.textContent)) header = header.parentElement;
  const speaker = squeeze(header?.textContent);
  let block = header;
  while (block && block !== within && squeeze(block.textContent) === speaker) block = block.parentElement;
  if (!header || !block || block === within || block.querySelectorAll('img').length > 1) return null;
  const words = Array.from(block.childNodes).filter((node) => !node.contains(header));
  return { block, speaker, text: squeeze(words.map((node) => node.textContent).join(' ')) };
}

function grownText(before: string, now: string): string {
  const kept = now.length >= OVERLAP_CHARS ? before.indexOf(now.slice(0, OVERLAP_CHARS)) : -1;
  return kept > 0 ? before.slice(0, kept) + now : now;
}

function note(block: Element, speaker: string, text: string): void {
  const now = Date.now();
  const last = lines.at(-1);
  // Meet may draw a line anew while it grows.
  const redrawn = last?.speaker === speaker && text.startsWith(last.text) ? last : undefined;
  let line = lineIn.get(block) ?? redrawn;
  if (line?.speaker !== speaker) {
    line = { id: ++counter, speaker, self: SELF.test(speaker), text: '', first: now, last: now, change: 0 };
    lines = [...lines, line].slice(-MOST_KEPT);
  }
  lineIn.set(block, line);
  const whole = grownText(line.text, text);
  if (whole === line.text) return;
  Object.assign(line, { text: whole, last: now, change: ++counter });
}

function readCaptions(): void {
  for (const picture of region?.querySelectorAll('img') ?? []) {
    const found = region && readBlock(picture, region);
    if (found?.speaker && found.text) note(found.block, found.speaker, found.text);
  }
}

const growth = new MutationObserver(readCaptions);

/** They come and go with the captions button. */
function followRegion(): void {
  if (region?.isConnected) return;
  growth.disconnect();
  region = findAll(MEET.captions)[0];
  if (region) growth.observe(region, { childList: true, characterData: true, subtree: true });
  readCaptions();
}

function watch(after: number): void {
  counter = Math.max(counter, after, isWatching ? 0 : Date.now());
  if (!isWatching)
    new MutationObserver(followRegion).observe(document.body, { childList: true, subtree: true });
  isWatching = true;
  followRegion();
}

/** What was written or changed since the cursor of an earlier answer. */
export function meetCaptions(after: number) {
  watch(after);
  const entries = lines
    .filter(({ change }) => change > after)
    .sort((one, other) => one.change - other.change)
    .slice(0, MOST_ANSWERED);
  return {
    on: region?.isConnected === true || findShown(MEET.captionsOff) !== undefined,
    cursor: entries.at(-1)?.change ?? after,
    entries: entries.map(({ change: _, ...entry }) => entry),
  };
}

/** Whoever the captions show as speaking right now. */
export function captionedSpeaker(): string | null {
  watch(0);
  const [latest] = lines.toSorted((one, other) => other.last - one.last);
  return latest && !latest.self && Date.now() - latest.last < SPEAKING_MS ? latest.speaker : null;
}
