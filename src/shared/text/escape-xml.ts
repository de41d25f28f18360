// Writing a text into XML or HTML, and reading one back.

const ESCAPES: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&apos;',
};
/** XML has no place for these characters, escaped or not. */
const NOT_IN_XML = /[\0-\x08\x0b\x0c\x0e-\x1f\ufffe\uffff]/g;

/** Safe as an element's content and as an attribute's value. */
export function escapeXml(text: string): string {
  return text
    .toWellFormed()
    .replace(NOT_IN_XML, '')
    .replace(/[&<>"']/g, (mark) => ESCAPES[mark] ?? mark);
}

const MARKS = new Map(
  Object.entries({ ...ESCAPES, '\u00A0': '&nbsp;' }).map(([mark, escaped]) => [escaped, mark]),
);

/** Reads what `escapeXml` writes, and spaces that hold words together. */
export function unescapeXml(text: string): string {
  return text.replace(/&[a-z]+;/g, (escaped) => MARKS.get(escaped) ?? escaped);
}
