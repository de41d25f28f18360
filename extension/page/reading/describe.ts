// The numbered list of a page's controls, and the same numbers drawn on the page for a picture.
import { isSearch, messageBoxAmong, visibleControls } from '../elements/controls.ts';
import { cutWithEllipsis } from '../../../src/shared/text/cut.ts';
import { faceOf, lineage, selectAll, sightOf, squeeze } from '../elements/dom.ts';
import { textOf } from '../elements/drawn-text.ts';
import { type AttachedFile, attachedFiles } from '../acting/files.ts';
import { seenFirst, type Sight } from '../elements/sight.ts';
import {
  isChecked,
  isDisabled,
  isNativeField,
  nameOf,
  shownNameOf,
  roleOf,
  shortText,
  takesText,
  writtenAs,
} from '../elements/naming.ts';
import { elementOf, refFor } from '../elements/refs.ts';
import { scrollPosition } from '../acting/scrolling.ts';
import { readFrom } from './text.ts';

const CONTEXT_LEVELS = 6;
const STARTS_A_CHAT = /^new (?:message|chat)|^compose|رسالة جديدة|محادثة جديدة/i;
/** The answer to a press is mostly shorter, and then needs no reading of the page. */
const MAX_NEWS_CHARS = 1000;
const MAX_ADDRESS_CHARS = 120;
const MARKS_STAY_MS = 15_000;
const MARK_STYLE =
  'position:fixed;padding:0 3px;border-radius:3px;background:#ff4f8b;color:#1d2023;font:bold 12px/14px sans-serif';

interface PageElement {
  ref: number;
  role: string;
  name: string;
  sight: Sight;
  inView: boolean;
  frame?: string;
  disabled?: true;
  checked?: true;
  messageBox?: true;
  /** On a control that could be taken for the message box. */
  extra?: string;
  /** What tells it from others of the same name. */
  context?: string;
  /** Where a link leads, from the root of this site or in full. */
  leadsTo?: string;
  /** An example of the form that a date field's value has to be in. */
  writtenAs?: string;
}

export interface Description {
  scroll: { y: number; height: number };
  attached: AttachedFile[];
  /** Rises whenever the page's text or a field's value has changed, also from one page to the next. */
  version: number;
  /** What there is to read since the last look, and at the first one the page's beginning. */
  news: string;
  elements: PageElement[];
  dropped: number;
}

let marks: HTMLElement | undefined;
let content = '';
let version = 0;
let readLines: ReadonlySet<string> = new Set();

function contentVersion(words: string): number {
  const values = selectAll('input, textarea, select')
    .filter(isNativeField)
    .map((field) => [field.value, isChecked(field)]);
  const now = JSON.stringify([words, values]);
  if (now !== content) version = Math.max(version + 1, Date.now());
  content = now;
  return version;
}

/** The lines that were not there at the last look, but for those that only name a control. */
function newWords(words: string, names: readonly string[]): string {
  const lines = words.split('\n').map(squeeze).filter(Boolean);
  const known = readLines.union(new Set(names));
  readLines = new Set(lines);
  return cutWithEllipsis(lines.filter((line) => !known.has(line)).join(' / '), MAX_NEWS_CHARS);
}

function addressOf(element: Element): string | undefined {
  if (!(element instanceof HTMLAnchorElement) || !element.protocol.startsWith('http')) return undefined;
  const { host, pathname, search, href } = element;
  const address = host === location.host ? pathname + search : href;
  const staysHere = address === location.pathname + location.search;
  return staysHere || address.length > MAX_ADDRESS_CHARS ? undefined : address;
}

/**
 * What tells an element from its namesakes, if it has any: the words of the largest part of the page that holds it alone,
 * such as the post that a comment is for. Where all stand in one part, the nearest words that are not its own.
 */
function contextOf(element: Element, holders?: ReadonlyMap<Element, number>): string | undefined {
  if (!holders) return undefined;
  const own = textOf(element);
  const wordsIn = (outer: Element | undefined) => textOf(outer).replace(own, '').trim();
  const around = [...lineage(element)].slice(1);
  const alone = wordsIn(around.findLast((outer) => holders.get(outer) === 1));
  const words = alone || around.slice(0, CONTEXT_LEVELS).map(wordsIn).find(Boolean);
  return words && shortText(words);
}

/** In how many of the elements' lineages each part of the page stands. */
function holdersOf(elements: readonly Element[]): ReadonlyMap<Element, number> {
  const holders = new Map<Element, number>();
  for (const outer of elements.flatMap((element) => [...lineage(element)]))
    holders.set(outer, (holders.get(outer) ?? 0) + 1);
  return holders;
}

function couldPassForMessageBox(element: Element): boolean {
  return takesText(element) ? isSearch(element) : STARTS_A_CHAT.test(nameOf(element));
}

export function describe(limit: number): Description {
  const controls = visibleControls().map((element) => ({ element, sight: sightOf(element) }));
  const messageBox = messageBoxAmong(controls.map(({ element }) => element));
  const named = seenFirst(controls, limit).map(({ element, sight }) => ({
    element,
    sight,
    role: roleOf(element),
    name: shownNameOf(element),
  }));
  const identity = ({ role, name }: { role: string; name: string }) => `${role} ${name.toLowerCase()}`;
  const holders = new Map(
    [...Map.groupBy(named, identity)].map(([name, alike]) => [
      name,
      alike.length > 1 ? holdersOf(alike.map(({ element }) => element)) : undefined,
    ]),
  );
  const elements = named.map(({ element, ...seen }): PageElement => ({
    ref: refFor(element),
    ...seen,
    inView: seen.sight !== 'away',
    disabled: isDisabled(element) || undefined,
    checked: isChecked(element) || undefined,
    messageBox: element === messageBox || undefined,
    extra: messageBox && element !== messageBox && couldPassForMessageBox(element) ? 'a' : undefined,
    context: contextOf(element, holders.get(identity(seen))),
    leadsTo: addressOf(element),
    writtenAs: writtenAs(element),
  }));
  const { text, above } = readFrom('');
  return {
    scroll: scrollPosition(),
    attached: attachedFiles(),
    version: contentVersion(text + above),
    news: newWords(
      `${text}\n${above}`,
      named.map(({ name }) => name),
    ),
    elements,
    dropped: controls.length - elements.length,
  };
}

export function clearMarks(): void {
  marks?.remove();
}

export function drawMarks(refs: number[]): void {
  clearMarks();
  const layer = document.createElement('div');
  // A popover lies above everything, open dialogs too.
  layer.popover = 'manual';
  layer.style.cssText = 'all:initial;position:fixed;pointer-events:none';
  for (const ref of refs) {
    const element = elementOf(ref);
    if (!element) continue;
    const { left, top } = faceOf(element).getBoundingClientRect();
    const mark = layer.appendChild(document.createElement('span'));
    mark.textContent = String(ref);
    mark.style.cssText = `${MARK_STYLE};left:${Math.max(0, left - 6)}px;top:${Math.max(0, top - 8)}px`;
  }
  marks = document.documentElement.appendChild(layer);
  layer.showPopover();
  setTimeout(() => layer.remove(), MARKS_STAY_MS);
}
