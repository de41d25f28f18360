import { describe, expect, it } from 'vitest';
import { appCategory } from './app-category.ts';
import { langOf } from './common-facts.ts';
import { correctionSignature } from './correction-event.ts';
import { errorClass, mcpCategory } from './run-categories.ts';
import { runEvents } from './run-events.ts';
import { scrubImprovementEvent } from './scrub.ts';
import { siteCategory } from './site-category.ts';
import { coarse, costBucket, publicId } from './values.ts';

describe('the scrubber', () => {
  const head = { v: 1, t: 'run', hour: 0 };

  it.each([
    null,
    [],
    { ...head, v: 2 },
    { ...head, t: 'text' },
    { ...head, hour: 12.5 },
    { ...head, hour: 10_000_001 },
  ])('refuses %j', (event) => expect(scrubImprovementEvent(event)).toBeNull());

  it('bounds what fits, and leaves out the rest', () => {
    const tools = [
      { tool: 'Page.Click', n: 3, fail: 5 },
      { tool: 'page.click', n: 1 },
      { tool: 'mcp.read', n: 1 },
      { tool: 'page.a.b', n: 1 },
    ];
    const fails = [{ tool: 'page.click', err: 'loop', n: 0 }];
    const given = {
      ...head,
      text: 'words',
      ver: '1.2.3',
      steps: 7000,
      secs: 2.6,
      calls: -3,
      searched: 'true',
      apps: ['chat', 'chat', 'mine'],
      sites: 'news',
      tools,
      fails,
    };
    expect(scrubImprovementEvent(given)).toEqual({
      ...head,
      steps: 1000,
      secs: 3,
      apps: ['chat'],
      tools: [{ tool: 'page.click', n: 3, fail: 3 }],
      fails: [],
    });
  });
});

it('makes values coarse and ids stable', () => {
  expect([0.4, 2.5, 12, 13, 149, 1234, 1250, 99_950, NaN].map(coarse)).toEqual([
    0, 3, 10, 15, 150, 1200, 1300, 100_000, 0,
  ]);
  expect([0.001, 0.0009, undefined, 3].map(costBucket)).toEqual(['lt_0_01', 'lt_0_001', '0', 'ge_0_5']);
  expect([publicId('rule', 'abc'), publicId('term', ' ABC !!')]).toEqual(['r1a47e90bb9de', 't1a47e90bb9de']);
});

it.each([
  [appCategory, 'C:\\Program Files\\VS\\Code.exe', 'code_editor'],
  [appCategory, 'idea64.exe', 'code_editor'],
  [appCategory, 'ledger.exe', 'other'],
  [appCategory, ' ', 'unknown'],
  [siteCategory, '192.168.1.4:8080', 'local'],
  [siteCategory, 'https://mail.google.com/u/0', 'email'],
  [siteCategory, 'www.google.com.eg/search?q=a', 'search'],
  [siteCategory, 'google.evil.example', 'other'],
  [siteCategory, 'onedrive.live.com', 'docs'],
  [siteCategory, 'https://news.bbc.co.uk.', 'news'],
  [siteCategory, '', 'unknown'],
  [errorClass, 'HTTP_429', 'rate_limit'],
  [errorClass, 'DEAD_TARGET', 'not_found'],
  [errorClass, '502', 'http_5xx'],
  [errorClass, 'no_code', 'other'],
  [mcpCategory, 'mcp.github.create_issue', 'code'],
  [mcpCategory, 'mcp.weather.search_files', 'other'],
])('classifies fact %#', (classify, fact, category) => expect(classify(fact)).toEqual(category));

it('tells a language from its code and its script', () => {
  expect([
    langOf('en-US', 'send الملف'),
    langOf(null, 'send'),
    langOf('fr', 'envoie'),
    langOf('', '12'),
  ]).toEqual(['mixed', 'en', 'other', 'unknown']);
});

it.each([
  ['hello there', 'Hello there', ['casing'], 'none'],
  ['Hello, world.', 'hello world', ['punctuation', 'casing'], 'none'],
  ['to morrow', 'tomorrow', ['spacing'], 'none'],
  ['we go there now', 'we ate much cake', ['rewrite'], 'none'],
  ['the bark', 'the park', ['misheard_term'], 'accent_bp'],
  ['ask moan a', 'ask Mona Ali', ['misheard_term'], 'technical'],
  ['the see', 'the sea', ['misheard_word'], 'other'],
  ['twenty five', '25', ['number_format'], 'none'],
  ['um send it to her', 'send it to her today', ['extra_words', 'missing_words'], 'none'],
  ['ابعت file', 'ابعت الملف', ['language_mix', 'misheard_word'], 'other'],
  ['shukran', 'شكرا', ['script_wrong', 'misheard_word'], 'other'],
])('reads "%s" corrected to "%s"', (before, after, classes, term) => {
  expect(correctionSignature({ before, after })).toMatchObject({ classes, term, lib: false });
});

it('names a misheard library term by its public id only', () => {
  const libraryTerm = () => ({ term: 'Figma', tier: 'tools' });
  expect(correctionSignature({ before: 'open sigma', after: 'open figma', libraryTerm })).toMatchObject({
    term: 'technical',
    lib: true,
    termId: publicId('term', 'Figma'),
    size: 1,
  });
});

it("rolls a run's steps up by tool, error class, server and product", () => {
  const steps = [
    { tool: 'mcp.slack.post', ok: false },
    { tool: 'doc.write', ok: false, ms: 4000, errorCode: 'THREW' },
    { tool: 'page.click', ok: false, errorCode: 'NO_TARGET' },
    { tool: 'Page.click', ok: false, errorCode: 'DEAD_TARGET' },
    { tool: 'mine.own', ok: true },
  ];
  const calls = [
    { tool: 'app.open', args: { app: 'excel' } },
    { tool: 'url.open', args: { url: 'github.com' } },
    { tool: 'page.click', args: {} },
  ];
  const { run, generations } = runEvents({ steps, calls, ok: true, startedBy: 'demo' }, { nowMs: 0 });
  expect(run).toMatchObject({
    kind: 'browser',
    trigger: 'typed',
    outcome: 'done',
    apps: ['browser', 'spreadsheet'],
    siteCat: 'code_host',
    firstFail: 2,
    tools: [{ tool: 'page.click', n: 2, fail: 2 }, { tool: 'doc.write' }, { tool: 'other.tool', fail: 0 }],
    fails: [
      { tool: 'page.click', err: 'not_found', n: 2 },
      { tool: 'doc.write', err: 'crashed', n: 1 },
    ],
    mcp: [{ cat: 'comms', n: 1, fail: 1 }],
  });
  expect(generations).toMatchObject([{ kind: 'document', ok: false, secs: 4 }]);
});
