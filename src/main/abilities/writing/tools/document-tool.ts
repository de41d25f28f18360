// doc.write: a finished document in the format that the path's ending names.
import { basename, extname } from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { said } from '../../../../shared/language/said.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { num, str } from '../../../agent/tools/arguments.ts';
import { nameSources } from '../../../agent/tools/cited-sources.ts';
import { failed } from '../../../agent/tools/failure.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { pdfPageCount } from '../../documents/pdf/read-pdf.ts';
import { writeBytes, writeFile } from '../../files/changing/change.ts';
import { personalAccent, type PersonalAccent } from '../design/accent.ts';
import type { DocOptions } from '../design/draft.ts';
import { paperNamed, PAPERS } from '../design/paper.ts';
import { describeDocument, markdownToPdf, writeDocx, writeHtml } from '../write-document.ts';
import { readPictures } from './document-pictures.ts';
import { onFile } from './gate.ts';

interface Writing {
  markdown: string;
  args: UnknownRecord;
  options: DocOptions;
  context: ToolContext;
}

interface Format {
  /** Completes "<description> … to <path>." */
  written: string;
  write(path: string, writing: Writing): Promise<ToolResult & { pages?: [least: number, most: number] }>;
}

const WORD: Format = {
  written: 'Word document written',
  async write(path, { markdown, args, options, context }) {
    context.progress(said('building the Word file'));
    const more = { author: str(args.author), titlePage: args.titlePage === true };
    const { bytes, pages } = await writeDocx(markdown, { ...options, ...more });
    return { ...(await writeBytes(path, bytes, context)), pages };
  },
};

const PDF: Format = {
  written: 'PDF written',
  async write(path, { markdown, args, options, context }) {
    context.progress(said('printing the PDF'));
    const pageNumbers = args.pageNumbers !== false;
    const result = await writeBytes(
      path,
      await markdownToPdf(markdown, { ...options, pageNumbers }),
      context,
    );
    const pages = result.ok ? await pdfPageCount(path) : 0;
    return { ...result, ...(pages > 0 && { pages: [pages, pages] }) };
  },
};

const HTML: Format = {
  written: 'HTML written',
  write: async (path, { markdown, options, context }) =>
    writeFile(path, await writeHtml(markdown, options), context),
};

const FORMATS = new Map([
  ['.docx', WORD],
  ['.pdf', PDF],
  ['.html', HTML],
  ['.htm', HTML],
]);

/** A Word file is laid out by Word, so that its pages are an estimate. */
function lengthNote([least, most]: [least: number, most: number], format: Format, wanted?: number): string {
  const pages = least === most ? counted(most, 'page') : `${least} or ${counted(most, 'page')}`;
  const takes = format === WORD ? `In Word it is likely to take ${pages}.` : `It has ${pages}.`;
  if (wanted === undefined || least <= wanted) return takes;
  return `${takes} That is more than "pages" allows, even with smaller pictures and letters: shorten the text, or make one table of several, since each takes room for its heading.`;
}

function accentNote(accent: PersonalAccent | null): string {
  if (!accent) return '';
  const whose = accent.from === 'asked' ? 'the colour asked for' : "the person's own colour";
  return `In ${whose} (#${accent.hex}).`;
}

/** "A5", "A4 landscape" or "landscape"; null where it names another size. */
function sheetIn({ paper, landscape }: UnknownRecord): Pick<DocOptions, 'paper' | 'landscape'> | null {
  const [, name = '', side] = /^(.*?)\s*(landscape|portrait)?$/i.exec(str(paper).trim()) ?? [];
  const size = paperNamed(name || 'A4');
  const lies = side ? side.toLowerCase() === 'landscape' : landscape;
  return size ? { paper: size, ...(typeof lies === 'boolean' && { landscape: lies }) } : null;
}

async function build(path: string, written: string, args: UnknownRecord, context: ToolContext) {
  const extension = extname(path);
  const format = FORMATS.get(extension.toLowerCase());
  // A text file is a draft that can still be checked by its marks.
  const markdown = format ? nameSources(written, context.cited) : written;
  const sheet = sheetIn(args);
  if (!sheet) return failed(`"paper" can be ${PAPERS}, and "landscape" behind it`);
  const accent = personalAccent(str(args.accent ?? args.color ?? args.colour));
  const look = {
    title: str(args.title),
    name: basename(path, extension),
    kind: str(args.style),
    accent: accent?.hex,
    frame: args.frame === true,
    ...sheet,
  };
  const { description, date, pictures: addresses } = await describeDocument(markdown, look);
  if (!format) {
    const result = await writeFile(path, markdown, context);
    const text = [`${description} Written to ${path}.`, result.replaced].filter(Boolean).join(' ');
    return result.ok ? { ...result, text } : result;
  }
  const { pictures, missing } = await readPictures(addresses, path, context.bounds?.scopes);
  const wanted = args.pages == null ? undefined : Math.max(1, Math.round(num(args.pages, 1)));
  const options = { ...look, pictures, pages: wanted };
  const { pages, ...result } = await format.write(path, { markdown, args, options, context });
  if (!result.ok) return result;
  const notes = [
    `${description} ${format.written} to ${path}.`,
    result.replaced,
    pages && lengthNote(pages, format, wanted),
    extension.toLowerCase() === '.pdf' && 'image.markup with "pdf" shows a page of it.',
    // So that the text need not give it once more.
    date && `It bears the date ${date}.`,
    accentNote(accent),
    missing.length > 0 && `NOT IN THE DOCUMENT, only their words are: ${missing.join('; ')}.`,
  ];
  return { ...result, text: notes.filter(Boolean).join(' ') };
}

export function writeDocument(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  return onFile(args.path, async (path) => {
    const markdown = str(args.markdown ?? args.text ?? args.content);
    if (!markdown.trim()) return failed('there is nothing to write');
    return build(path, markdown, args, context).catch((error: unknown) =>
      failed(`the document could not be built — ${errorMessage(error)}`),
    );
  });
}
