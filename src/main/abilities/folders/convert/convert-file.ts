// Turns a file into titled parts of Markdown: one for each page, slide, chapter, stretch of rows or piece of text.
// Why a file cannot be read is thrown as the end of a sentence.
import { readFile, stat } from 'node:fs/promises';
import { basename, extname } from 'node:path';
import { errorCode, errorMessage } from '../../../../shared/basics/errors.ts';
import { SaidError } from '../../../../shared/basics/failures.ts';
import { sum } from '../../../../shared/basics/numbers.ts';
import { said } from '../../../../shared/language/said.ts';
import { trimEndOf } from '../../../../shared/text/spacing.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { decodeText } from '../../../core/files/text-encoding.ts';
import { askDocumentWorker } from '../../documents/document-worker.ts';
import { extractText } from '../../documents/extract.ts';
import type { ExtractedText } from '../../documents/extracted-text.ts';
import { ocrAvailable, ocrImage } from '../../documents/ocr/windows-ocr.ts';
import { readPdf } from '../../documents/pdf/read-pdf.ts';
import type { ConvertedFile, ConvertedPart } from './converted-file.ts';
import { labelled, splitText, textParts, TOO_MUCH_TEXT } from './text-parts.ts';

const PDF_TITLE_CHARS = 140;
const LARGE_TABLE_BYTES = 16 * 1024 ** 2;

interface FileToConvert {
  path: string;
  /** In lower case, with its dot. */
  extension: string;
  title: string;
}

/** What a conversion does not say is taken from the file: its name as the title, and no notes. */
type Converted = Pick<ConvertedFile, 'parts' | 'kind'> & Partial<ConvertedFile>;
type Converter = (file: FileToConvert) => Promise<Converted>;

/** The name of each language in a Markdown fence. */
const FENCES = new Map([
  ['.json', 'json'],
  ['.yml', 'yaml'],
  ['.yaml', 'yaml'],
  ['.xml', 'xml'],
  ['.ts', 'ts'],
  ['.tsx', 'tsx'],
  ['.js', 'js'],
  ['.jsx', 'jsx'],
  ['.py', 'python'],
  ['.sql', 'sql'],
  ['.sh', 'bash'],
  ['.ps1', 'powershell'],
  ['.cs', 'csharp'],
  ['.go', 'go'],
  ['.rs', 'rust'],
  ['.java', 'java'],
  ['.css', 'css'],
]);
const MARKDOWN = wordSet('.md .markdown');
const PLAIN = wordSet('.txt .log .ini .toml .rb .php .scss .swift .kt .c .h .cpp .hpp .graphql .proto .eml');

function scanNotes(ocrPages: number, unreadPages: number): string[] {
  return [
    ...(ocrPages > 0
      ? [
          `${ocrPages} scanned ${ocrPages === 1 ? 'page was' : 'pages were'} read from the picture of the page.`,
        ]
      : []),
    ...(unreadPages > 0
      ? [`${unreadPages} scanned ${unreadPages === 1 ? 'page has' : 'pages have'} no readable words.`]
      : []),
  ];
}

async function readPdfPages(path: string, notes: string[]): Promise<Converted> {
  const pdf = await readPdf(path);
  const parts = pdf.pages
    .filter(({ markdown }) => markdown.trim())
    .map(({ page, markdown, source }): ConvertedPart => {
      const via = source === 'ocr' ? 'ocr' : 'text';
      return { label: said('page {n}', { n: page }), markdown, via };
    });
  notes.push(...scanNotes(pdf.ocrPages, pdf.unreadPages));
  if (pdf.pageCount > pdf.pages.length)
    notes.push(`Only the first ${pdf.pages.length} of ${pdf.pageCount} pages were read.`);
  const tables = sum(pdf.pages.map((page) => page.tables));
  if (tables > 0) notes.push(`${counted(tables, 'table')} kept as tables.`);
  if (parts.length === 0)
    throw new SaidError(
      said(
        'this PDF has no readable text — it is pictures of pages, and they could not be read on this computer',
      ),
    );
  const title = pdf.title?.trim();
  return { parts, kind: 'pdf', notes, ...(title && title.length < PDF_TITLE_CHARS && { title }) };
}

function plainPdfParts({ text, pages }: ExtractedText): ConvertedPart[] {
  return (pages?.length ? pages : splitText(text))
    .map((markdown, index) => ({ label: said('page {n}', { n: index + 1 }), markdown }))
    .filter(({ markdown }) => markdown.trim());
}

/** pdf.js speaks to developers. */
function pdfTrouble(error: unknown): unknown {
  const message = errorMessage(error);
  if (/^(?:no|incorrect) password\b/i.test(message))
    return new SaidError(said('this PDF is locked with a password, so it cannot be read'));
  if (/^(?:Invalid PDF|The PDF file is empty)/.test(message))
    return new SaidError(said('this file is empty, damaged or not a PDF'));
  return error;
}

const fromPdf: Converter = async ({ path }) => {
  const notes: string[] = [];
  try {
    return await readPdfPages(path, notes);
  } catch (error) {
    const plain = await askDocumentWorker('plainPdfText', path).catch(() => null);
    if (!plain?.text.trim()) throw pdfTrouble(error);
    return { parts: plainPdfParts(plain), kind: 'pdf', notes };
  }
};

/** The worker ends itself when a file takes all of its memory. */
async function unlessTooLarge<T>(path: string, read: Promise<T>): Promise<T> {
  try {
    return await read;
  } catch (error) {
    const hasEnded = errorMessage(error).endsWith(' reader stopped');
    throw hasEnded && (await stat(path)).size > LARGE_TABLE_BYTES ? new SaidError(TOO_MUCH_TEXT) : error;
  }
}

const fromWorkbook: Converter = async ({ path }) => ({
  ...(await unlessTooLarge(path, askDocumentWorker('workbookParts', path, 'workbook'))),
  kind: 'xlsx',
});

const fromOldWorkbook: Converter = async () => {
  throw new SaidError(
    said(
      'this is the old Excel format (.xls) — open it in Excel and save it as .xlsx, or export it as CSV, then add it again',
    ),
  );
};

const fromTable: Converter = async ({ path, extension, title }) => {
  const input = { file: path, name: title, isTabbed: extension === '.tsv' };
  const parts = await unlessTooLarge(path, askDocumentWorker('delimitedParts', input, 'table'));
  return { parts, kind: extension.slice(1) };
};

const fromWebPage: Converter = async ({ path }) => {
  const { title, markdown } = await askDocumentWorker('readPage', path, 'page');
  if (!markdown) throw new SaidError(said('this page has no readable text'));
  return { parts: textParts(markdown), kind: 'web page', ...(title && { title }) };
};

const fromDocument: Converter = async ({ path, extension }) => {
  const extracted = await extractText(path);
  if (!extracted?.text.trim() || extracted.empty)
    throw new SaidError(extracted?.empty || said('there is no text in this file'));
  const { kind, pages, text } = extracted;
  const isDeck = ['.pptx', '.odp'].includes(extension);
  const isBook = extension === '.epub';
  const labelOf = (n: number) => said(isDeck ? 'slide {n}' : isBook ? 'chapter {n}' : 'page {n}', { n });
  const paged = (pages ?? [])
    .map((markdown, index) => ({ label: labelOf(index + 1), markdown }))
    .filter(({ markdown }) => markdown.trim());
  return { parts: paged.length > 0 ? paged : textParts(text), kind };
};

const fromPicture: Converter = async ({ path }) => {
  if (!ocrAvailable()) throw new SaidError(said('reading words off a picture needs Windows'));
  const { ok, pages } = await ocrImage(path);
  const markdown = ok
    ? pages
        .map(({ text }) => text)
        .join('\n\n')
        .trim()
    : '';
  if (!markdown) throw new SaidError(said('no words could be read off this picture'));
  return { parts: [{ label: said('the picture'), markdown, via: 'ocr' }], kind: 'picture' };
};

function fenced(text: string, language: string): string {
  return `\`\`\`${language}\n${trimEndOf(text, /[\r\n]/)}\n\`\`\``;
}

const fromText: Converter = async ({ path, extension }) => {
  const text = await readFile(path)
    .then(decodeText)
    .catch((error: unknown) => {
      const isTooLong = ['ERR_STRING_TOO_LONG', 'ERR_FS_FILE_TOO_LARGE'].includes(errorCode(error));
      throw isTooLong ? new SaidError(TOO_MUCH_TEXT) : error;
    });
  if (text.includes('\0')) throw new SaidError(said('this file is not text'));
  const language = FENCES.get(extension);
  if (language) {
    const pieces = splitText(text).map((piece) => fenced(piece, language));
    return { parts: labelled(pieces), kind: extension.slice(1) };
  }
  return { parts: textParts(text), kind: MARKDOWN.has(extension) ? 'markdown' : 'text' };
};

const row = (extensions: string, converter: Converter) =>
  [...wordSet(extensions)].map((extension) => [extension, converter] as const);

const CONVERTERS: ReadonlyMap<string, Converter> = new Map([
  ...row('.pdf', fromPdf),
  ...row('.xlsx .xlsm', fromWorkbook),
  ...row('.xls', fromOldWorkbook),
  ...row('.csv .tsv', fromTable),
  ...row('.html .htm .xhtml', fromWebPage),
  ...row('.epub .docx .pptx .odt .ods .odp .rtf', fromDocument),
  ...row('.png .jpg .jpeg .bmp .tif .tiff .gif .webp', fromPicture),
  ...[...FENCES.keys(), ...MARKDOWN, ...PLAIN].map((extension) => [extension, fromText] as const),
]);

const extensionOf = (path: string) => extname(path).toLowerCase();

export function canConvert(path: string): boolean {
  return CONVERTERS.has(extensionOf(path));
}

export function notConvertible(path: string): SaidError {
  const extension = extname(path) || said('a file with no extension');
  return new SaidError(said('{extension} is not a kind of file a folder can read yet', { extension }));
}

function titleOf(path: string): string {
  const name = basename(path);
  return basename(name, extname(name)).replace(/_+/g, ' ').trim() || name;
}

export async function convertFile(path: string): Promise<ConvertedFile> {
  const extension = extensionOf(path);
  const converter = extension ? CONVERTERS.get(extension) : fromText;
  if (!converter) throw notConvertible(path);
  const title = titleOf(path);
  return { title, notes: [], ...(await converter({ path, extension, title })) };
}
