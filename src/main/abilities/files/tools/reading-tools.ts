// The tools for reading files, documents and pictures, and for PDF forms.
import { onFile } from '../../../../shared/agent/step-words.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { asRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { failingUnlessFound, verifiedBy } from '../../../agent/tools/checked.ts';
import { num, str } from '../../../agent/tools/arguments.ts';
import { fileLock } from '../../../agent/tools/sharing/resource-locks.ts';
import { KEEPS_TO_ITSELF, type Tool, type ToolResult } from '../../../agent/tools/tool.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { findInFile, MOST_CHARS, outlineFile, readChunkOf, readFile } from '../browsing/read.ts';
import { clipped, LOOKS } from './file-tools.ts';
import { pdfFields, pdfFill } from './pdf-forms.ts';
import { showPicture } from './pictures.ts';
import { asksToRead } from './private-files.ts';
import { orScannedPages } from './scan-rescue.ts';
import { toMarkdown } from './to-markdown.ts';

const TEXT_CHARS = 14_000;
const OUTLINE_CHARS = 10_000;

function reading(
  maxChars: number,
  read: (path: string, args: UnknownRecord) => Promise<ToolResult>,
): Tool['run'] {
  return async (args) => orScannedPages(str(args.path), clipped(await read(str(args.path), args), maxChars));
}

export const readingTools: readonly Tool[] = [
  {
    name: 'files.read',
    summary: serverPrompt('tool.files.read', 1),
    args: '{ "path": "~/Documents/todo.md", "maxChars": 6000 }',
    step: onFile('read "{name}"', 'read a file'),
    words: 'read',
    counts: 'pagesRead',
    insteadOf: 'cat tac nl head tail less more type gc get-content',
    ...LOOKS,
    asks: asksToRead,
    lane: 'quiet',
    paths: ['path'],
    ...KEEPS_TO_ITSELF,
    run: reading(TEXT_CHARS, (path, args) => readFile(path, Math.min(num(args.maxChars, 8000), MOST_CHARS))),
  },
  {
    name: 'files.outline',
    summary: serverPrompt('tool.files.outline', 1),
    args: '{ "path": "~/Downloads/articles-of-organisation.pdf" }',
    step: onFile('read "{name}"', 'read a file'),
    counts: 'pagesRead',
    ...LOOKS,
    asks: asksToRead,
    lane: 'no-screen-in-background',
    paths: ['path'],
    ...KEEPS_TO_ITSELF,
    run: reading(OUTLINE_CHARS, (path) => outlineFile(path)),
  },
  {
    name: 'files.chunk',
    summary: serverPrompt('tool.files.chunk', 1),
    args: '{ "path": "~/Documents/contract.pdf", "chunk": 12 }',
    step: onFile('read "{name}"', 'read a file'),
    counts: 'pagesRead',
    ...LOOKS,
    asks: asksToRead,
    lane: 'no-screen-in-background',
    paths: ['path'],
    ...KEEPS_TO_ITSELF,
    run: reading(TEXT_CHARS, (path, args) => readChunkOf(path, num(args.chunk, 1))),
  },
  {
    name: 'files.find',
    summary: serverPrompt('tool.files.find', 1),
    args: '{ "path": "~/Documents/contract.pdf", "question": "registered agent address" }',
    step: onFile('read "{name}"', 'read a file'),
    insteadOf: 'grep egrep fgrep rg findstr sls select-string',
    ...LOOKS,
    asks: asksToRead,
    lane: 'no-screen-in-background',
    paths: ['path'],
    ...KEEPS_TO_ITSELF,
    run: reading(TEXT_CHARS, (path, args) =>
      findInFile(path, str(args.question), clamp(num(args.limit, 3), 1, 8)),
    ),
  },
  {
    name: 'files.image',
    summary: serverPrompt('tool.files.image', 1),
    args: '{ "path": "~/Pictures/receipt.png" }',
    step: onFile('look at "{name}"', 'look at a file'),
    ...LOOKS,
    lane: 'no-screen-in-background',
    paths: ['path'],
    ...KEEPS_TO_ITSELF,
    run: (args) => showPicture(str(args.path)),
  },
  {
    name: 'files.markdown',
    summary: serverPrompt('tool.files.markdown', 1),
    args: '{ "path": "~/Downloads/report.pdf", "to": "~/Documents/report.md" }',
    step: onFile('read "{name}"', 'read a file'),
    answers: 'content',
    counts: 'pagesRead',
    actionClass: 'write',
    asks: asksToRead,
    lane: 'no-screen-in-background',
    paths: ['path', 'to'],
    ...KEEPS_TO_ITSELF,
    ...verifiedBy(
      'the Markdown file is measured on disk after the write',
      failingUnlessFound((args, context) => toMarkdown(str(args.path), str(args.to), context)),
    ),
  },
  {
    name: 'pdf.fields',
    summary: serverPrompt('tool.pdf.fields', 1),
    args: '{ "path": "~/Desktop/Form SS-4.pdf" }',
    step: onFile('read "{name}"', 'read a file'),
    ...LOOKS,
    lane: 'no-screen-in-background',
    paths: ['path'],
    ...KEEPS_TO_ITSELF,
    run: async (args) => clipped(await pdfFields(str(args.path)), TEXT_CHARS),
  },
  {
    name: 'pdf.fill',
    summary: serverPrompt('tool.pdf.fill', 1),
    args: '{ "path": "~/Desktop/Form SS-4.pdf", "fields": { "f1_1[0]": "EXAMPLE TRADING LLC" }, "saveAs": "" }',
    step: onFile('fill in "{name}"', 'fill in a form'),
    actionClass: 'write',
    lane: 'no-screen-in-background',
    paths: ['path', 'saveAs'],
    lock: fileLock('saveAs', 'path'),
    app: 'none',
    sends: 'none',
    ...verifiedBy(
      'the filled copy is measured on disk after the write',
      failingUnlessFound((args, context) =>
        pdfFill(str(args.path), asRecord(args.fields), str(args.saveAs).trim(), context),
      ),
    ),
  },
];
