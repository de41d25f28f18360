// The tools that write documents and workbooks, read sources to cite, and mark up pictures. What they run is loaded
// with their first use.
import { onFile } from '../../../shared/agent/step-words.ts';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { asList, asRecord, asTrimmed, type UnknownRecord } from '../../../shared/basics/records.ts';
import { ONLY_READS } from '../../agent/reasoning/goal/coverage.ts';
import { failingUnlessFound, showingWhatItFound, verifiedBy } from '../../agent/tools/checked.ts';
import { str } from '../../agent/tools/arguments.ts';
import { fileLock } from '../../agent/tools/sharing/resource-locks.ts';
import { KEEPS_TO_ITSELF, type Tool } from '../../agent/tools/tool.ts';
import { resolvePath } from '../../core/files/resolve-path.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { asksToRead } from '../files/tools/private-files.ts';
import { isScreen, screenshotFolder } from './markup/screen-words.ts';

const LANE = { lane: 'no-screen-in-background' } as const;
const LOOKS = {
  ...LANE,
  ...KEEPS_TO_ITSELF,
  answers: 'content',
  actionClass: 'read',
  verifier: ONLY_READS,
} as const;
const WRITES_FILE = {
  ...LANE,
  // A long document is built and printed several times, and the computer may be busy.
  timeoutMs: 3 * MINUTE_MS,
  writes: 'path',
  actionClass: 'write',
  paths: ['path'],
  lock: fileLock('path'),
  app: 'none',
  sends: 'none',
  changes: ({ path }: UnknownRecord) => [{ action: 'write', path: resolvePath(str(path)) }],
} as const satisfies Partial<Tool>;

/** The files whose rows a new workbook gets. */
const tablesFor = ({ from, sheets }: UnknownRecord) =>
  [from, ...asList(sheets).map((sheet) => asRecord(sheet).from)].filter(Boolean);

const documentTool = () => import('./tools/document-tool.ts');
const sourceTools = () => import('./tools/source-tools.ts');
const sheetTools = () => import('./tools/sheet-tools.ts');

export const writingTools: readonly Tool[] = [
  {
    name: 'doc.write',
    summary: serverPrompt('tool.doc.write', 2),
    args: '{ "path": "~/Documents/market-review.docx", "markdown": "# Market review\\n\\n…", "title"?: "Market review", "style"?: "report|plan|letter|cv|notes|notice", "accent"?: "#1F6FEB", "pages"?: 1, "frame"?: true, "paper"?: "A5 landscape" }',
    takes: [
      'path',
      'markdown',
      'text',
      'content',
      'title',
      'style',
      'accent',
      'color',
      'colour',
      'author',
      'titlePage',
      'frame',
      'landscape',
      'paper',
      'pages',
      'pageNumbers',
    ],
    step: onFile('write "{name}"', 'write a document'),
    answers: 'file',
    words: 'written',
    counts: 'filesWritten',
    ...WRITES_FILE,
    ...verifiedBy(
      'the document is measured on disk after the write',
      failingUnlessFound(async (args, context) => (await documentTool()).writeDocument(args, context)),
    ),
  },
  {
    name: 'docs.read',
    summary: serverPrompt('tool.docs.read', 1),
    args: '{ "folder": "~/Documents/research", "recursive": false }',
    step: 'read your documents',
    words: 'read',
    counts: 'pagesRead',
    ...LOOKS,
    paths: ['folder'],
    run: async (args, context) => (await sourceTools()).readSources(args, context),
  },
  {
    name: 'docs.page',
    summary: serverPrompt('tool.docs.page', 1),
    args: '{ "source": "S3", "page": 7, "pages": 2 }',
    step: 'read your documents',
    words: 'read',
    counts: 'pagesRead',
    ...LOOKS,
    paths: ['folder'],
    run: async (args) => (await sourceTools()).showPages(args),
  },
  {
    name: 'docs.find',
    summary: serverPrompt('tool.docs.find', 1),
    args: '{ "phrase": "churn fell to 4.1%" }',
    step: 'read your documents',
    counts: 'searches',
    ...LOOKS,
    paths: ['folder'],
    run: async (args) => (await sourceTools()).findPhrase(args),
  },
  {
    name: 'docs.check',
    summary: serverPrompt('tool.docs.check', 1),
    args: '{ "markdown": "…the draft…" }',
    step: 'check the draft against your files',
    counts: null,
    ...LOOKS,
    paths: ['folder', 'path'],
    run: async (args, context) => (await sourceTools()).checkAgainstSources(args, context),
  },
  {
    name: 'sheet.read',
    summary: serverPrompt('tool.sheet.read', 1),
    args: '{ "path": "~/Documents/budget.xlsx", "sheet": "Q3", "range": "A1:H40" }',
    takes: ['path', 'sheet', 'range', 'limit'],
    step: onFile('read "{name}"', 'read a file'),
    counts: 'pagesRead',
    ...LOOKS,
    asks: asksToRead,
    paths: ['path'],
    run: async (args) => (await sheetTools()).readSheet(args),
  },
  {
    name: 'sheet.edit',
    summary: serverPrompt('tool.sheet.edit', 1),
    args: '{ "path": "~/Documents/budget.xlsx", "sheet": "Q3", "cells": [{ "ref": "D14", "value": 12400 }, { "ref": "E14", "value": "=D14*1.2" }], "insertRows"?: "13", "sort"?: { "range": "A5:G10", "by": "D" } }',
    takes: [
      'path',
      'sheet',
      'cells',
      'edits',
      'insertRows',
      'deleteRows',
      'insertColumns',
      'deleteColumns',
      'newSheet',
      'like',
      'sort',
    ],
    step: onFile('change "{name}"', 'change a file'),
    ...WRITES_FILE,
    changes: ({ path }) => [{ action: 'write', path: resolvePath(str(path)), edits: true }],
    ...verifiedBy(
      'the changed cells are read back from the file',
      failingUnlessFound(async (args, context) => (await sheetTools()).editSheet(args, context)),
    ),
  },
  {
    name: 'sheet.create',
    summary: serverPrompt('tool.sheet.create', 1),
    args: '{ "path": "~/Desktop/suppliers.xlsx", "sheets": [{ "name": "Suppliers", "rows": [["Name", "Country", "Price"], ["Acme", "UK", 420]], "formats"?: { "C": "#,##0.00 €" } }] }',
    takes: ['path', 'sheets', 'rows', 'from', 'formulas', 'sheet', 'formats'],
    step: onFile('write "{name}"', 'write a document'),
    answers: 'file',
    counts: 'filesWritten',
    ...WRITES_FILE,
    asks: (args, mayUse) => tablesFor(args).some((path) => asksToRead({ path }, mayUse)),
    paths: (args) => [args.path, ...tablesFor(args)],
    ...verifiedBy(
      'the file is measured on disk after the write',
      failingUnlessFound(async (args, context) => (await sheetTools()).createSheet(args, context)),
    ),
  },
  {
    name: 'image.markup',
    summary: serverPrompt('tool.image.markup', 1),
    args: '{ "image"?: "C:\\\\pictures\\\\form.png" | "screenshot", "pdf"?: "C:\\\\docs\\\\contract.pdf", "page"?: 1, "marks"?: [{ "type": "arrow", "from": [20, 20], "to": [48, 40], "color"?: "red", "text"?: "here" }, { "type": "box|circle|highlight|redact", "at": [x, y, w, h] }, { "type": "circle", "around": "Sign in" }, { "type": "text", "at": [x, y], "text": "…" }], "units"?: "percent|px", "out"?: "path.png" }',
    step: 'mark up a picture',
    answers: 'file',
    writes: 'out',
    counts: 'filesWritten',
    ...LANE,
    ...KEEPS_TO_ITSELF,
    actionClass: 'write',
    asks: ({ pdf }, mayUse) => asksToRead({ path: pdf }, mayUse),
    paths: ({ image, pdf, out }) =>
      asTrimmed(pdf) ? [pdf, out] : [isScreen(image) ? screenshotFolder() : image, out],
    ...verifiedBy(
      'the new picture is saved under a name that was free, and shown',
      showingWhatItFound(async (args, context) =>
        (await import('./markup/mark-up.ts')).markUpPicture(args, context),
      ),
    ),
  },
];
