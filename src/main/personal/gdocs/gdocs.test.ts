// Markdown written into a simulated Google Doc.
import type { docs_v1 } from '@googleapis/docs';
import { expect, test } from 'vitest';
import { SimulatedDoc } from '../../../../test/support/connections/simulated-doc.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { highlightRgb } from '../../../shared/markdown/highlight.ts';
import { convertForDoc } from './convert.ts';
import { DOC_CHECK_FIELDS, docOutline } from './outline.ts';
import { titleFor } from './paragraphs.ts';
import { batches, markdownToDoc } from './requests.ts';

useFakeHost();

const MARKDOWN = `# Plan 😀

Some **bold 👩‍💻 text** and *خط مائل*, with [a link](https://a.test/x) and ==a mark==.

- one
  - two **deep**
    - ثلاثة
- four

Between the lists.

1. first
2. ~~second~~

| Name | Sum |
| --- | --- |
| **سارة** 😀 | ==12== |
| Omar | \`7\` |

> A quote

> [!TIP] Use **it**

\`\`\`js
let a;

  b = 1;
\`\`\`

| Last |
| --- |
| *end* |
`;

function expectPlan(doc: SimulatedDoc, title: string): void {
  expect(doc.styled({ bold: true })).toEqual([
    'bold 👩‍💻 text',
    'deep',
    'Name',
    'Sum',
    'سارة',
    'Tip',
    'it',
    'Last',
  ]);
  expect(doc.styled({ italic: true })).toEqual(['خط مائل', 'end']);
  expect(doc.styled({ strikethrough: true })).toEqual(['second']);
  expect(doc.styled({ link: { url: 'https://a.test/x' } })).toEqual(['a link']);
  expect(doc.styled({ backgroundColor: highlightRgb('yellow') })).toEqual(['a mark', '12']);
  expect(doc.styled({ weightedFontFamily: { fontFamily: 'Roboto Mono' } })).toEqual([
    '7',
    'let a;',
    '  b = 1;',
  ]);

  const paragraphs = doc.paragraphs();
  expect(paragraphs.find(({ text }) => text === 'Plan 😀')?.style).toBe(title);
  const dots = 'BULLET_DISC_CIRCLE_SQUARE';
  const numbers = 'NUMBERED_DECIMAL_ALPHA_ROMAN';
  expect(paragraphs.flatMap(({ text, bullet, depth }) => (bullet ? [[text, bullet, depth]] : []))).toEqual([
    ['one', dots, 0],
    ['two deep', dots, 1],
    ['ثلاثة', dots, 2],
    ['four', dots, 0],
    ['first', numbers, 0],
    ['second', numbers, 0],
  ]);
  expect(paragraphs.flatMap(({ text, indent }) => (indent ? [[text, indent]] : []))).toEqual([
    ['A quote', 36],
    ['Tip', 12],
    ['Use it', 12],
  ]);
  const cells = ['Name', 'Sum', 'سارة 😀', '12', 'Omar', '7'];
  const table = paragraphs.findIndex(({ text }) => text === 'Name');
  expect(paragraphs.slice(table, table + cells.length).map(({ text }) => text)).toEqual(cells);
}

test('a new document has its styles on the right words', () => {
  const doc = new SimulatedDoc();
  const { requests, plain, wasCut } = markdownToDoc(MARKDOWN, 1);
  const checked: docs_v1.Schema$BatchUpdateDocumentRequest = { requests };
  doc.apply(checked.requests ?? []);
  expectPlan(doc, 'TITLE');
  expect(wasCut).toBe(false);
  expect(plain).toContain('Name | Sum\nسارة 😀 | 12\nOmar | 7\nA quote\nTip\nUse it\nlet a;');
});

test('text that is added takes nothing over from the text before it', () => {
  const doc = new SimulatedDoc('Old 😀 words', {
    text: { italic: true, link: { url: 'https://old.test' } },
    paragraph: { namedStyleType: 'HEADING_2', bullet: 'old', depth: 0 },
  });
  const before = doc.styled({ italic: true });
  const { requests } = markdownToDoc(MARKDOWN, doc.endIndex, { separate: true });
  for (const batch of batches(requests, 7)) doc.apply(batch);
  expect(doc.paragraphs()[0]).toEqual({ text: 'Old 😀 words', style: 'HEADING_2', bullet: 'old', depth: 0 });
  expect(doc.styled({ link: { url: 'https://old.test' } })).toEqual(before);
  expect(doc.paragraphs().filter(({ bullet }) => bullet === 'old')).toHaveLength(1);
  expect(doc.paragraphs().find(({ text }) => text === 'Plan 😀')?.style).toBe('HEADING_1');
  expect(doc.styled({ bold: true })).toContain('bold 👩‍💻 text');
});

const row = (cells: number) => `|${' x |'.repeat(cells)}`;
const table = (rows: number, columns: number) =>
  [
    row(columns),
    `|${' --- |'.repeat(columns)}`,
    ...Array.from({ length: rows - 1 }, () => row(columns)),
  ].join('\n');

test.for([
  ['text within the limit', 'word '.repeat(29_000), false],
  ['text beyond it', `${'word '.repeat(29_000)}\n\n${'more '.repeat(2000)}`, true],
  ['a table within its limits', table(200, 20), false],
  ['a table with too many rows', table(201, 2), true],
  ['a table with too many columns', table(2, 21), true],
  ['rows beyond the limit that say nothing', `${table(200, 2)}\n|  |  |`, false],
] as const)('%s', ([, markdown, wasCut]) => {
  const conversion = markdownToDoc(markdown, 1);
  expect(conversion.wasCut).toBe(wasCut);
  expect(conversion.plain).not.toContain('more');
  new SimulatedDoc().apply(conversion.requests);
});

test('a chart becomes a table, and what cannot be drawn stays as it is', () => {
  const chart = '```chart\ntitle: Sales\nunit: %\nNorth: 40\nSouth: $20\n```';
  expect(markdownToDoc(chart, 1).plain).toBe(
    `Sales\nNorth | 40% | ${'█'.repeat(20)}\nSouth | $20 | ${'█'.repeat(10)}`,
  );
  expect(
    markdownToDoc('```chart\nnothing\n```\n\n---\n\n- x\n\n  | a | b |\n  |---|---|\n  | c | d |', 1).plain,
  ).toBe('nothing\nx\na | b\nc | d');
  expect(markdownToDoc('---', 1)).toEqual({ requests: [], plain: '', start: 1, wasCut: false });
});

test.for([
  ['text\n\n## The *plan*\nmore', 'The plan'],
  ['| a |\n|---|\n| b |', 'Untitled'],
  [`# ${'long word '.repeat(10)}`, `${'long word '.repeat(7)}long word…`],
])('the title of %j is "%s"', ([markdown, title]) => {
  expect(titleFor(markdown!, 'Untitled')).toBe(title);
});

test('reading back counts what is formatted outside of tables', () => {
  const run = (content: string, textStyle = {}) => ({ textRun: { content, textStyle } });
  const bold = run('a', { bold: true });
  const content = [
    { startIndex: 1, paragraph: { paragraphStyle: { namedStyleType: 'TITLE' }, elements: [bold] } },
    { startIndex: 5, paragraph: { bullet: {}, elements: [bold, run(' ', { bold: true })] } },
    {
      startIndex: 9,
      table: { tableRows: [{ tableCells: [{ content: [{ paragraph: { elements: [bold] } }] }] }] },
    },
    { startIndex: 20, paragraph: { elements: [run('b', { backgroundColor: {} })] } },
  ];
  expect(docOutline({ body: { content } }, 5)).toEqual({
    headings: 0,
    listItems: 1,
    bold: 1,
    tables: 1,
    highlights: 1,
  });
  expect(DOC_CHECK_FIELDS).toContain('startIndex');
});

test('the worker converts as the function does', async () => {
  const { requests, ...rest } = markdownToDoc(MARKDOWN, 5, { separate: true });
  const converted = await convertForDoc(MARKDOWN, 5, true);
  expect(converted).toMatchObject(rest);
  expect(converted.batches.flatMap((batch): unknown => JSON.parse(batch))).toEqual(requests);
});
