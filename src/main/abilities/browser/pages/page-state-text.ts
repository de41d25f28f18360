// A page's controls as the model reads them. The run loop parses these lines back, so their forms are fixed.
import {
  asList,
  asNumber,
  asRecord,
  asString,
  isRecord,
  toText,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { MAX_OBSERVATION } from '../../../agent/tools/observation.ts';

const NOTHING_LISTED = '(nothing clickable found — the page may still be loading)';
/** A page that says something has loaded. */
const ONLY_WORDS = '(nothing clickable found)';
/** For the line that says how many controls are missing. */
const DROPPED_CHARS = 160;
const DUPLICATES =
  'Several controls here share a name, so the words after — in: are the only thing telling them apart. Click by ref, never by text: text picks the first match.';

const originOf = ({ url }: UnknownRecord) => URL.parse(asString(url))?.origin ?? 'this site';

export function addressLines({ url, title }: UnknownRecord): string[] {
  return [`url: ${asString(url, '?')}`, `title: ${asString(title, '?')}`];
}

/** A list may go on on other pages, and the end of this one is then not its end. */
export function morePagesLines({ morePages }: UnknownRecord): string[] {
  const pages = asList(morePages).map(asRecord);
  if (pages.length === 0) return [];
  const listed = pages.map(({ name, url }) => `"${asString(name)}" ${asString(url)}`).join(', ');
  return [
    `MORE PAGES besides this one: ${listed}. Read them too where the answer could be there; tabs.open with "active": false leaves the person's own tab as it is.`,
  ];
}

export function renderAttached(files: unknown): string[] {
  return asList(files)
    .map(asRecord)
    .map(({ name, bytes, from }) => {
      const size = asNumber(bytes) > 0 ? `, ${Math.round(asNumber(bytes) / 1000)} kB` : '';
      const where = from === 'input' ? 'staged in a file field' : 'shown as a preview';
      return `attached: ${JSON.stringify(asString(name))}${size} — ${where}`;
    });
}

function hasDuplicates(elements: readonly UnknownRecord[]): boolean {
  const identities = elements.map(({ role, name }) => `${asString(role)} ${asString(name).toLowerCase()}`);
  return new Set(identities).size < identities.length;
}

function elementLine(element: UnknownRecord): string {
  const role = asString(element.role);
  const extra = asString(element.extra);
  const flags = [
    element.disabled && 'disabled',
    element.checked && 'checked',
    element.inView === false && 'offscreen',
    element.messageBox && 'message box',
    element.writtenAs && `written as ${asString(element.writtenAs)}`,
    extra && `${extra} ${/text|search/.test(role) ? 'search' : 'button'}, not the message box`,
  ].filter(Boolean);
  const flagged = flags.length > 0 ? ` (${flags.join(', ')})` : '';
  const context = element.context ? ` — in: ${JSON.stringify(element.context)}` : '';
  return `[${toText(element.ref)}] ${role} "${asString(element.name)}"${flagged}${context}`;
}

const addressOf = ({ leadsTo }: UnknownRecord) => (leadsTo ? ` → ${asString(leadsTo)}` : '');

/**
 * As many controls as fit, each under the frame that it is in. Where a link leads is said of those in view, and of the
 * others as far as there is room left.
 */
function elementLines(elements: readonly UnknownRecord[], room: number): { lines: string[]; listed: number } {
  const hasFrames = elements.some(({ frame }) => frame);
  const lines: string[] = [];
  const later: { at: number; address: string }[] = [];
  let [listed, left, frame] = [0, room, hasFrames ? null : ''];
  for (const element of elements) {
    const own = asString(element.frame);
    const header = own ? `--- inside an embedded frame: ${own}` : '--- the page itself';
    const address = addressOf(element);
    const line = elementLine(element) + (element.inView === false ? '' : address);
    const added = [...(own === frame ? [] : [header]), line];
    const length = added.join('\n').length + 1;
    if (length > left) break;
    left -= length;
    lines.push(...added);
    if (element.inView === false) later.push({ at: lines.length - 1, address });
    frame = own;
    listed++;
  }
  for (const { at, address } of later) {
    left -= address.length;
    if (left < 0) break;
    lines[at] += address;
  }
  return { lines, listed };
}

const leadsWithinSite = ({ leadsTo }: UnknownRecord) => asString(leadsTo).startsWith('/');

/** The hints come before the list, which is cut where it gets too long. */
export function renderPageState(answer: unknown): string {
  const state = asRecord(answer);
  const elements = asList(state.elements).map(asRecord);
  const head = addressLines(state);
  if (isRecord(state.scroll))
    head.push(`scrolled to ${asNumber(state.scroll.y)} of ${asNumber(state.scroll.height)}px`);
  if (asNumber(state.version) > 0) head.push(`version: ${asNumber(state.version)}`);
  head.push(...morePagesLines(state), ...renderAttached(state.attached));
  if (state.news) head.push(`new to read: ${JSON.stringify(state.news)}`);

  const hints = [
    hasDuplicates(elements) && DUPLICATES,
    elements.some(leadsWithinSite) && `An address that begins with / is on ${originOf(state)}.`,
  ].filter(Boolean);
  const room = MAX_OBSERVATION - [...head, ...hints].join('\n').length - DROPPED_CHARS;
  const { lines, listed } = elementLines(elements, room);
  const dropped = asNumber(state.dropped) + elements.length - listed;
  if (dropped > 0) {
    head.push(
      `(${counted(dropped, 'more control')} on this page were not listed — scroll to what you are looking for, or use page.form if it is a form)`,
    );
  }
  return [
    ...head,
    ...hints,
    ...(elements.length > 0 ? lines : [state.news ? ONLY_WORDS : NOTHING_LISTED]),
  ].join('\n');
}
