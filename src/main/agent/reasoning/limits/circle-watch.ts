// Notices a run that goes in circles: back to the same answers and screens, or clicking to no effect. Going back is no
// circle where something new was read or done since, as in a comparison that returns to its list after each item.
import type { Point } from '../../../../shared/geometry/rect.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';

/** Two hashes that differ in no more bits than this are the same screen. */
const SAME_SCREEN_BITS = 4;
const MAX_SCREENS = 64;
/** Two clicks no further apart than this, in either direction, are on the same place. */
const SAME_PLACE_PX = 8;
const BYTES_PER_PIXEL = 4;

const POINTER_TOOLS = wordSet('cursor.click cursor.drag cursor.scroll cursor.hold cursor.release');
/** Looking at the same screen between two clicks does not end a streak of them. Anything else does: it may bring news. */
const NEUTRAL_TOOLS = wordSet(`
  screen.capture screen.state screen.selection page.state page.read page.screenshot
  wait note.write time.now cursor.move cursor.debug`);

/** What these answer, or that they were used, tells nothing new. Pictures are judged as screens. */
const BRINGS_NO_NEWS = wordSet(`
  wait note.write time.now cursor.move cursor.debug cursor.click cursor.drag cursor.scroll cursor.hold cursor.release
  screen.capture page.screenshot`);

/** How often the run came to a place since it last met something new. */
interface Visits {
  times: number;
  /** `news` at the latest. */
  at: number;
}

/** An exact press: how often it was made since the run last met new words, and in all. */
interface Presses extends Visits {
  total: number;
}

/** A page with a clock changes after each press. A stepper, such as one for guests, changes nothing but a number either. */
const MAX_PRESSES_WITHOUT_WORDS = 20;
/** This one never begins anew. It leaves room for "Next" on fifty pages. */
const MAX_PRESSES = 60;

export interface CircleWatch {
  /** How often the run has met something that it had not seen before. */
  news: number;
  /** By a call together with its answer. */
  answers: Map<string, Visits>;
  /** By a call alone, what it answered last. */
  latest: Map<string, Visits>;
  /** The same without numbers, for whatever has been met. */
  words: Set<string>;
  presses: Map<string, Presses>;
  /** Oldest first. */
  screens: ({ hash: string } & Visits)[];
  /** The screen that was counted last. */
  last: string | null;
  cursorStreak: number;
  /** The places clicked in this streak. */
  clicked: Point[];
}

export function newCircleWatch(): CircleWatch {
  return {
    news: 0,
    answers: new Map(),
    latest: new Map(),
    words: new Set(),
    presses: new Map(),
    screens: [],
    last: null,
    cursorStreak: 0,
    clicked: [],
  };
}

const timesSinceNews = ({ news }: CircleWatch, visits: Visits) => (visits.at < news ? 1 : visits.times);

function comeBack(watch: CircleWatch, visits: Visits): number {
  visits.times = timesSinceNews(watch, visits) + 1;
  visits.at = watch.news;
  return visits.times;
}

/** `signature` names the exact call, or whatever else was read. `words` is the answer without its numbers. */
export function noteAnswer(
  watch: CircleWatch,
  signature: string,
  answer: string,
  { tool, ok, words = answer }: { tool: string; ok: boolean; words?: string },
): void {
  if (ok && !BRINGS_NO_NEWS.has(tool)) watch.words.add(`${signature}\n${words}`);
  const key = `${signature}\n${answer}`;
  const known = watch.answers.get(key);
  if (known) comeBack(watch, known);
  else if (ok && !BRINGS_NO_NEWS.has(tool)) watch.news++;
  const visits = known ?? { times: 1, at: watch.news };
  watch.answers.set(key, visits);
  watch.latest.set(signature, visits);
}

export function notePress(watch: CircleWatch, signature: string): void {
  const { times, at, total } = watch.presses.get(signature) ?? { times: 0, at: 0, total: 0 };
  const { size } = watch.words;
  watch.presses.set(signature, { times: at < size ? 1 : times + 1, at: size, total: total + 1 });
}

/** How often this exact press was made, once that is too often. */
export function pressedInVain(watch: CircleWatch, signature: string): number | null {
  const { times, at, total } = watch.presses.get(signature) ?? { times: 0, at: 0, total: 0 };
  if (total >= MAX_PRESSES) return total;
  return at === watch.words.size && times >= MAX_PRESSES_WITHOUT_WORDS ? times : null;
}

/** How often in a row this exact call gave the same answer, with nothing new in between. */
export function timesAnswered(watch: CircleWatch, signature: string): number {
  const visits = watch.latest.get(signature);
  return visits ? timesSinceNews(watch, visits) : 0;
}

export function mostRepeats(watch: CircleWatch): number {
  return Math.max(1, ...Array.from(watch.answers.values(), (visits) => timesSinceNews(watch, visits)));
}

/** Counts from now on. */
export function forgetRepeats(watch: CircleWatch): void {
  watch.news++;
}

/** One bit for each pair of neighbours in a small blue-green-red-alpha bitmap; empty when there are too few bytes. */
export function differenceHash(pixels: ArrayLike<number>, width = 9, height = 8): string {
  if (pixels.length < width * height * BYTES_PER_PIXEL) return '';
  const brightness = (pixel: number) => {
    const at = pixel * BYTES_PER_PIXEL;
    return 0.114 * (pixels[at] ?? 0) + 0.587 * (pixels[at + 1] ?? 0) + 0.299 * (pixels[at + 2] ?? 0);
  };
  let bits = '';
  for (let y = 0; y < height; y++) {
    for (let x = 0; x < width - 1; x++)
      bits += brightness(y * width + x) > brightness(y * width + x + 1) ? '1' : '0';
  }
  return bits.replace(/.{1,4}/g, (digit) => parseInt(digit.padEnd(4, '0'), 2).toString(16));
}

function hammingHex(first: string, second: string): number {
  if (first.length !== second.length) return Infinity;
  let distance = 0;
  for (let at = 0; at < first.length; at++) {
    const differing = parseInt(first.charAt(at), 16) ^ parseInt(second.charAt(at), 16);
    distance += differing.toString(2).replaceAll('0', '').length;
  }
  return distance;
}

const sameScreen = (first: string, second: string) => hammingHex(first, second) <= SAME_SCREEN_BITS;

/** Counts a visit and gives the screen's visits so far. Staying on a screen is no visit: that gives 0. */
export function noteScreen(watch: CircleWatch, hash: string): number {
  if (!hash || (watch.last !== null && sameScreen(watch.last, hash))) return 0;
  watch.last = hash;
  const known = watch.screens.find((screen) => sameScreen(screen.hash, hash));
  if (known) return comeBack(watch, known);
  watch.news++;
  watch.cursorStreak = 0;
  watch.screens.push({ hash, times: 1, at: watch.news });
  if (watch.screens.length > MAX_SCREENS) watch.screens.shift();
  return 1;
}

function isSamePlace(first: Point, second: Point): boolean {
  return Math.max(Math.abs(first.x - second.x), Math.abs(first.y - second.y)) <= SAME_PLACE_PX;
}

/** A click that changed the screen, in a place not yet clicked, does its part of a form and does not count. */
export function noteStep(watch: CircleWatch, tool: string, click?: Point & { changed: boolean }): void {
  if (!POINTER_TOOLS.has(tool)) {
    if (!NEUTRAL_TOOLS.has(tool)) Object.assign(watch, { cursorStreak: 0, clicked: [] });
    return;
  }
  const isNewPlace = click && !watch.clicked.some((place) => isSamePlace(place, click));
  if (isNewPlace) watch.clicked.push({ x: click.x, y: click.y });
  if (!isNewPlace || !click.changed) watch.cursorStreak++;
}

export function noteProgress(watch: CircleWatch): void {
  watch.words.add(`progress ${watch.news}`);
  Object.assign(watch, { news: watch.news + 1, screens: [], last: null, cursorStreak: 0, clicked: [] });
}

export function mostRevisits(watch: CircleWatch): number {
  return Math.max(0, ...watch.screens.map((screen) => timesSinceNews(watch, screen)));
}
