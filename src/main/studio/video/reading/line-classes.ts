// What a line of a report is: a heading, a list item, a page number and so on. Lines may be as long as the file, so
// each pattern is anchored, or only tried on short lines.
import { either } from '../../../../shared/text/phrases.ts';

/** The whole line, apart from heading marks, a number before it and a colon after it. */
function sectionHeading(...phrases: string[]): RegExp {
  return new RegExp(`^(?:#{1,6}\\s*)?(?:\\d+[.)]?\\s*)?${either(...phrases)}:?$`, 'i');
}

const REFERENCES = sectionHeading(
  'references|bibliography|works cited|sources|citations|endnotes|notes and references|further reading',
  'المراجع|المصادر|الهوامش',
);
const BACK_MATTER = sectionHeading(
  'methodology|methods|appendix(?: \\S+)?|appendices|about this (?:report|survey|study)',
  'acknowledge?ments|disclaimers?|glossary',
  'منهجية(?: \\S+)?|الملاحق|ملحق',
);
const SUMMARY = sectionHeading(
  'executive summary|summary|key findings|key takeaways|conclusions?|takeaways|the bottom line|in conclusion',
  'الخلاصة|الملخص|النتائج الرئيسية|الاستنتاجات?',
);
const CONTENTS = new RegExp(
  `^(?:#{1,6}\\s*)?${either('table of contents|contents|المحتويات|فهرس المحتويات')}:?$`,
  'i',
);

const PAGE_NUMBER =
  /^(?:(?:page\s*)?\d{1,4}(?:\s*(?:of|\/)\s*\d{1,4})?|[-–—]\s*\d{1,4}\s*[-–—]|صفحة\s*[\d٠-٩].*)$/i;
const RUNNING_FOOTER = /\bpage\s*\d{1,4}$|\b\d{1,4}\s*(?:of|\/)\s*\d{1,4}$|صفحة\s*[\d٠-٩]+$/i;
const CONTENTS_LINE = /(?:\.{4,}|…{2,}|\s{3,})\s*\d{1,4}$/;
/** A longer run of dots or blanks before the page number needs no longer look. */
const CONTENTS_TAIL = 40;
const LEGAL = new RegExp(
  [
    String.raw`©|\(c\)\s*\d{4}|all rights reserved|confidential(?:ity)? notice|terms of use|privacy policy`,
    String.raw`disclaimer|this (?:document|report) (?:is|has been) (?:provided|prepared) for|جميع الحقوق محفوظة`,
  ].join('|'),
  'i',
);
const LIST_ITEM = /^(?:[-*•▪◦●]|\d{1,3}[.)]|[a-z][.)])\s+\S/;
const SECTION_NUMBER = /^\d+(?:\.\d+)*[.)]?\s/;
const NUMBERED_HEADING = /^\d+(?:\.\d+)*[.)]?\s+[A-Z\u0600-\u06FF]/;

const MAX_FOOTER = 100;
const MAX_LEGAL = 300;
const MAX_HEADING = { characters: 80, words: 10 };
const MIN_CAPITALISED = { words: 2, share: 0.6 };

export const isBackMatter = (line: string) => REFERENCES.test(line) || BACK_MATTER.test(line);
export const isContentsHeading = (line: string) => CONTENTS.test(line);
export const isSummaryHeading = (line: string) => SUMMARY.test(line);
export const isContentsLine = (line: string) => CONTENTS_LINE.test(line.slice(-CONTENTS_TAIL));
export const hasSectionNumber = (line: string) => SECTION_NUMBER.test(line);
export const isListItem = (line: string) => LIST_ITEM.test(line);

export function isTableRow(line: string): boolean {
  return line.indexOf('|') !== line.lastIndexOf('|') || line.indexOf('\t') !== line.lastIndexOf('\t');
}

/** Page numbers, contents lines, running footers and legal lines. */
export function isPageFurniture(line: string): boolean {
  return (
    PAGE_NUMBER.test(line) ||
    isContentsLine(line) ||
    (line.length < MAX_FOOTER && RUNNING_FOOTER.test(line)) ||
    (line.length < MAX_LEGAL && LEGAL.test(line))
  );
}

export function isHeading(line: string): boolean {
  if (/^#{1,6}\s+\S/.test(line)) return true;
  if (line.length > MAX_HEADING.characters || /[.!?؟]$/.test(line)) return false;
  const words = line.split(/\s+/);
  if (words.length > MAX_HEADING.words) return false;
  const capitalised = words.filter((word) => /^[A-Z\d]/.test(word)).length;
  return (
    NUMBERED_HEADING.test(line) ||
    (words.length >= MIN_CAPITALISED.words && capitalised >= MIN_CAPITALISED.share * words.length)
  );
}
