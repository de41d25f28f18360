// What in a Word document tells the numbers and names of its headings: references such as "see chapter 7", and its contents page.
import type { ArchivePart } from '../../../core/archive/zip-format.ts';
import { valueOf } from './word-numbers.ts';
import { paragraphPlaces, wordsOf } from './word-places.ts';
import { attribute, elementsOf, tagsOf, textOfAll } from './xml.ts';

/** A field that shows the number of the paragraph which a bookmark marks, up to what it shows. */
const NUMBER_SHOWN =
  /(<w:instrText[^<>]*>\s*REF\s+([^\s<]+)\s[^<]*\\[nrw]\b[^<]*<\/w:instrText>(?:(?!fldCharType="end")[^])*?<w:t(?:\s[^<>]*)?>)([^<]*)/g;
/** The same of a line of the contents page, which begins with the number. */
const LINE_OF_CONTENTS =
  /(<w:hyperlink\s[^<>]*w:anchor="(_Toc[^"]+)"[^<>]*>(?:(?!<\/w:hyperlink>)[^])*?<w:t(?:\s[^<>]*)?>)([^<]*)/g;

const INSTRUCTION_CHARS = 80;

/** The number that Word writes before each paragraph with a bookmark. */
function numbersByBookmark(xml: string, parts: readonly ArchivePart[]): Map<string, string> {
  return new Map(
    paragraphPlaces(xml, parts).flatMap(({ start, end, number }) =>
      Array.from(elementsOf(xml.slice(start, end), 'w:bookmarkStart'), (mark): [string, string] => [
        attribute(mark, 'w:name'),
        number,
      ]),
    ),
  );
}

const withoutDot = (number: string) => number.replace(/\.$/, '');

/** Only what said the old number gets the new one. Word leaves out the dot behind it where it stands in a text. */
export function withNumbersFollowed(before: string, after: string, parts: readonly ArchivePart[]): string {
  if (after === before || !/<w:instrText[^<>]*>\s*(?:REF|TOC)\s/.test(after)) return after;
  const [were, are] = [numbersByBookmark(before, parts), numbersByBookmark(after, parts)];
  const follow = (written: string, begin: string, bookmark: string, shown: string) => {
    const [old, now] = [were, are].map((numbers) => withoutDot(numbers.get(bookmark) ?? ''));
    const rest = old && now && shown.startsWith(old) ? shown.slice(old.length) : undefined;
    return rest === undefined || /^\p{N}/u.test(rest) ? written : begin + now + rest;
  };
  return after.replace(NUMBER_SHOWN, follow).replace(LINE_OF_CONTENTS, follow);
}

/** Of the contents page: the levels that it lists, and what it says. */
function contentsIn(xml: string): { levels: number; text: string } | null {
  let depth = 0;
  let found: { levels: number; start: number } | undefined;
  for (const tag of tagsOf(xml)) {
    if (!found && tag.name === 'w:instrText' && tag.kind === 'open') {
      const [instruction, levels] =
        /^\s*TOC\s(?:[^<]*\\o\s*(?:"|&quot;)\d-(\d))?/.exec(
          xml.slice(tag.end, tag.end + INSTRUCTION_CHARS),
        ) ?? [];
      if (instruction) [found, depth] = [{ levels: Number(levels ?? 3), start: tag.end }, 1];
    }
    if (!found || tag.name !== 'w:fldChar') continue;
    const kind = attribute(tag, 'w:fldCharType');
    if (kind === 'begin') depth++;
    if (kind === 'end' && --depth === 0)
      return { levels: found.levels, text: textOfAll(xml.slice(found.start, tag.start), 'w:t') };
  }
  return null;
}

/** The headings that the contents page does not list. Null where there is no such page. */
export function missingInContents(xml: string, parts: readonly ArchivePart[]): string[] | null {
  const contents = contentsIn(xml);
  if (!contents) return null;
  const listed = wordsOf(contents.text);
  return paragraphPlaces(xml, parts).flatMap(({ start, end, texts: [text = ''] }) => {
    const level = /^heading(\d)$/i.exec(valueOf(xml.slice(start, end), 'w:pStyle') ?? '')?.[1];
    const isMissing = level && Number(level) <= contents.levels && !listed.includes(wordsOf(text));
    return isMissing ? [text] : [];
  });
}
