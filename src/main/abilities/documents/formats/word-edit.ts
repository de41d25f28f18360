// Changes a Word document's own file. All else stays as it is written, and so the document looks as it did.
import { sum } from '../../../../shared/basics/numbers.ts';
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import { escapeRegExp } from '../../../../shared/text/strings.ts';
import { findPart } from '../../../core/archive/read-zip.ts';
import type { ArchivePart } from '../../../core/archive/zip-format.ts';
import { writeArchive } from '../../../core/archive/zip.ts';
import { partText, wholeArchive, withPartChanged } from './document-package.ts';
import { changesBetween } from './word-changes.ts';
import { runsFromRight, turned } from './word-direction.ts';
import { COPY, withoutLeftovers } from './word-leftovers.ts';
import { cellAt, type TableCell } from './word-places.ts';
import { withNumbersFollowed } from './word-references.ts';
import { attribute, decodeEntities, type Span, spliced, tagsOf } from './xml.ts';

export const MAIN_TEXT = 'word/document.xml';
/** The main text, and what stands around it. */
export const TEXTS = /^word\/(?:document|header\d*|footer\d*|footnotes|endnotes)\.xml$/;
const PROTECTED = /<w:documentProtection\s[^<>]*w:enforcement="(?:1|true|on)"/;
/** What they are in a search. A break of the page or column is found by no text. */
const BREAKS: Record<string, string> = { 'w:tab': '\t', 'w:br': '\n', 'w:cr': '\n' };
const FIELD_EDGES: Record<string, number> = { begin: 1, end: -1, open: 1, close: -1 };
const OTHER_BREAK = '\0';

export interface TextToReplace {
  find: string;
  replace: string;
  /** Left out, the text is found as it is written, and in other letters only where it is nowhere so. */
  matchCase?: boolean;
  /** The only place to change. Left out, all are. */
  cell?: TableCell;
}

/** What one `w:t` or break holds, and where that element stands. */
interface Piece {
  /** Which of the paragraph's fields it is in: they show what Word works out by itself, such as the number of a clause. */
  field?: number;
  start: number;
  end: number;
  text: string;
  /** Where its paragraph begins. */
  paragraph: number;
}

interface Paragraph {
  start: number;
  end: number;
  pieces: Piece[];
  isCopy: boolean;
}

/** Word writes a sentence in many pieces. A paragraph can lie in another one, in a text box. */
export function paragraphsOf(xml: string): Paragraph[] {
  const all: Paragraph[] = [];
  const open: Paragraph[] = [];
  let isCopy = false;
  let isInLook = false;
  let opened = { start: 0, end: 0 };
  let fields = 0;
  let field = 0;
  for (const tag of tagsOf(xml)) {
    const { name, kind, start, end } = tag;
    if (name === COPY) isCopy = kind === 'open';
    // It names the places of tabs.
    else if (name === 'w:pPr') isInLook = kind === 'open';
    else if (name === 'w:fldChar' || (name === 'w:fldSimple' && kind !== 'empty')) {
      const edge = FIELD_EDGES[attribute(tag, 'w:fldCharType') || kind] ?? 0;
      if (edge > 0 && fields === 0) field++;
      fields += edge;
    } else if (name === 'w:p' && kind === 'open') open.push({ start, end, pieces: [], isCopy });
    else if (name === 'w:p' && kind === 'close')
      all.push(...open.splice(-1).map((each) => ({ ...each, end })));
    else if (name === 'w:t' && kind === 'open') opened = tag;
    else if (name === 'w:t' && kind === 'close') {
      const text = decodeEntities(xml.slice(opened.end, start));
      const around = open.at(-1);
      around?.pieces.push({
        start: opened.start,
        end,
        text,
        paragraph: around.start,
        ...(fields > 0 && { field }),
      });
    } else if (BREAKS[name] && !isInLook && kind !== 'close') {
      const around = open.at(-1);
      const text = attribute(tag, 'w:type') ? OTHER_BREAK : BREAKS[name];
      around?.pieces.push({ start, end, text, paragraph: around.start });
    }
  }
  return all;
}

/** As Word compares texts in a search: a plain quote also finds a curly one. A space also finds tabs, which are read as one, and a line is found without those that it begins with. */
export function patternFor({ find, matchCase }: Pick<TextToReplace, 'find' | 'matchCase'>): RegExp {
  const source = escapeRegExp(find)
    .replace(/['‘’]/g, "['‘’]")
    .replace(/["“”]/g, '["“”]')
    .replace(/[ \u00A0]/g, '(?:[ \u00A0\u202F]|\\t+)')
    .replace(/\r?\n/g, String.raw`[ \t\u00A0]*\n[ \t\u00A0]*`);
  return new RegExp(source, matchCase ? 'gu' : 'giu');
}

/** Lines that began with a tab go on doing so. */
function withTabsOf(old: string, replacement: string): string {
  const [, tabs = ''] = /\n([ \t\u00A0]+)/.exec(old) ?? [];
  return replacement.replace(/\r?\n(?![ \t\r\n])/g, `\n${tabs}`);
}

/** A new word stands where the old one began, and looks like that. Words that stay are left alone. */
function replaceIn({ pieces }: Paragraph, pattern: RegExp, replacement: string) {
  const whole = pieces.map(({ text }) => text).join('');
  const found = [...whole.matchAll(pattern)];
  const hits = found.flatMap(({ 0: old, index }) =>
    changesBetween(old, withTabsOf(old, replacement)).map(({ from, to, text }) => ({
      from: index + from,
      to: index + to,
      text,
    })),
  );
  let passed = 0;
  const changed = pieces.flatMap((piece) => {
    const start = passed;
    const end = (passed += piece.text.length);
    const own = hits.filter(({ from, to }) => from < end && to > start);
    if (own.length === 0) return [];
    let text = '';
    let at = start;
    for (const { from, to, text: news } of own) {
      text += whole.slice(at, Math.max(at, from)) + (from >= start ? news : '');
      at = Math.min(end, to);
    }
    return { ...piece, text: text + whole.slice(at, end) };
  });
  return { count: found.length, changed };
}

export const asXml = (text: string) =>
  text
    .split(/(\r?\n|\v|\t)/)
    .map((each, index) => {
      if (index % 2 === 1) return each === '\t' ? '<w:tab/>' : '<w:br/>';
      return each && `<w:t xml:space="preserve">${escapeXml(each)}</w:t>`;
    })
    .join('');

const RUN_START = /<w:r(?:\s[^<>]*)?>(?:(?!<w:r[\s>]).)*$/s;
const PROPERTIES = /^<w:p(?:\s[^<>]*)?>(<w:pPr>.*?<\/w:pPr>)/s;
/** Whatever holds runs of a paragraph, such as a link, cannot hold a second paragraph. */
const HOLDS_RUNS = /<(\/?)w:(?:hyperlink|ins|del|smartTag|sdt|fldSimple)\b[^<>]*(?<!\/)>/g;
/** A new section, a new page and a tracked change belong to one paragraph alone. */
export const OF_ITS_PLACE =
  /<w:(sectPr|pPrChange|rPrChange)\b[^]*?<\/w:\1>|<w:(?:ins|del|pageBreakBefore)\b[^<>]*\/>/g;

/** Behind a blank line a new paragraph begins, with the look of the one that the text stands in. */
function newText(text: string, xml: string, { start, paragraph }: Piece): string {
  const before = xml.slice(paragraph, start);
  const run = RUN_START.exec(before)?.[0] ?? '';
  const open = [...before.slice(0, before.length - run.length).matchAll(HOLDS_RUNS)].map(([, slash]) =>
    slash ? -1 : 1,
  );
  if (!run || sum(open) !== 0) return asXml(text);
  const properties = PROPERTIES.exec(before.replace(OF_ITS_PLACE, ''))?.[1] ?? '';
  const letters = /<w:rPr>.*?<\/w:rPr>/s.exec(run.replace(OF_ITS_PLACE, ''))?.[0] ?? '';
  return text
    .split(/(?:\r?\n){2,}/)
    .map(asXml)
    .join(`</w:r></w:p><w:p>${properties}<w:r>${letters}`);
}

/** What a paragraph may hold beside its text. */
const MORE_THAN_TEXT =
  /<(?:w:(?:drawing|pict|object|sectPr|fldChar|fldSimple|\w+Reference|ins|del|sdt|bookmarkStart|comment\w+|br)|m:oMath)\b/;

/** A point of a list or a line that is taken out whole leaves no empty one. A cell keeps its last, and tables stay apart. */
function goesToo(xml: string, { start, end, pieces }: Paragraph, changed: readonly Piece[]): boolean {
  const isEmptied = changed.length === pieces.length && changed.every(({ text }) => !text.trim());
  const hasNeighbour =
    /<\/w:p>\s*$/.test(xml.slice(start - 20, start)) || /^\s*<w:p[\s>]/.test(xml.slice(end, end + 20));
  return isEmptied && changed.length > 0 && hasNeighbour && !MORE_THAN_TEXT.test(xml.slice(start, end));
}

/** Word would write it again at its next renewal, beside what stands there then. */
function refuseEmptiedField({ pieces }: Paragraph, changed: readonly Piece[]): void {
  const textNow = (piece: Piece) => (changed.find(({ start }) => start === piece.start) ?? piece).text;
  for (const [field, own] of Map.groupBy(pieces, (piece) => piece.field))
    if (field !== undefined && own.some(({ text }) => text) && !own.some(textNow))
      throw new Error(
        `"${own.map(({ text }) => text).join('')}" there is a reference that Word writes by itself, so it cannot be taken out like text — give it another number, or change the words around it`,
      );
}

const paragraphsIn = (xml: string, within: Span) =>
  paragraphsOf(xml).filter(({ start, end }) => start >= within.start && end <= within.end);

/** An Arabic text in the place of an English one, or the other way round, turns its paragraph, unless that goes on as before around it. */
function withTurned(xml: string, pattern: RegExp, replacement: string, within: Span): string {
  const fromRight = runsFromRight(replacement);
  if (fromRight === undefined) return xml;
  const edits = paragraphsIn(xml, within).flatMap(({ start, end, pieces }) => {
    const text = pieces.map((piece) => piece.text).join('');
    const old = text.match(pattern)?.join('');
    const around = runsFromRight(text.replace(pattern, '')) ?? fromRight;
    if (old === undefined || around !== fromRight || runsFromRight(old) !== !fromRight) return [];
    const whole = xml.slice(start, end);
    // Tables and forms keep their shape, and a text box has paragraphs of its own.
    const isInTable = xml.lastIndexOf('<w:tbl>', start) > xml.lastIndexOf('</w:tbl>', start);
    const keeps = isInTable || /<w:(?:txbxContent|sdt)\b/.test(whole);
    return keeps ? [] : { start, end, text: turned(whole, fromRight) };
  });
  return spliced(xml, edits);
}

export function replaceInPart(
  given: string,
  pattern: RegExp,
  replacement: string,
  area: Span = { start: 0, end: given.length },
): { xml: string; count: number } {
  const xml = withTurned(given, pattern, replacement, area);
  const within = { start: area.start, end: area.end + xml.length - given.length };
  const done = paragraphsIn(xml, within).map((paragraph) => {
    const { count, changed } = replaceIn(paragraph, pattern, replacement);
    const { start, end, isCopy } = paragraph;
    refuseEmptiedField(paragraph, changed);
    const edits = goesToo(xml, paragraph, changed)
      ? [{ start, end, text: '' }]
      : changed.map((piece) => ({ ...piece, text: newText(piece.text, xml, piece) }));
    return { count, edits, isCopy };
  });
  return {
    xml: spliced(
      xml,
      done.flatMap((each) => each.edits),
    ),
    count: sum(done.map(({ count, isCopy }) => (isCopy ? 0 : count))),
  };
}

/** Throws a reason that the model can act on. */
export function partsToChange(bytes: Buffer): ArchivePart[] {
  const parts = wholeArchive(bytes);
  if (!findPart(parts, MAIN_TEXT)) throw new Error('that file is no Word document, or has a password');
  if (PROTECTED.test(partText(parts, 'word/settings.xml')))
    throw new Error('that document is protected against changes');
  return parts;
}

/** Writes no file. What `change` throws is a reason that the model can act on. */
export function withMainText(
  bytes: Buffer,
  change: (xml: string, parts: readonly ArchivePart[]) => string,
): Buffer {
  const parts = partsToChange(bytes);
  return writeArchive(
    withPartChanged(parts, MAIN_TEXT, (xml) => withNumbersFollowed(xml, change(xml, parts), parts)),
  );
}

interface Replaced {
  bytes: Buffer;
  count: number;
  /** Whether only the same letters were found. */
  matchCase: boolean;
}

/** Writes no file. Throws a reason that the model can act on. */
export function replaceInDocx(bytes: Buffer, wanted: TextToReplace): Replaced {
  const { matchCase = true } = wanted;
  const done = replaceAs(bytes, { ...wanted, matchCase });
  const isLost = done.count === 0 && wanted.matchCase === undefined;
  return isLost ? replaceAs(bytes, { ...wanted, matchCase: false }) : done;
}

function replaceAs(bytes: Buffer, wanted: TextToReplace & { matchCase: boolean }): Replaced {
  const parts = partsToChange(bytes);
  const pattern = patternFor(wanted);
  const { cell, matchCase } = wanted;
  let count = 0;
  const changed = parts.map((part) => {
    if (!TEXTS.test(part.name) || (cell && part.name !== MAIN_TEXT)) return part;
    const xml = part.data.toString();
    const done = replaceInPart(xml, pattern, wanted.replace, cell && cellAt(xml, cell));
    count += done.count;
    return done.count > 0 ? { ...part, data: Buffer.from(withoutLeftovers(xml, done.xml)) } : part;
  });
  return { bytes: count > 0 ? writeArchive(changed) : bytes, count, matchCase };
}
