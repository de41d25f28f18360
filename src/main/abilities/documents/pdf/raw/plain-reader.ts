// The PDF reader of last resort. It needs no library and no sound structure: it finds the streams by their keywords.
import { CUSTOM_ENCODING, NO_TEXT_LAYER, noText, tidy, type ExtractedText } from '../../extracted-text.ts';
import { readablePages } from '../../text-quality.ts';
import { fromPdfContentStream } from './content-stream.ts';
import { decodeStream } from './filters.ts';
import { readFontEncodings } from './fonts.ts';
import { isImage } from './objects.ts';

const DICTIONARY_CHARS = 400;
const MIN_PRINTABLE_SHARE = 0.6;
const PRINTABLE = /[\t\n\x20-\x7E\u00A0-\uFFFF]/g;

function* textStreams(bytes: Buffer, text: string): Generator<string> {
  const keywords = /stream\r?\n?/g;
  for (let keyword = keywords.exec(text); keyword; keyword = keywords.exec(text)) {
    const end = text.indexOf('endstream', keywords.lastIndex);
    if (end < 0) return;
    // What lies before the end of the previous object is that object's dictionary, not this one's.
    const dictionary =
      text
        .slice(Math.max(0, keyword.index - DICTIONARY_CHARS), keyword.index)
        .split('endobj')
        .at(-1) ?? '';
    const content = isImage(dictionary)
      ? null
      : decodeStream(bytes.subarray(keywords.lastIndex, end), dictionary);
    if (content && /\bT[jJ]\b/.test(content)) yield content;
    keywords.lastIndex = end + 'endstream'.length;
  }
}

/** Its pages are content streams, which need not be the document's pages. */
export function plainPdfText(bytes: Buffer): ExtractedText {
  const text = bytes.toString('latin1');
  const fonts = readFontEncodings(bytes, text);
  const written = Array.from(textStreams(bytes, text), (content) =>
    fromPdfContentStream(content, fonts),
  ).filter((part) => part.trim());
  if (written.length === 0) return noText('pdf', NO_TEXT_LAYER, 0);
  const whole = written.join('\n\n');
  const isPrintable = whole.replace(PRINTABLE, '').length <= whole.length * (1 - MIN_PRINTABLE_SHARE);
  const readable = isPrintable ? readablePages(written.map(tidy).filter(Boolean)) : null;
  return readable
    ? { ...readable, kind: 'pdf', parts: written.length }
    : noText('pdf', CUSTOM_ENCODING, written.length);
}
