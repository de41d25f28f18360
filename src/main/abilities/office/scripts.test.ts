// The scripts as text, since neither Windows PowerShell nor Office can be had here.
import { expect, test } from 'vitest';
import { powerShellFaults, powerShellShape } from '../../../../test/support/processes/powershell-syntax.ts';
import { excelScript, type ExcelRequest } from './excel/excel-script.ts';
import { outlookScript, type OutlookRequest } from './outlook/outlook-script.ts';
import { probeScript } from './probe.ts';
import type { WordRequest } from './word/word-actions.ts';
import { wordScript } from './word/word-script.ts';

const ANSWER = 'C:\\temp\\answer.json';
const HOSTILE = `it's ‘a’ ‚b‛ $(calc) \`n "; calc #\r\n@'\n'@\n\0مرحبا`;

const excelRequests = (text: string, path: string): ExcelRequest[] => [
  { action: 'read', path, sheet: text, range: '$a$1 : b2' },
  { action: 'write', path, sheet: text, range: 'B2', values: [[text, 1e21, null], [`=${text}`, true], []] },
  { action: 'format', path, range: 'A1', numberFormat: text, fill: '#FFF2CC', bold: true, autofit: true },
  { action: 'format', path, range: 'A1', fontColor: 'C00000', italic: false, wrap: true, border: true },
  { action: 'chart', path, range: 'A1:B3', title: text, type: 'scatter' },
  { action: 'chart', path, range: 'A1:B3', at: '$H$2' },
  { action: 'create', path, sheets: [text, ' ', text] },
  ...['pdf', 'csv', 'xlsx'].map((ending): ExcelRequest => ({
    action: 'save',
    path,
    as: `${text}.${ending}`,
  })),
  { action: 'save', path: `${path}.xlsx`, as: `${text}.xlsx` },
];

const NOTHING = { row: '', paragraph: '', comment: '', picture: 0 };

const wordRequests = (text: string, path: string): WordRequest[] => [
  { action: 'read', path },
  { action: 'append', path, paragraphs: [{ text, style: ' Heading 1 ', bold: true }, { text }] },
  { action: 'append', path, paragraphs: [{ text, like: text }, { text }], after: text },
  { action: 'create', path, paragraphs: [{ text }] },
  { action: 'replace', path, find: text, replace: text, matchCase: true },
  {
    action: 'replace',
    path,
    find: '',
    replace: text,
    matchCase: true,
    cell: { table: 1, row: 2, column: 3 },
  },
  { action: 'swap', path, cell: { table: 1, row: 2, column: 3 }, other: { table: 1, row: 2, column: 4 } },
  { action: 'remove', path, ...NOTHING, row: text },
  { action: 'remove', path, ...NOTHING, paragraph: text },
  { action: 'remove', path, ...NOTHING, comment: text },
  { action: 'remove', path, ...NOTHING, picture: 2 },
  { action: 'accept', path, accept: true, author: text, find: text },
  { action: 'table', path, rows: [[text], [text, text]], headerBold: true },
  { action: 'table', path, rows: [[text]], after: text, headerBold: true },
  { action: 'table', path, rows: [[text]], before: text, headerBold: true },
  { action: 'format', path, find: text, font: text, size: 4, color: 'c00000', highlight: true, bold: false },
  { action: 'format', path, find: '', all: true, font: text, size: 14, bold: false },
  ...['pdf', 'docx'].map((ending): WordRequest => ({ action: 'save', path, as: `${text}.${ending}` })),
];

const outlookRequests = (text: string, path: string): OutlookRequest[] => [
  { action: 'list', folder: 'drafts', unread: true, search: text },
  { action: 'read', id: text },
  { action: 'people', id: text, all: true },
  { action: 'reply', id: text, text, all: true, attach: [path], send: true },
  { action: 'reply', id: text, text, all: false, attach: [], send: false },
  { action: 'send', to: text, cc: text, subject: text, text, attach: [path, path], send: true },
  { action: 'send', to: text, subject: text, text, attach: [], send: false },
];

const scriptsWith = (text: string, path: string) => [
  ...excelRequests(text, path).map((request) => excelScript(request, ANSWER)),
  ...wordRequests(text, path).map((request) => wordScript(request, ANSWER)),
  ...outlookRequests(text, path).map((request) => outlookScript(request, ANSWER)),
];

test('every script is sound, and nothing that is said leaves its literal', async () => {
  const hostile = scriptsWith(HOSTILE, `C:\\${HOSTILE}`);
  const harmless = scriptsWith('text', 'C:\\path');
  for (const script of [probeScript(ANSWER), ...hostile, ...harmless])
    expect(await powerShellFaults(script)).toEqual([]);
  const shapes = async (scripts: string[]) => Promise.all(scripts.map(powerShellShape));
  expect(await shapes(hostile)).toEqual(await shapes(harmless));
  expect(hostile.join('')).not.toContain('\0');
});

test('where Office has registered its .NET types, Word takes no argument from a direct call', () => {
  const scripts = wordRequests('a\tb', 'C:\\path').map((request) => wordScript(request, ANSWER));
  expect(scripts.join('\n')).toContain('Call $document ');
  expect(scripts.join('\n').match(/\$(?:document|copy|app)\.\w+\((?!\)).*/g)).toBeNull();
});

test.each<[refusal: string, request: ExcelRequest]>([
  ['"A0" is not a cell range like B2:F40', { action: 'read', path: 'a', range: 'A0' }],
  ['"A1:B2:C3" is not a cell range like A1:B13', { action: 'chart', path: 'a', range: 'A1:B2:C3' }],
  [
    'type is column, bar, line, pie, area or scatter',
    { action: 'chart', path: 'a', range: 'A1', type: 'pdf' },
  ],
  ['give "values" as rows', { action: 'write', path: 'a', range: 'A1', values: [[]] }],
  ['at most 5000 cells', { action: 'write', path: 'a', range: 'A1', values: Array(5001).fill([1]) }],
  ['"x" is not a cell like B2', { action: 'write', path: 'a', range: 'x', values: [[1]] }],
  ['say what to change: bold', { action: 'format', path: 'a', range: 'A1', border: false }],
  ['"red" is not a colour like #FFF2CC', { action: 'format', path: 'a', range: 'A1', fill: 'red' }],
  ['save as .xlsx, .csv or .pdf', { action: 'save', path: 'a', as: 'a.xls' }],
])('Excel is not asked for what cannot be: %s', (refusal, request) => {
  expect(() => excelScript(request, ANSWER)).toThrow(refusal);
});

test.each<[refusal: string, request: WordRequest]>([
  ['give "paragraphs": [{ "text"', { action: 'append', path: 'a', paragraphs: [{ text: '' }] }],
  [
    '"heading 4" is not a style this knows: normal, heading 1',
    { action: 'create', path: 'a', paragraphs: [{ text: 'a', style: 'heading 4' }] },
  ],
  [
    'at most 255 characters at a time; split it',
    { action: 'replace', path: 'a', find: 'a'.repeat(256), replace: '', matchCase: false },
  ],
  [
    'at most 5000 cells in one table',
    { action: 'table', path: 'a', rows: Array(5001).fill(['']), headerBold: true },
  ],
  ['give the text to "find" and format', { action: 'format', path: 'a', find: '', bold: true }],
  ['size is a point size between 4 and 200', { action: 'format', path: 'a', find: 'a', size: 3 }],
  ['save as .docx or .pdf', { action: 'save', path: 'a', as: 'a.doc' }],
])('Word is not asked for what cannot be: %s', (refusal, request) => {
  expect(() => wordScript(request, ANSWER)).toThrow(refusal);
});

test('a paragraph without a style leaves its look to the one above it', () => {
  const paragraphs = [{ text: 'a' }, { text: 'b', style: 'Title' }, { text: 'c', bold: true }, { text: 'د' }];
  const script = wordScript({ action: 'create', path: 'a', paragraphs }, ANSWER);
  expect(script.match(/Append '.*/g)).toEqual([
    "Append 'a' ($null) $null $null (1)",
    "Append 'b' (-63) $null $null (1)",
    "Append 'c' ($null) $null (1) (1)",
    "Append 'د' ($null) $null $null (0)",
  ]);
});

test('what Word would read as a pattern is looked for as it stands', () => {
  const replace = wordScript(
    { action: 'replace', path: 'a', find: 'x^2', replace: '^c\n', matchCase: false },
    ANSWER,
  );
  expect(replace).toMatch(/\$text = 'x\^\^2'[^]*Execute\(\$text, .*'\^\^c\^l', 2\)/);
});
