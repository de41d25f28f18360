// What a run's searches found, and when it has searched enough.
import { describe, expect, it, test } from 'vitest';
import { findingsIn } from './findings.ts';
import {
  convergeNote,
  foundSoFar,
  newResearchLedger,
  noteResult,
  searchBudgetSpent,
  searchRefusal,
} from './ledger.ts';
import { nearlyContains, rankFindings } from './ranking.ts';

const results = (...lines: string[]) =>
  `searched\n\ntop results:\n${lines.map((line) => `- ${line}`).join('\n')}\n\nmore`;

describe('findings', () => {
  it.each([
    [
      'page.read',
      'url: https://a.test/x (tab 3)\nTitle: The page \nwords',
      [['The page', 'https://a.test/x']],
    ],
    ['page.read', 'url: ?\ntitle: Nowhere', []],
    ['url.open', 'url: https://a.test/', []],
    [
      'web.search',
      'Google (verbatim) results\n\n1. First one\n   https://a.test/1\n   a snippet\n12. Second\n   https://a.test/2',
      [
        ['First one', 'https://a.test/1'],
        ['Second', 'https://a.test/2'],
      ],
    ],
    [
      'web.search',
      results(
        'Images',
        'https://a.test › guide › part one',
        'How it is done',
        'https://b.test/long/path…',
        'Images',
        'https://c.test/cut/off...',
        'https://d.test/,',
      ),
      [
        ['How it is done', 'https://a.test/guide/part'],
        ['https://b.test/long', 'https://b.test/long'],
        ['https://c.test/cut', 'https://c.test/cut'],
        ['https://d.test/', 'https://d.test/'],
      ],
    ],
    [
      'web.search',
      'top results:\n\n- https://a.test/\n\n- https://b.test/',
      [['https://a.test/', 'https://a.test/']],
    ],
  ])('%s: %s', (tool, text, found) => {
    expect(findingsIn(tool, text).map(({ title, url }) => [title, url])).toEqual(found);
  });

  it('come in the order of what they say about the question', () => {
    const findings = [
      { title: 'Tea', url: 'https://a.test/' },
      { title: 'About Kurzgesagt films', url: 'https://b.test/' },
      { title: 'Brewing green tea', url: 'https://c.test/' },
    ];
    expect(rankFindings(findings, 'brewing tea', 2).map(({ title }) => title)).toEqual([
      'Brewing green tea',
      'Tea',
    ]);
    expect(rankFindings(findings, 'the channel Kurzgezakt', 1)).toEqual([findings[1]]);
    expect(rankFindings(findings, 'chess', 1)).toEqual([findings[0]]);
  });

  it('are near a word within two edits anywhere', () => {
    const near = ['xxkurzgesagtxx', 'kurzgsagt', 'xkurzzgesaagtx', 'kurxgexakt', 'kurz', ''];
    expect(near.map((text) => nearlyContains(text, 'kurzgesagt'))).toEqual([
      true,
      true,
      true,
      false,
      false,
      false,
    ]);
  });
});

describe('the budget', () => {
  const search = (ledger: ReturnType<typeof newResearchLedger>, url: string, ok = true) =>
    noteResult(ledger, 'web.search', results(url), ok);

  test('ends at the limit, which deep searches and replications raise', () => {
    for (const [tags, limit] of [
      [[], 10],
      [['replicate'], 16],
      [['replicate', 'timeline'], 30],
    ] as const) {
      const ledger = newResearchLedger('tea', tags);
      for (let count = 0; count < limit; count++) {
        expect(searchBudgetSpent(ledger)).toBe(false);
        search(ledger, `https://a.test/${count}`);
      }
      search(ledger, 'https://a.test/other', false);
      expect(searchBudgetSpent(ledger)).toBe(true);
      expect(searchRefusal(ledger, 'tea')).toContain(`searched the web ${limit} times`);
    }
  });

  test('ends after three searches in a row without anything new', () => {
    const ledger = newResearchLedger('tea');
    for (const page of ['a', 'A', 'a', 'b', 'a', 'a']) search(ledger, `https://${page}.test/`);
    expect(searchBudgetSpent(ledger)).toBe(false);
    expect(noteResult(ledger, 'page.read', 'url: https://c.test/', true)).toBe(1);
    search(ledger, 'https://c.test/');
    expect(searchBudgetSpent(ledger)).toBe(true);
    expect(searchRefusal(ledger, 'tea')).toMatch(
      /the last 3 searches turned up nothing.*you already have:\n- https:\/\/a\.test\/\n.*\n- https:\/\/c\.test\/\nLead with/s,
    );
  });

  test('asks after four searches whether that is enough', () => {
    const ledger = newResearchLedger('tea');
    for (let count = 0; count < 4; count++) {
      expect(convergeNote(ledger, 'tea')).toBeNull();
      search(ledger, `https://${count}.test/`);
    }
    expect(convergeNote(ledger, 'tea', ['the price', 'a date'])).toMatch(
      /^CHECK .*\(4 searches so far\).*finished: the price; a date\.$/s,
    );
    for (let count = 0; count < 60; count++) search(ledger, `https://new.test/${count}`);
    expect(ledger.findings).toHaveLength(60);
    expect(foundSoFar(ledger, 'tea')?.split('\n')).toHaveLength(6);
    expect(foundSoFar(newResearchLedger(), '')).toBeNull();
  });
});
