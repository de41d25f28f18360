// Requests to do what others have done well, and what their answers are held to.
import { describe, expect, it, test } from 'vitest';
import { newResearchLedger } from '../ledger/ledger.ts';
import { checkReplicateAnswer, replicateOutcome, unopenedLinks } from './answer-checks.ts';
import { replicateIntent } from './intent.ts';
import { noteReplicateSource, startReplicate } from './source-store.ts';
import { precedentQuery, replicateBrief, replicateLeadsBlock } from './texts.ts';

describe('a replicate request', () => {
  it.each([
    [
      'Help me promote my bakery on Instagram',
      {
        category: 'social',
        channel: 'Instagram',
        kind: 'bakery',
        business: 'bakery',
        market: null,
        language: 'en',
      },
    ],
    ['Write cold emails for my agency', { category: 'outreach', channel: 'email', kind: 'agency' }],
    ['who did this best?', { category: 'growth', kind: null, business: null }],
    ['how do we grow bluebird', { category: 'growth', business: 'Blue Bird', kind: null }],
    [
      'just write the launch post for our little café in Cairo',
      { kind: 'little café', market: 'Egypt', resultOnly: true },
    ],
    ['a pitch deck for my B2B SaaS', { category: 'pitch', kind: 'B2B SaaS' }],
    [
      'عايز حملة اعلانات على الفيس لوكالة تصميم b2b بتاعتي',
      {
        category: 'ads',
        channel: 'Facebook',
        kind: 'B2B design agency',
        market: 'Egypt and the Middle East',
        language: 'ar',
      },
    ],
  ])('%s', (text, intent) => {
    expect(replicateIntent(text, { ventures: ['X', 'Blue Bird'] })).toMatchObject(intent);
  });

  it.each([
    '',
    'Promote my bakery. Can you delete this post',
    'market price of gold',
    'how do we grow tomatoes',
  ])('is not: %s', (text) => expect(replicateIntent(text, { ventures: ['Blue Bird'] })).toBeNull());

  it('becomes a question about others, and a brief about the user', () => {
    const intentOf = (text: string) => replicateIntent(text, { ventures: ['Blue Bird'] })!;
    const mails = precedentQuery(intentOf('Write cold emails for my agency'));
    expect(mails).toMatch(/how an agency or a similar business won .* outreach sequences\. For each: /);
    const own = intentOf('Help me promote my university Blue Bird on TikTok in Dubai');
    expect(precedentQuery(own)).toMatch(
      /how businesses like this one built .* customers on TikTok \(in the UAE first, then anywhere\)\. For/,
    );
    expect(precedentQuery(own)).not.toContain('Blue');
    expect(replicateBrief({ ...own, kind: 'school' })).toBe(
      '\n\nREPLICATE — outcome: social (TikTok); business: Blue Bird (school); market: the UAE; answer in: English; format: who did this best, your version, the assets.',
    );
    expect(replicateLeadsBlock('q', ' ')).toBe('');
    expect(replicateLeadsBlock('q', 'a'.repeat(7000))).toContain(`:\n${'a'.repeat(6000)}\n\n`);
  });
});

describe('the answer of a replication', () => {
  const SOURCE = 'They wrote one short honest letter to every single customer who had left them last year';
  const WORDS = SOURCE.split(' ');

  function ledgerWith(text: string, tool = 'page.read', ok = true) {
    const ledger = newResearchLedger();
    startReplicate(ledger);
    noteReplicateSource(ledger, tool, text, ok);
    return ledger;
  }
  const codeOf = (answer: string, text: string, sent = new Set<string>()) =>
    checkReplicateAnswer(answer, ledgerWith(text), sent)?.code;

  it('is sent back for twelve copied words, however they are written', () => {
    const cited = '\nhttps://a.test/';
    const text = `url: https://a.test/\n${SOURCE.replace('letter ', 'letter\n')}`;
    expect(codeOf(WORDS.slice(0, 11).join(' ') + cited, text)).toBeUndefined();
    expect(codeOf(WORDS.slice(2, 14).join(', ').toUpperCase() + cited, text)).toBe('REPLICATE_COPIED');
    expect(codeOf(`${SOURCE} ${cited.trim()}`, text)).toBeUndefined();
    expect(
      codeOf(`${WORDS.slice(0, 8).join(' ')}\n${WORDS.slice(8).join(' ')}${cited}`, text),
    ).toBeUndefined();
    expect(checkReplicateAnswer(`So ${SOURCE}, he said.`, ledgerWith(text), new Set())?.note).toMatch(
      /\n"they wrote .* left them last year…" \(16 words in a row\)$/,
    );
    const arabic = 'كتبوا رسالة قصيرة وصادقة لكل عميل تركهم في السنة الماضية ثم اتصلوا به';
    expect(codeOf(arabic.replace('رسالة', 'رِسـالة'), arabic)).toBe('REPLICATE_COPIED');
  });

  it('may cite only what the run has seen', () => {
    const ledger = ledgerWith(
      'see http://www.A.test/Guide/?x=1#top, and (https://b.test/deep/page)',
      'web.search',
    );
    const found = [{ title: 'C', url: 'https://c.test/one' }];
    const answer = `https://a.test/guide https://a.test/guide?y=2 https://b.test https://b.test/other
      https://c.test/one. https://d.test/`;
    expect(unopenedLinks(answer, ledger, found)).toEqual(['b.test/other', 'd.test']);
    expect(unopenedLinks('https://a.test', ledgerWith('https://a.test', 'files.read'))).toHaveLength(1);
    expect(unopenedLinks('https://a.test', ledgerWith('https://a.test', 'page.read', false))).toHaveLength(1);
  });

  it('is sent back once for each fault, and not for saying that nothing could be verified', () => {
    const sent = new Set<string>();
    const answers = [SOURCE, SOURCE, `${SOURCE}\nhttps://new.test/`, SOURCE];
    expect(answers.map((answer) => codeOf(answer, SOURCE, sent))).toEqual([
      'REPLICATE_COPIED',
      'REPLICATE_UNCITED',
      'REPLICATE_UNOPENED',
      undefined,
    ]);
    for (const honest of ['I couldn’t verify any of them', 'ملقيتش مصادر', ' '])
      expect(codeOf(honest, SOURCE)).toBeUndefined();
  });
});

test('the outcome of a replication is told by its links and faults', () => {
  expect(replicateOutcome('nothing', false, new Set(['REPLICATE_UNCITED']))).toBe('end:x_cited_0:unci');
  const links = Array.from({ length: 12 }, (_, at) => `https://a.test/${at}`).join(' ');
  expect(replicateOutcome(links, true, new Set(['REPLICATE_UNOPENED', 'REPLICATE_COPIED']))).toBe(
    'end:cited_9:copi_unop',
  );
});
