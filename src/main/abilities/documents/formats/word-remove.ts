// Takes a paragraph, a row of a table, a comment, or a picture or shape out of a Word document's own file.
import type { ArchivePart } from '../../../core/archive/zip-format.ts';
import { putPart } from '../../../core/archive/read-zip.ts';
import { writeArchive } from '../../../core/archive/zip.ts';
import { type DocumentPackage, partText, withPartChanged } from './document-package.ts';
import { MAIN_TEXT, partsToChange, TEXTS, withMainText } from './word-edit.ts';
import { paragraphPlaces, placeWith, tableRows } from './word-places.ts';
import { attribute, elementsOf, type Span, spansOf, spliced, tagsOf, textOfAll } from './xml.ts';

/** One of them. */
export interface PartToRemove {
  /** Words of the row. */
  row: string;
  /** Words of the paragraph. */
  paragraph: string;
  /** Words of the comment. */
  comment: string;
  /** Its number among the pictures, from 1. */
  picture: number;
}

export interface PictureInText {
  name: string;
  /** What it stands beside, or says itself. */
  words: string;
  /** Whether it stands on every page, in a header or footer. */
  isAround: boolean;
}

interface PlacedPicture extends PictureInText, Span {
  part: string;
}

/** The first one holds the same picture for newer and for older programs. */
const HOLDERS = new Set(['mc:AlternateContent', 'w:drawing', 'w:pict', 'w:object']);
const STARTS_JOINED = /<w:vMerge [^<>]*"restart"/;
const GOES_ON_JOINED = /<w:vMerge(?![^<>]*"restart")/;

export const ROW_GOES_ON = 'a cell of that row goes on in the rows below it, so it cannot be taken out alone';

/** Those that lie in no other one. */
function* holdersIn(xml: string): Generator<Span> {
  let depth = 0;
  let start = 0;
  for (const tag of tagsOf(xml)) {
    if (!HOLDERS.has(tag.name)) continue;
    if (tag.kind === 'open' && depth++ === 0) start = tag.start;
    if (tag.kind === 'close' && --depth === 0) yield { start, end: tag.end };
  }
}

function nameOf(picture: string): string {
  const [drawn] = elementsOf(picture, 'wp:docPr');
  if (drawn) return attribute(drawn, 'descr') || attribute(drawn, 'name');
  const [old] = elementsOf(picture, 'v:shape');
  return old ? attribute(old, 'alt') || attribute(old, 'id') : '';
}

function placedPictures({ names, read }: DocumentPackage): PlacedPicture[] {
  const texts = names.filter((name) => TEXTS.test(name));
  const mainFirst = texts.toSorted((one, other) => Number(other === MAIN_TEXT) - Number(one === MAIN_TEXT));
  return mainFirst.flatMap((part) => {
    const xml = read(part);
    const paragraphs = [...spansOf(xml, 'w:p')];
    return Array.from(holdersIn(xml), (span) => {
      const around = paragraphs.find(({ start, end }) => start < span.start && end > span.end) ?? span;
      const words = textOfAll(
        xml.slice(around.start, around.end).replace(/<mc:Fallback>[^]*?<\/mc:Fallback>/g, ''),
        'w:t',
      );
      return {
        ...span,
        part,
        name: nameOf(xml.slice(span.start, span.end)),
        words,
        isAround: /header|footer/.test(part),
      };
    });
  });
}

export const picturesIn = (document: DocumentPackage): PictureInText[] =>
  placedPictures(document).map(({ name, words, isAround }) => ({ name, words, isAround }));

/** What nothing refers to any more leaves the file too: it may be what nobody else shall see. */
function withoutUnused(parts: ArchivePart[], part: string, removed: string): ArchivePart[] {
  const list = part.replace(/([^/]+)$/, '_rels/$1.rels');
  const text = partText(parts, part);
  const relations = partText(parts, list);
  const ids = Array.from(removed.matchAll(/\sr:\w+="([^"]+)"/g), ([, id = '']) => id);
  const unused = ids.filter((id) => !text.includes(`"${id}"`));
  const files: string[] = [];
  const kept = relations.replace(/<Relationship\s[^<>]*>/g, (written) => {
    const relation = { attributes: written };
    if (!unused.includes(attribute(relation, 'Id'))) return written;
    if (attribute(relation, 'Type').endsWith('/image')) files.push(attribute(relation, 'Target'));
    return '';
  });
  const changed = relations ? putPart(parts, list, Buffer.from(kept)) : parts;
  const others = changed.filter(({ name }) => name.endsWith('.rels')).map(({ data }) => data.toString());
  const gone = files.filter((file) => !others.some((other) => other.includes(`"${file}"`)));
  return changed.filter(({ name }) => !gone.some((file) => name === `word/${file}` || `/${name}` === file));
}

function withoutPicture(parts: ArchivePart[], number: number): ArchivePart[] {
  const pictures = placedPictures({
    names: parts.map(({ name }) => name),
    read: (name) => partText(parts, name),
  });
  const picture = pictures[number - 1];
  if (!picture) throw new Error(`there is no picture ${number}: the document has ${pictures.length}`);
  const { part, start, end } = picture;
  const changed = withPartChanged(parts, part, (xml) => spliced(xml, [{ start, end, text: '' }]));
  return withoutUnused(changed, part, partText(parts, part).slice(start, end));
}

/** With its last row a table goes too. */
function withoutRow(xml: string, words: string): string {
  const row = placeWith(tableRows(xml), words);
  const next = row.next && xml.slice(row.next.start, row.next.end);
  if (next && GOES_ON_JOINED.test(next) && STARTS_JOINED.test(xml.slice(row.start, row.end)))
    throw new Error(ROW_GOES_ON);
  const isOnly = row.index === 0 && !row.next;
  const table = [...spansOf(xml, 'w:tbl')].find(({ start, end }) => start < row.start && end > row.end);
  const { start, end } = (isOnly && table) || row;
  return spliced(xml, [{ start, end, text: '' }]);
}

const RANGE_MARK = /<w:(?:bookmark|commentRange)(?:Start|End)\b[^<>]*\/>/g;

/** What only begins or ends in the paragraph, such as a bookmark over several, stays. */
function marksThatStay(paragraph: string): string {
  const marks = Array.from(paragraph.matchAll(RANGE_MARK), ([written]) => written);
  const idOf = (mark: string) => attribute({ attributes: mark }, 'w:id');
  return marks.filter((mark) => marks.filter((other) => idOf(other) === idOf(mark)).length === 1).join('');
}

function withoutParagraph(xml: string, parts: readonly ArchivePart[], words: string): string {
  const { start, end } = placeWith(paragraphPlaces(xml, parts), words);
  const own = xml.slice(start, end);
  const edges = (kind: string) => own.split(`w:fldCharType="${kind}"`).length;
  if (own.includes('<w:sectPr') || edges('begin') !== edges('end'))
    throw new Error(
      `a section of the document, or a part that Word makes by itself, begins or ends in "${words}": change its words with "replace"`,
    );
  // A cell cannot be without a paragraph, and tables would grow together.
  const isNeeded =
    !xml.slice(0, start).endsWith('</w:p>') && /^<(?:\/w:tc|\/w:txbxContent|w:tbl)\b/.test(xml.slice(end));
  return spliced(xml, [{ start, end, text: marksThatStay(own) + (isNeeded ? '<w:p/>' : '') }]);
}

const COMMENTS = 'word/comments.xml';
const COMMENT_PLACE =
  /<w:r(?:\s[^<>]*)?>(?:<w:rPr>(?:(?!<\/w:rPr>)[^])*<\/w:rPr>)?<w:commentReference\b[^<>]*\/><\/w:r>|<w:comment(?:Reference|RangeStart|RangeEnd)\b[^<>]*\/>/g;

function withoutComment(xml: string, parts: readonly ArchivePart[], words: string): string {
  const comments = partText(parts, COMMENTS);
  const places = Array.from(spansOf(comments, 'w:comment'), (span) => {
    const own = comments.slice(span.start, span.end);
    return { ...span, id: attribute({ attributes: own }, 'w:id'), texts: [textOfAll(own, 'w:t')] };
  });
  const { id } = placeWith(places, words);
  return xml.replace(COMMENT_PLACE, (written) =>
    new RegExp(`<w:comment\\w+[^<>]*\\sw:id="${id}"`).test(written) ? '' : written,
  );
}

/** What was said about a text that is gone must not go on lying in the file. */
function withoutLooseComments(bytes: Buffer): Buffer {
  const parts = partsToChange(bytes);
  const xml = partText(parts, MAIN_TEXT);
  const used = new Set(elementsOf(xml, 'w:commentReference').map((mark) => attribute(mark, 'w:id')));
  return writeArchive(
    withPartChanged(parts, COMMENTS, (comments) =>
      spliced(
        comments,
        Array.from(spansOf(comments, 'w:comment'))
          .filter(
            ({ start, end }) => !used.has(attribute({ attributes: comments.slice(start, end) }, 'w:id')),
          )
          .map((span) => ({ ...span, text: '' })),
      ),
    ),
  );
}

/** Writes no file. Throws a reason that the model can act on. */
export function removeFromDocx(bytes: Buffer, { row, paragraph, comment, picture }: PartToRemove): Buffer {
  if (!row && !paragraph && !comment) return writeArchive(withoutPicture(partsToChange(bytes), picture));
  return withoutLooseComments(
    withMainText(bytes, (xml, parts) => {
      if (row) return withoutRow(xml, row);
      return paragraph ? withoutParagraph(xml, parts, paragraph) : withoutComment(xml, parts, comment);
    }),
  );
}
