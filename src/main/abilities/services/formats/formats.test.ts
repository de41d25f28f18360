import { expect, test } from 'vitest';
import {
  describePull,
  describeIssues,
  describeRepos,
  readBackPath,
  shapeGithub,
  writeMatches,
} from './github.ts';
import { describeValues, docEndIndex, docText, encodeRange, sameCells, typedCell } from './google-files.ts';
import * as ids from './ids.ts';
import { adfDoc, adfText, linkedinEscape, linkedinUnescape } from './marked-up.ts';
import { notionBlocks, notionBlockText, notionLines, notionTitle } from './notion.ts';
import { money, unixDate, zonedTime } from './times.ts';

const PAGE = 'a1b2c3d4-e5f6-7890-abcd-ef1234567890';
const FILE = '1AbCdEfGhIjKlMnOpQrStUv';
const NOTION_LINK = `https://notion.so/acme/Road-map-${PAGE.replaceAll('-', '').toUpperCase()}?pvs=4`;
const AIRTABLE_LINK = 'https://airtable.com/appAbCdEfGhIjK/tblAbCdEfGhIjK/viw1';

test.each([
  [ids.googleFileId(`https://docs.google.com/document/d/${FILE}/edit?x`), FILE],
  [ids.googleFileId(`https://docs.google.com/document/u/1/d/${FILE}/edit`), FILE],
  [ids.googleFileId('a'.repeat(19)), null],
  [ids.notionId(NOTION_LINK), PAGE],
  [ids.notionId(PAGE), PAGE],
  [ids.trelloId('https://trello.com/c/AbCd1234/5-name'), 'AbCd1234'],
  [ids.jiraKey('eng-12'), 'ENG-12'],
  [ids.jiraKey('https://a.atlassian.net/board?selectedIssue=ENG-7'), 'ENG-7'],
  [ids.jiraKey('https://a.atlassian.net/browse/eng-12?selectedIssue=ENG-7'), 'ENG-12'],
  [ids.jiraKey('https://a.atlassian.net/jira/software/c/projects/ENG/issues/ENG-12'), 'ENG-12'],
  [ids.jiraKey('12'), null],
  [ids.jiraProject('eng'), 'ENG'],
  [ids.jiraProject('1ENG'), null],
  [ids.figmaKey('https://www.figma.com/design/AbCdEfGhIj12/Name'), 'AbCdEfGhIj12'],
  [ids.clickupTask('#86abc'), '86abc'],
  [ids.clickupTask('https://app.clickup.com/t/900123/ENG-4'), 'ENG-4'],
  [ids.numericId('1'.repeat(31)), null],
  [ids.airtableBase(AIRTABLE_LINK), 'appAbCdEfGhIjK'],
  [ids.airtableTable(AIRTABLE_LINK), 'tblAbCdEfGhIjK'],
  [ids.airtableTable('Sales Q1'), 'Sales%20Q1'],
  [ids.airtableTable('a/b'), { refused: '"table" must be a table\'s name or id, not a path' }],
  [ids.dropboxPath('Documents/notes.txt/'), '/Documents/notes.txt'],
  [ids.dropboxPath('/', { root: true }), ''],
  [ids.dropboxPath('/'), { refused: '"path" is required — like "/Documents/notes.txt"' }],
  [ids.dropboxPath('/a/../b'), { refused: '"path" must be a plain path inside Dropbox' }],
])('an id is read: %#', (read, expected) => {
  expect(read).toEqual(expected);
});

test('amounts are shown in the units of their currency', () => {
  const shown = [
    money(123_456, 'usd'),
    money(5000, 'JPY'),
    money(5, 'eur'),
    money(1_234_567, 'kwd'),
    money('x', 'usd'),
  ];
  expect(shown).toEqual(['1,234.56 USD', '5,000 JPY', '0.05 EUR', '1,234.567 KWD', '?']);
  expect([unixDate(0), unixDate(1_700_000_000)]).toEqual(['?', '2023-11-14 22:13']);
});

test.each([
  ['2026-10-02', { dateTime: '2026-10-02T00:00:00', timeZone: 'Africa/Cairo' }],
  ['2026-10-02T15:00', { dateTime: '2026-10-02T15:00:00', timeZone: 'Africa/Cairo' }],
  ['2026-10-02T15:00:01.25', { dateTime: '2026-10-02T15:00:01', timeZone: 'Africa/Cairo' }],
  ['2026-10-02T15:00+03:00', { dateTime: '2026-10-02T12:00:00', timeZone: 'UTC' }],
  ['2026-10-02T25:00Z', { refused: '"start" is not a real time' }],
  ['2026-10-02 15:00', { refused: '"start" must be a date and time like 2026-10-02T15:00' }],
])('the time %s', (text, expected) => {
  expect(zonedTime(text, 'start', 'Africa/Cairo')).toEqual(expected);
});

test('a document is read as lines, its tables row by row', () => {
  const paragraph = (content: string) => ({ paragraph: { elements: [{ textRun: { content } }] } });
  const row = (...cells: string[]) => ({ tableCells: cells.map((cell) => ({ content: [paragraph(cell)] })) });
  const table = { table: { tableRows: [row('a\n', '\n', 'b\n'), row('\n', '\n')] } };
  const contents = { tableOfContents: { content: [paragraph('Plan\n')] } };
  const content = [
    { sectionBreak: {} },
    contents,
    paragraph('Hello\n'),
    paragraph('\n'),
    { ...table, endIndex: 57 },
  ];
  expect(docText({ body: { content } })).toBe('Plan\nHello\na |  | b');
  expect([docEndIndex({ body: { content } }), docEndIndex({})]).toEqual([56, 1]);
});

test('cells are shown, and compared with what was written', () => {
  expect(encodeRange('Sheet1!A1:C10')).toBe('Sheet1!A1%3AC10');
  expect(encodeRange('Q1/Q2!A1')).toHaveProperty('refused');
  expect(describeValues([['a', 1]], 'A1')).toBe('A1 — 1 row:\n1. a | 1');
  const many = describeValues(Array(201).fill(['x']), 'A1').split('\n');
  expect([many.length, many.at(-1)]).toEqual([202, '… 1 more rows']);
  expect(sameCells([['12', '']], [[' 12 '], ['more']])).toBe(true);
  expect(sameCells([['12', 'x']], [['12']])).toBe(false);
  // What Sheets makes of what was typed.
  const written = [
    '£12.50',
    '50%',
    '1,250',
    '2025-06-01',
    '01/06/2025',
    '1 June 2025',
    '09:30',
    'true',
    '=sum(A1)',
  ];
  const stored = [12.5, 0.5, 1250, 45809, 45809, 45809, 9.5 / 24, true, '=SUM(A1)'];
  expect(sameCells([written], [stored])).toBe(true);
  const sameAsNext = written.filter((cell, at) => sameCells([[cell]], [[stored[at + 1]]]));
  expect(sameAsNext).toEqual(['2025-06-01', '01/06/2025']);
  expect(['0790123456', '+44 20 7946', '12', '0.5'].map(typedCell)).toEqual([
    "'0790123456",
    "'+44 20 7946",
    '12',
    '0.5',
  ]);
  expect(sameCells([['007']], [[7]])).toBe(false);
});

test('text becomes blocks, and says what did not fit', () => {
  const shapes = (text: string) => notionBlocks(text).blocks.map(({ type }) => type);
  expect(shapes('# Plan\r\n\r\n- a\n- b\n\nEnd')).toEqual([
    'heading_2',
    'bulleted_list_item',
    'bulleted_list_item',
    'paragraph',
  ]);
  expect(notionBlocks('- a\nb').blocks[0]).toMatchObject({
    bulleted_list_item: { rich_text: [{ text: { content: 'a\nb' } }] },
  });
  expect(notionBlocks('short').cut).toBe('');
  const { blocks, cut } = notionBlocks(`${'x'.repeat(2500)}\n\n${'- a\n'.repeat(120)}`);
  expect(blocks).toHaveLength(100);
  expect(cut).toBe(
    '1 of its paragraphs were cut to 2000 characters, and its last 21 paragraphs or list items were left out',
  );
});

test('blocks become lines, indented by three levels at most', () => {
  const text = (type: string, id: string, words: string) => ({
    id,
    type,
    [type]: { rich_text: [{ plain_text: words }] },
  });
  const children = new Map([
    ['1', [{ id: 'c', type: 'column', column: {} }]],
    ['c', [text('quote', '2', 'two')]],
    ['2', [text('toggle', '3', 'three')]],
    ['3', [text('paragraph', '4', 'four')]],
  ]);
  expect(notionLines([text('heading_1', '1', 'one')], children)).toEqual([
    '# one',
    '  > two',
    '    ▸ three',
    '      four',
  ]);
  const page = { id: 'p', type: 'child_page', child_page: {} };
  expect(notionBlockText({ results: [page] })).toBe('[sub-page] "Untitled" — id p');
  expect(notionTitle({ properties: { Name: { type: 'title', title: [{ plain_text: 'Map' }] } } })).toBe(
    'Map',
  );
});

test('Jira and LinkedIn give back the text that they were given', () => {
  expect(adfText(adfDoc('a\r\nb\n\n\nc'))).toBe('a\nb\nc\n');
  expect(adfDoc('')).toEqual({ type: 'doc', version: 1, content: [{ type: 'paragraph', content: [] }] });
  const odd = String.raw`\|{}@[]()<>#*_~ \\a`;
  expect(linkedinUnescape(linkedinEscape(odd))).toBe(odd);
});

const REPO = 'https://github.com/octocat/hello.world.git/';
test.each([
  [
    'github.repos',
    { limit: 100 },
    'GET /user/repos?sort=updated&per_page=100&affiliation=owner,collaborator,organization_member',
  ],
  ['github.repos', { action: 'list' }, 'github.repos does not take "action" (it takes query, limit)'],
  ['github.repos', { limit: 0 }, '"limit" must be 1 to 100'],
  ['github.issues', { action: 'List', repo: REPO }, '"action" must be one of list, create, comment'],
  [
    'github.issues',
    { action: 'list', repo: REPO },
    'GET /repos/octocat/hello.world/issues?state=open&per_page=30',
  ],
  [
    'github.issues',
    { action: 'list', repo: 'octocat/..' },
    '"repo" must be owner/name, like "octocat/hello-world"',
  ],
  ['github.prs', { action: 'read', repo: REPO, number: '#12' }, 'GET /repos/octocat/hello.world/pulls/12'],
  [
    'github.prs',
    { action: 'read', repo: REPO, number: 1.5 },
    `"number" is required — the pull request's number`,
  ],
  [
    'github.prs',
    { action: 'comment', repo: REPO, number: 1, body: 'x' },
    'POST /repos/octocat/hello.world/issues/1/comments',
  ],
  [
    'github.issues',
    { action: 'create', repo: REPO, title: 'x'.repeat(257) },
    '"title" is longer than 256 characters',
  ],
])('%s %j', (tool, args, expected) => {
  const shaped = shapeGithub(tool, args);
  expect(shaped.ok ? `${shaped.request.method} ${shaped.request.path}` : shaped.refused).toBe(expected);
});

test('an issue is sent as it was given, and found again', () => {
  const shaped = shapeGithub('github.issues', {
    action: 'create',
    repo: 'a/b',
    title: ' Fix\r\nit',
    labels: ['bug', '', 3, ' '],
  });
  if (!shaped.ok) throw new Error(shaped.refused);
  expect(shaped.request.body).toEqual({ title: ' Fix\r\nit', labels: ['bug'] });
  expect(readBackPath(shaped.request, { number: 7 })).toBe('/repos/a/b/issues/7');
  expect(readBackPath(shaped.request, {})).toBeNull();
  expect(readBackPath({ method: 'POST', path: '/repos/a/b/issues/7/comments' }, { id: 9 })).toBe(
    '/repos/a/b/issues/comments/9',
  );
  expect(writeMatches(shaped.request.body, { title: 'Fix\nit ' })).toBe(true);
  expect(writeMatches({ body: 'a' }, null)).toBe(false);
});

test('GitHub in words', () => {
  const repos = [{ full_name: 'a/Web', private: true, open_issues_count: 2 }, { full_name: 'a/api' }];
  expect(describeRepos(repos, '')).toBe('- a/Web (private) — 2 open issues/PRs\n- a/api');
  expect(describeIssues([], 'issues')).toBe('No issues in that state.');
  const pull = {
    number: 3,
    title: 'T',
    merged: true,
    draft: true,
    user: { login: 'sara' },
    head: { ref: 'x' },
    base: { ref: 'main' },
  };
  expect(describePull(pull, [{ status: 'added', filename: 'a.ts' }]).split('\n')).toEqual([
    '#3 T — merged (draft), by @sara',
    'x → main; +0 −0 in 0 files',
    '',
    '',
    'Files:',
    '  added a.ts',
  ]);
});
