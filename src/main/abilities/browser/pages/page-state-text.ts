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
import { clip } from '../../../agent/tools/observation.ts';

const NOTHING_LISTED = '(nothing clickable found — the page may still be loading)';
const DUPLICATES =
  'Several controls here share a name, so the words after — in: are the only thing telling them apart. Click by ref, never by text: text picks the first match.';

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
    extra && `${extra} ${/text|search/.test(role) ? 'search' : 'button'}, not the message box`,
  ].filter(Boolean);
  const flagged = flags.length > 0 ? ` (${flags.join(', ')})` : '';
  const context = element.context ? ` — in: ${JSON.stringify(element.context)}` : '';
  return `[${toText(element.ref)}] ${role} "${asString(element.name)}"${flagged}${context}`;
}

function elementLines(elements: readonly UnknownRecord[]): string[] {
  const frames = elements.map(({ frame }) => asString(frame));
  const hasFrames = frames.some(Boolean);
  return elements.flatMap((element, index) => {
    const frame = frames[index];
    if (!hasFrames || frame === frames[index - 1]) return [elementLine(element)];
    return [frame ? `--- inside an embedded frame: ${frame}` : '--- the page itself', elementLine(element)];
  });
}

export function renderPageState(answer: unknown): string {
  const state = asRecord(answer);
  const elements = asList(state.elements).map(asRecord);
  const dropped = asNumber(state.dropped);
  const lines = addressLines(state);
  if (isRecord(state.scroll))
    lines.push(`scrolled to ${asNumber(state.scroll.y)} of ${asNumber(state.scroll.height)}px`);
  if (asNumber(state.version) > 0) lines.push(`version: ${asNumber(state.version)}`);
  lines.push(...morePagesLines(state), ...renderAttached(state.attached), ...elementLines(elements));
  if (elements.length === 0) lines.push(NOTHING_LISTED);
  if (dropped > 0) {
    lines.push(
      `(${counted(dropped, 'more control')} on this page were not listed — scroll to what you are looking for, or use page.form if it is a form)`,
    );
  }
  if (hasDuplicates(elements)) lines.push(DUPLICATES);
  return clip(lines.join('\n'));
}
