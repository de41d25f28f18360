// The text of Word documents, PowerPoint decks and OpenDocument files: one line to a paragraph, and to a row of a table.
import { said } from '../../../../shared/language/said.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces, quotedList } from '../../../../shared/text/strings.ts';
import { heading, noText, tidy, tidyButForTabs, type ExtractedText } from '../extracted-text.ts';
import { relationshipsIn } from '../workbook/package.ts';
import { openPackage, type DocumentPackage } from './document-package.ts';
import { WordNumbers, type ListPlace } from './word-numbers.ts';
import { TextTables, type TableTags } from './text-tables.ts';
import { COPY } from './word-leftovers.ts';
import { byAuthor, SuggestionNotes } from './word-suggestion-notes.ts';
import { attribute, decodeEntities, elementsOf, spansOf, spliced, tagsOf, type XmlTag } from './xml.ts';

const SLIDE_PART = /^ppt\/slides\/slide(\d+)\.xml$/;

interface Paragraph {
  text: string;
  style: string;
  /** Its place in a numbered list. */
  place: ListPlace;
  /** What stands at the foot of the page or beside it, each with what it is. */
  notes: string[];
  suggestions?: SuggestionNotes;
  /** Where the words of each comment begin, and then what they are. */
  commented?: Map<string, number | string>;
  /** Of a field in a form. */
  choices?: string[];
}

interface Dialect {
  paragraphTags: readonly string[];
  /** Without them, a table's cells stand one below the other. */
  tableTags?: TableTags;
  /** Adds what a tag, and the text before it, mean to the paragraph that they are in. */
  read(paragraph: Paragraph, tag: XmlTag, textBefore: string): void;
  mark(paragraph: Paragraph): string;
}

const NOTE_REFERENCES = new Map([
  ['w:footnoteReference', { part: 'word/footnotes.xml', element: 'w:footnote' }],
  ['w:endnoteReference', { part: 'word/endnotes.xml', element: 'w:endnote' }],
  ['w:commentReference', { part: 'word/comments.xml', element: 'w:comment' }],
]);
/** They show a part of the file that is no text. */
const PICTURES = new Set(['a:blip', 'c:chart']);
/** Of text and of formulas. */
const TEXTS = new Set(['w:t', 'm:t']);
const WORD_BREAKS = new Map([
  ['w:tab', '\t'],
  ['w:br', '\n'],
]);

const WORD_TABLE: TableTags = { table: 'w:tbl', row: 'w:tr', cells: ['w:tc'] };

/** Of two places in a paragraph that say the same, only this tells which one is meant. */
function readCommented(paragraph: Paragraph, tag: XmlTag): void {
  const commented = (paragraph.commented ??= new Map());
  const id = attribute(tag, 'w:id');
  const from = commented.get(id);
  if (tag.name === 'w:commentRangeStart') commented.set(id, paragraph.text.length);
  else if (typeof from === 'number') commented.set(id, paragraph.text.slice(from).trim());
}

const CHOICES_CHARS = 1000;

/** What a field in a form takes. */
function readField(paragraph: Paragraph, tag: XmlTag): void {
  const { notes, choices = [] } = paragraph;
  if (tag.name === 'w:dateFormat') notes.push(`A date, written as ${attribute(tag, 'w:val')}`);
  // One without a value is the hint.
  else if (tag.name === 'w:listItem' && attribute(tag, 'w:value'))
    paragraph.choices = [...choices, attribute(tag, 'w:displayText') || attribute(tag, 'w:value')];
  else if (tag.kind === 'close' && /^w:(?:dropDownList|comboBox)$/.test(tag.name)) {
    notes.push(`Choices: ${cutText(quotedList(choices), CHOICES_CHARS)}`);
    paragraph.choices = [];
  }
}

/** `notes` has what is told of each note, picture and link, by the element that refers to it, and its id. */
function wordDialect(numbers?: WordNumbers, notes: ReadonlyMap<string, string> = new Map()): Dialect {
  return {
    paragraphTags: ['w:p'],
    read(paragraph, tag, textBefore) {
      paragraph.suggestions ??= new SuggestionNotes(paragraph.notes);
      paragraph.suggestions.read(tag, textBefore);
      readField(paragraph, tag);
      if (paragraph.suggestions.isMovedAway) return;
      if (TEXTS.has(tag.name) && tag.kind === 'close') paragraph.text += decodeEntities(textBefore);
      // A fraction: what follows stands below its line.
      else if (tag.name === 'm:den' && tag.kind === 'open') paragraph.text += '/';
      else if (tag.name === 'w:pStyle') paragraph.style ||= attribute(tag, 'w:val');
      else if (tag.name === 'w:numId') paragraph.place.list ??= attribute(tag, 'w:val');
      else if (tag.name === 'w:ilvl') paragraph.place.level ??= attribute(tag, 'w:val');
      else if (tag.name.startsWith('w:commentRange')) readCommented(paragraph, tag);
      else if (NOTE_REFERENCES.has(tag.name)) {
        const id = attribute(tag, 'w:id');
        const note = notes.get(`${tag.name} ${id}`) ?? '';
        const words = tag.name === 'w:commentReference' && paragraph.commented?.get(id);
        paragraph.notes.push(note && words ? `${note} [on "${words}"]` : note);
      } else if (PICTURES.has(tag.name))
        paragraph.notes.push(notes.get(`picture ${attribute(tag, 'r:(?:embed|id)')}`) ?? '');
      else if (tag.name === 'w:hyperlink')
        paragraph.notes.push(notes.get(`link ${attribute(tag, 'r:id')}`) ?? '');
      // With attributes they are page breaks and tab stops.
      else if (tag.kind === 'empty' && !tag.attributes) paragraph.text += WORD_BREAKS.get(tag.name) ?? '';
    },
    mark({ text, style, place }) {
      const number = numbers?.next(place, style);
      const numbered = number ? `${number} ${text}` : text;
      const level = /^title$/i.test(style) ? '1' : /^heading(\d)$/i.exec(style)?.[1];
      if (level) return heading(Number(level), numbered);
      return !number && /^list(?:paragraph|bullet|number)/i.test(style) ? `- ${text}` : numbered;
    },
  };
}

const OPEN_DOCUMENT_BREAKS = new Map([
  ['text:tab', '\t'],
  ['text:line-break', '\n'],
  ['text:s', ' '],
]);
const OPEN_DOCUMENT_TABLE: TableTags = {
  table: 'table:table',
  row: 'table:table-row',
  cells: ['table:table-cell', 'table:covered-table-cell'],
};
/** Who wrote a comment and when, and the number of a note. */
const NO_WORDS = /^(?:(?:dc|meta|loext):.*|text:note-citation)$/;
const OPEN_DOCUMENT: Dialect = {
  paragraphTags: ['text:p', 'text:h'],
  tableTags: OPEN_DOCUMENT_TABLE,
  read(paragraph, { name, kind }, textBefore) {
    if (kind !== 'close')
      paragraph.text += decodeEntities(textBefore) + (OPEN_DOCUMENT_BREAKS.get(name) ?? '');
    else if (!NO_WORDS.test(name)) paragraph.text += decodeEntities(textBefore);
  },
  mark: ({ text, style }) => (/^\d$/.test(style) ? heading(Number(style), text) : text),
};
const OPEN_SHEETS: Dialect = { ...OPEN_DOCUMENT, tableTags: { ...OPEN_DOCUMENT_TABLE, title: 'table:name' } };

const SLIDE: Dialect = {
  paragraphTags: ['a:p'],
  tableTags: { table: 'a:tbl', row: 'a:tr', cells: ['a:tc'] },
  read(paragraph, tag, textBefore) {
    if (tag.name === 'a:t' && tag.kind === 'close') paragraph.text += decodeEntities(textBefore);
    else if (tag.name === 'a:br' && tag.kind !== 'close') paragraph.text += '\n';
  },
  mark: ({ text }) => text,
};

/** What does not stand in the text: Word's second copy of each text box, for older programs, and what was deleted. */
const NOT_THERE = [COPY, 'text:tracked-changes'];

function asItStands(xml: string): string {
  const others = NOT_THERE.filter((name) => xml.includes(name)).flatMap((name) => [...spansOf(xml, name)]);
  return spliced(
    xml,
    others.map((span) => ({ ...span, text: '' })),
  );
}

/** Many links show their address as their text. */
const isNews = (note: string, { text }: Paragraph) =>
  note !== '' && !text.includes(note.replace(/^Link: (?:https?:\/\/|mailto:)?|\/$/g, ''));

/** A paragraph inside another (a text box, a note) follows the whole of the one around it. */
function paragraphText(written: string, dialect: Dialect, tidied = tidy, hasNotes = true): string {
  const xml = asItStands(written);
  const all = new TextTables<Paragraph>(dialect.tableTags);
  const open: Paragraph[] = [];
  let textStart = 0;
  for (const tag of tagsOf(xml)) {
    const current = open.at(-1);
    if (current) dialect.read(current, tag, xml.slice(textStart, tag.start));
    textStart = tag.end;
    all.read(tag);
    if (!dialect.paragraphTags.includes(tag.name)) continue;
    if (tag.kind === 'close') {
      open.pop();
      continue;
    }
    const paragraph = { text: '', style: attribute(tag, 'text:outline-level'), place: {}, notes: [] };
    all.add(paragraph);
    if (tag.kind === 'open') open.push(paragraph);
  }
  const lines = all.lines((paragraph) => [
    paragraph.text.trim() ? dialect.mark(paragraph) : '',
    ...(hasNotes ? paragraph.notes.filter((note) => isNews(note, paragraph)).map((note) => `(${note})`) : []),
  ]);
  return tidied(lines.join('\n'));
}

/** By the element that refers to them, and their ids. A picture is named, so that a copy or a translation need not lose it. */
function notesOf(document: DocumentPackage): Map<string, string> {
  const notes = [...NOTE_REFERENCES].flatMap(([reference, { part, element }]) =>
    Array.from(elementsOf(document.read(part), element), (note): [string, string] => {
      const text = collapseSpaces(paragraphText(note.content, wordDialect()));
      const kind = element === 'w:comment' ? `Comment${byAuthor(note)}` : 'Note';
      return [`${reference} ${attribute(note, 'w:id')}`, text && `${kind}: ${text}`];
    }),
  );
  const related = document.read('word/_rels/document.xml.rels');
  const parts = relationshipsIn(related, 'word');
  return new Map([
    ...notes,
    ...Array.from(elementsOf(related, 'Relationship'), (link): [string, string] => [
      `link ${attribute(link, 'Id')}`,
      `Link: ${attribute(link, 'Target')}`,
    ]),
    ...parts.map(({ id, target }): [string, string] => [`picture ${id}`, `Picture: ${target}`]),
  ]);
}

/** What every page bears. Word keeps one for the first page, and for left and right ones, which often say the same. */
function aroundPages(document: DocumentPackage): string {
  return ['header', 'footer']
    .flatMap((place) => {
      const parts = document.names.filter((name) => new RegExp(`^word/${place}\\d*\\.xml$`).test(name));
      const texts = new Set(
        parts.map((part) => collapseSpaces(paragraphText(document.read(part), wordDialect()))),
      );
      return [...texts].filter((text) => /\p{L}/u.test(text)).map((text) => `(Page ${place}: ${text})`);
    })
    .join('\n');
}

/** Whoever listens hears the text itself, without what is told of its notes, its suggestions and its pages. */
function readDocx(bytes: Buffer, tidied: typeof tidy, isForListener = false): ExtractedText {
  const document = openPackage(bytes);
  const xml = document.read('word/document.xml');
  if (!xml) return noText('docx', said('this .docx has no readable document part — it may be corrupt'));
  const numbers = new WordNumbers(document.read('word/numbering.xml'), document.read('word/styles.xml'));
  const dialect = { ...wordDialect(numbers, notesOf(document)), tableTags: WORD_TABLE };
  const text = paragraphText(xml, dialect, tidied, !isForListener);
  const around = isForListener ? '' : aroundPages(document);
  return { text: [text, around].filter(Boolean).join('\n\n'), kind: 'docx' };
}

export const fromDocx = (bytes: Buffer, isForListener = false): ExtractedText =>
  readDocx(bytes, tidy, isForListener);

/** As it is shown to whoever changes the document. */
export const docxWithTabs = (bytes: Buffer): string => readDocx(bytes, tidyButForTabs).text;

export function fromOpenDocument(bytes: Buffer, kind: string): ExtractedText {
  const xml = openPackage(bytes).read('content.xml');
  return xml
    ? { text: paragraphText(xml, kind === 'ods' ? OPEN_SHEETS : OPEN_DOCUMENT), kind }
    : noText(kind, said('no readable content part in this file'));
}

/** In the order in which they are shown: their files keep the numbers that they began with. */
function slidesOf(deck: DocumentPackage): string[] {
  const links = relationshipsIn(deck.read('ppt/_rels/presentation.xml.rels'), 'ppt');
  const shown = Array.from(elementsOf(deck.read('ppt/presentation.xml'), 'p:sldId')).flatMap(
    (slide) => links.find(({ id }) => id === attribute(slide, 'r:id'))?.target ?? [],
  );
  const numberOf = (name: string) => Number(SLIDE_PART.exec(name)?.[1]);
  return shown.length > 0
    ? shown
    : deck.names
        .filter((name) => SLIDE_PART.test(name))
        .sort((first, second) => numberOf(first) - numberOf(second));
}

export function fromPptx(bytes: Buffer, isForListener = false): ExtractedText {
  const deck = openPackage(bytes);
  const slides = slidesOf(deck);
  if (slides.length === 0) return noText('pptx', said('this deck has no slides that could be read'));
  const lines = slides.flatMap((name, index) => {
    const xml = deck.read(name);
    const title = isForListener ? '' : `## Slide ${index + 1}`;
    return xml ? [title, paragraphText(xml, SLIDE)] : [];
  });
  return { text: tidy(lines.join('\n')), kind: 'pptx', parts: slides.length };
}
