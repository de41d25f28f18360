import { symlinkSync } from 'node:fs';
import { expect, it } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { inHome, putFile } from '../../../../../test/support/agent/files.ts';
import { checkDraft, describeReport } from './check-draft.ts';
import { corpusFromPages } from './corpus-from-pages.ts';
import { buildCorpus } from './corpus.ts';
import { describeCorpus } from './describe-corpus.ts';
import { unsupportedFigures } from './figures.ts';
import { findInCorpus } from './find.ts';

useFakeHost();

const PAGES = [
  `Opening words.${' '.repeat(60)}Another\n\n\nsentence. The rent  is due\nmonthly. Last one.`,
  'It’s a well—known fact here. The rent is due monthly. It was 1234 and 12.00 and 4.1.',
];
const corpus = corpusFromPages('/docs', [{ id: 's1', path: '/docs/a', title: 'Lease', pages: PAGES }]);

it('numbers the documents of a folder, and leaves guarded files out', async () => {
  putFile('docs/b.txt', Array.from({ length: 7 }, () => 'x'.repeat(1000)).join('\n\n'));
  for (const name of [
    'a.exe',
    '~$lock.txt',
    'credentials.json',
    'sub/c.md',
    'keepass/d.txt',
    'Passwords.txt',
  ])
    putFile(`docs/${name}`);
  symlinkSync(putFile('.ssh/config'), inHome('docs/link.txt'));
  const built = await buildCorpus(inHome('docs'), { recursive: true });
  expect(built.sources.map(({ id, name, pages }) => [id, name, pages.length])).toEqual([
    ['S1', 'b.txt', 4],
    ['S2', 'c.md', 1],
  ]);
  expect(describeCorpus(built)).toMatch(
    /\| S1 \| b.txt \| txt \| 4 \| 7,012 \|[^]*## Not read\n\n- a.exe — .exe is not a document\n- Passwords.txt — it may hold passwords/,
  );
  expect((await buildCorpus(inHome('docs'))).skipped[0]).toMatchObject({
    name: '1 folder inside',
    why: expect.stringContaining('"recursive": true'),
  });
  await expect(buildCorpus(inHome('.ssh'))).rejects.toThrow('credential store');
});

it('quotes the sentence that holds the phrase, however the page is spaced', () => {
  expect(findInCorpus(corpus, 'RENT is due').map(({ text }) => text)).toEqual([
    'The rent  is due\nmonthly.',
    'The rent is due monthly.',
  ]);
  expect(findInCorpus(corpus, 'due monthly.', 1)[0]?.text).toBe('The rent  is due\nmonthly.');
});

it.each([
  ['"it\'s a well-known fact" [S1, page 2]', 'Everything quoted was found'],
  ['[s1 pp. 2] “the rent is due”', 'Everything quoted was found'],
  ['As they say, "it\'s a well-known fact," [S1 p2] it is', 'Everything quoted was found'],
  ['"it\'s a … fact here. The rent [...] monthly." [S1 p2]', 'Everything quoted was found'],
  ['"it\'s a … fact that rent falls" [S1 p2]', '- NOT IN ANY SOURCE'],
  ['"a well-known fact here" [S1 p1]', '- WRONG CITATION: "a well-known fact here" is on S1 p2 (Lease)'],
  ['"a well-known fact here"', 'Add [S1 p2] after it.'],
  ['"nobody ever said this" [S1 p1]', '- NOT IN ANY SOURCE'],
  ['"no" is not what they said, nor "too short" [S1 p3]', '0 checkable quotations. 1 citation points at'],
])('checks %s', (draft, finding) =>
  expect(describeReport(checkDraft(draft, corpus), corpus)).toContain(finding),
);

it('takes no clause for a percentage, and finds a sign by itself', () => {
  const pages = ['3. Invoices are due after 3 months.\n4. The fee is $5, and 7 per cent later.\n| 9 |'];
  const lease = corpusFromPages('/docs', [{ id: 's1', path: '/docs/a', title: 'Lease', pages }]);
  expect(unsupportedFigures('3%, 5%, $5, 7%, 9%', lease)).toEqual(['3%', '5%']);
  expect(findInCorpus(lease, '$')).toHaveLength(1);
});

it('takes a figure for supported where the draft shows the sum that gives it', () => {
  const pages = ['A delay costs 1.5% for each month.'];
  const contract = corpusFromPages('/docs', [{ id: 's1', path: '/docs/a', title: 'Contract', pages }]);
  const said = 'They may take off 3%: 2 months × 1.5% = 3% [Acme, S1 p1].';
  expect(unsupportedFigures(said, contract)).toEqual([]);
  expect(unsupportedFigures('3%, for 2 × 4.5% = 9%, x = 7%', contract)).toEqual(['3%', '4.5%', '7%']);
  expect(checkDraft(said, contract).dangling).toEqual([]);
});

it.each([
  ['5%', 'a rate of 5 pct'],
  ['5%', 'a discount of 5 to 7%'],
  ['5%', 'between five and seven percent'],
  ['5%', 'من ٥ إلى ٧ بالمئة'],
  ['$7', 'a fee of $5–7'],
  ['5%', 'خصم 5 بالمئة'],
  ['5%', 'خمسة بالمئة من المبلغ'],
  ['٥٪', 'five per cent'],
  ['€5', 'costs 5 euros'],
  ['€1,234.50', 'Gesamt 1.234,50 €'],
  ['1.234,50 €', 'in total 1,234.50'],
])('finds %s in "%s"', (figure, page) =>
  expect(
    unsupportedFigures(
      figure,
      corpusFromPages('/docs', [{ id: 's1', path: 'a', title: 'A', pages: [page] }]),
    ),
  ).toEqual([]),
);

it('takes only a sum that is right', () => {
  const pages = ['They paid 100, then 40, for 3 nights at 17.5 each, and 12 of 48 came.'];
  const bill = corpusFromPages('/docs', [{ id: 's1', path: 'a', title: 'Bill', pages }]);
  const right =
    'In 2026 they owe 100 - 40 = 60.00; 3 nights x 17.50 = 52.5; 12 / 48 = 25%; (100 + 40) × 3 = 420';
  expect(unsupportedFigures(right, bill)).toEqual(['17.50']);
  expect(unsupportedFigures('100 - 40 = 999, and 12 / 48 = 30%', bill)).toEqual(['999', '30%']);
});

it('reports the figures that no source has', () => {
  expect(unsupportedFigures('1,234 and 12.0 and 4.10 in 2024 [S1 p999], 42, $5, 234 or 7 %', corpus)).toEqual(
    ['4.10', '$5', '234', '7 %'],
  );
});
