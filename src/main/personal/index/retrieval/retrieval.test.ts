import { describe, expect, test } from 'vitest';
import { nodeOf, NOON } from '../../../../../test/support/index/nodes.ts';
import { openIndex } from '../../../../../test/support/index/open-index.ts';
import { DAY_MS, HOUR_MS, MINUTE_MS } from '../../../../shared/basics/time.ts';
import type { GraphNodeEntry } from '../graph/vocabulary.ts';
import type { GraphService } from '../store/graph-service.ts';
import { ingest } from '../store/ingest.ts';
import { budgetFor, clipToTokens, estimateTokens } from './budget.ts';
import { chain } from './chain.ts';
import { rulePlan } from './plan.ts';
import { retrieve } from './retrieve.ts';
import { snippetText } from './snippet.ts';
import { timeline } from './timeline.ts';

const NOW = new Date(NOON);

describe('a plan', () => {
  const searched = (question: string) =>
    rulePlan(question, NOW).slices.map(({ kinds, app, k, query }) =>
      [kinds.join(' '), app, k, query].join(' | '),
    );

  test.each([
    [
      'what did I promise in Slack last week?',
      ['dictation run | slack | 8 | what did I ?', 'commitment reminder |  | 12 | what did I ?'],
    ],
    [
      'What did the agent send to my Gmail on Monday about the budget?',
      [
        'run | gmail | 8 | What did send about the budget?',
        'run document |  | 12 | What did send about the budget?',
      ],
    ],
    ['what did I type in word', ['dictation |  | 12 | in word']],
    // Of these two, no word is left that could narrow the search.
    ['What did I dictate today, and into which apps?', ['dictation |  | 12 | What did I , and ?']],
    ['What did Dorvane do, and what did it make?', ['run document |  | 12 | What did , and ?']],
    ['what did I write down about whom to call', ['note dictation |  | 12 | what did I about whom to call']],
    ['action items in my notes', ['note commitment |  | 12 | action items in my']],
    [
      'اجتماع امبارح على الواتساب',
      [
        'dictation run | whatsapp | 8 | اجتماع على الواتساب',
        'meeting utterance commitment |  | 12 | اجتماع على الواتساب',
      ],
    ],
  ])('for "%s"', (question, slices) => expect(searched(question)).toEqual(slices));

  test('knows whose words are meant, and what is hard to answer', () => {
    expect(rulePlan('what did I promise in Slack last week?', NOW).mine).toBe(true);
    expect(rulePlan('why did it change in January', NOW).hard).toBe(true);
  });
});

const note = (id: string, text: string, more: Partial<GraphNodeEntry> = {}) =>
  nodeOf('note', id, { text }, more);

function cited(service: GraphService, question: string): string[] {
  return retrieve(service, { question, now: NOON }).snippets.map(({ key }) => key);
}

describe('the evidence', () => {
  test('puts the best match first, then the newest, and drops what says the same', () => {
    const service = openIndex();
    const old = { ts: NOON - 90 * DAY_MS };
    ingest(service, {
      nodes: [
        note('note:old', 'The harbour lease runs out', old),
        note('note:new', 'A lease for the boat shed'),
        note('note:twin', 'The lease for a boat shed!'),
        note('note:both', 'The harbour lease and the harbour master', { ts: NOON - DAY_MS }),
        note('note:none', 'Nothing of the kind'),
        note('note:sleep', 'Slept badly again, 6 hours', old),
        note('note:sleep-again', 'Slept badly again, 7 hours'),
      ],
    });
    expect(cited(service, 'harbour lease')).toEqual(['note:both', 'note:old', 'note:twin']);
    // Words that nothing holds leave the period to go by.
    expect(cited(service, 'unicorns yesterday')).toEqual(['note:both']);
    expect(cited(service, 'unicorns')).toEqual([]);
    // What a day is asked about may have been told on another.
    expect(cited(service, 'the boat shed yesterday')).toEqual(['note:twin', 'note:both']);
    // The day itself comes first, however well others fit.
    expect(cited(service, 'the boat shed lease yesterday')).toEqual(['note:both', 'note:twin', 'note:old']);
    expect(cited(service, 'slept badly')).toEqual(['note:sleep-again', 'note:sleep']);
    expect(cited(service, '')).toHaveLength(6);
    ingest(service, { nodes: [nodeOf('reminder', 'rem:1', { text: '', dueMs: NOON })] });
    expect(cited(service, 'which alarms are set')).toEqual(['rem:1']);
    ingest(service, { nodes: [nodeOf('reminder', 'rem:2', { text: 'Pay Omar', dueMs: NOON + DAY_MS })] });
    expect(cited(service, 'what do I have tomorrow?')).toEqual(['rem:2']);
    expect(cited(service, 'do I have a meeting tomorrow?')).toEqual(['rem:2']);
    expect(cited(service, 'which lease do I sign tomorrow?').slice(0, 2)).toEqual(['rem:2', 'note:twin']);
  });

  test('finds an Arabic name with "to" or "and" written before it, and tasks without any word of theirs', () => {
    const service = openIndex();
    ingest(service, {
      nodes: [
        note('note:sara', 'الهدية لسارة وكريم'),
        note('note:karim', 'كريم يحب القهوة'),
        nodeOf('commitment', 'cmt:1', { text: 'Send the lease' }),
      ],
    });
    expect(cited(service, 'وش جبنا سارة')).toEqual(['note:sara']);
    expect(cited(service, 'وش أجيب لكريم').toSorted()).toEqual(['note:karim', 'note:sara']);
    expect(cited(service, 'ايش المهام اللي علي')).toEqual(['cmt:1']);
  });

  test('leaves room for others than one meeting or one busy day', () => {
    const service = openIndex();
    const words = ['red', 'green', 'blue', 'black', 'white'];
    const said = words.map((word, at) =>
      nodeOf(
        'utterance',
        `utt:${at}`,
        { text: `paint the fence ${word} ${at}`, meetingId: 'mtg_1', offsetMs: at * MINUTE_MS },
        { parent: 'mtg:mtg_1' },
      ),
    );
    const dictated = words.map((word, at) =>
      nodeOf('dictation', `dict:${at}`, { text: `${word} fence, number ${at}` }),
    );
    ingest(service, { nodes: [...said, ...dictated] });
    const keys = cited(service, 'fence');
    expect([keys.filter((key) => key.startsWith('mtg_1@')).length, keys.length]).toEqual([3, 5]);
    // But not when that meeting or that day is all that was asked for.
    expect(cited(service, 'what did I dictate today')).toHaveLength(5);
    const plan = rulePlan('fence', NOW);
    const slices = plan.slices.map((slice) => ({ ...slice, meeting: 'mtg_1' }));
    const inMeeting = retrieve(service, { question: 'fence', now: NOON, plan: { ...plan, slices } });
    expect(inMeeting.snippets).toHaveLength(5);
    // Nor is any of the promises left out that were made there.
    const promised = words.map((word, at) =>
      nodeOf(
        'commitment',
        `cmt:${at}`,
        { text: `Buy ${word} paint`, dueMs: NOON + DAY_MS },
        { parent: 'mtg:mtg_1' },
      ),
    );
    ingest(service, { nodes: promised });
    expect(cited(service, 'what is due tomorrow?').toSorted()).toEqual(promised.map(({ id }) => id));
  });

  test('prefers what the people said whom the question names, and finds what others know of them', () => {
    const service = openIndex();
    const said = (id: string) =>
      nodeOf('utterance', id, { speaker: 'Hoda', text: `the budget is fine, ${id}` });
    const hodas = ['utt:2', 'utt:3', 'utt:4'];
    ingest(service, {
      nodes: [
        note('note:1', 'Hoda is allergic to nuts'),
        said('utt:1'),
        ...hodas.map(said),
        nodeOf('person', 'person:1', { names: ['Hoda'] }),
      ],
      edges: hodas.map((b) => ({ a: 'person:1', rel: 'said', b })),
      entityKeys: [{ key: 'Hoda', person: 'person:1' }],
    });
    expect(cited(service, 'what did Hoda say about the budget').slice(0, 3).toSorted()).toEqual(hodas);
    expect(cited(service, 'what is Hoda allergic to')[0]).toBe('note:1');
    ingest(service, { entityKeys: [{ key: 'هدى', person: 'person:1' }] });
    expect(cited(service, 'وش قلنا لهدى').slice(0, 3).toSorted()).toEqual(hodas);
  });

  test('is one text with a citation for each item, and what the best are linked to', () => {
    const service = openIndex();
    const meeting = nodeOf('meeting', 'mtg:mtg_1', {
      title: 'Launch',
      participants: ['Hoda', 'Omar'],
      text: '',
    });
    const document = {
      service: 'google.docs',
      verb: 'created',
      title: 'Brochure',
      url: 'https://x.test',
      text: '',
    };
    ingest(service, {
      nodes: [
        meeting,
        nodeOf('run', 'run:1', { request: 'Draft the brochure', answer: 'Done' }, { ts: NOON + HOUR_MS }),
        nodeOf('document', 'doc:1', document, { ts: NOON + HOUR_MS, parent: 'run:1' }),
      ],
      edges: [
        { a: 'run:1', rel: 'created', b: 'doc:1' },
        { a: 'run:1', rel: 'follows', b: 'mtg:mtg_1', conf: 0.4 },
      ],
    });
    const { pack, keys, packTokens } = retrieve(service, { question: 'brochure', now: NOON });
    expect(pack).toBe(
      [
        "[run:1] Dorvane's work · Tue 3 Mar 2026 13:00",
        'Draft the brochure\n→ Done',
        '',
        'Linked:',
        '[doc:1] google.docs created · Tue 3 Mar 2026 13:00 · Brochure',
      ].join('\n'),
    );
    expect([keys, packTokens]).toEqual([['run:1', 'doc:1'], estimateTokens(pack)]);
  });

  test('says what was promised in a meeting, and that it is done', () => {
    const service = openIndex();
    const promise = { text: 'Send the lease', ownerName: 'Omar', duePhrase: 'by Friday', status: 'done' };
    ingest(service, {
      nodes: [
        nodeOf('utterance', 'utt:1', { text: 'I will mail it' }),
        nodeOf('commitment', 'cmt:1', promise),
      ],
      edges: [{ a: 'utt:1', rel: 'promised', b: 'cmt:1' }],
    });
    expect(retrieve(service, { question: 'mail', now: NOON }).pack).toContain(
      '[cmt:1] Promise · Tue 3 Mar 2026 12:00 · Send the lease',
    );
    expect(retrieve(service, { question: 'lease', now: NOON }).pack).toContain(
      'by Friday · done · Omar\nSend the lease',
    );
  });

  test('stays within its budget', () => {
    const service = openIndex();
    const nodes = Array.from({ length: 40 }, (_, at) =>
      note(`note:${at}`, `lease ${`word${at} `.repeat(80)}`),
    );
    ingest(service, { nodes });
    for (const budget of [1, 700, 99_999]) {
      const found = retrieve(service, { question: 'lease', budget, hard: true });
      expect(found.packTokens).toBeLessThanOrEqual(found.budget);
      expect(found.snippets.length).toBeGreaterThan(0);
    }
    expect([50, 9000, 0].map((tokens) => budgetFor(false, tokens).tokens)).toEqual([200, 6000, 2400]);
    expect(['ا'.repeat(24), 'a'.repeat(38), ''].map(estimateTokens)).toEqual([10, 10, 0]);
    expect(clipToTokens('one two three four five six', 5)).toBe('one two three…');
  });

  test('shows the sentence that has the words of the question, with its neighbours', () => {
    const filler = (at: number) => `Sentence ${at} ${'goes on and on '.repeat(8)}ends.`;
    const text = [filler(1), filler(2), 'The lease ends in May.', filler(3), filler(4)].join(' ');
    const snippet = snippetText(text, ['lease']);
    expect(snippet).toBe(`… ${filler(2)} The lease ends in May. ${filler(3)} …`);
    expect(snippetText('x'.repeat(1000), [])).toBe(`${'x'.repeat(475)}…`);
  });
});

test('a timeline goes back a page of whole days at a time', () => {
  const service = openIndex();
  const at = (days: number, number: number) =>
    note(`note:${days}-${number}`, `day ${days}`, { ts: NOON - days * DAY_MS + number * MINUTE_MS });
  ingest(service, { nodes: [0, 1, 2].flatMap((days) => [0, 1, 2].map((number) => at(days, number))) });
  const query = { from: NOON - 9 * DAY_MS, to: NOON + MINUTE_MS, limit: 4 };
  const first = timeline(service, query);
  expect(first.items.map(({ id }) => id)).toEqual([
    'note:0-1',
    'note:0-0',
    'note:1-2',
    'note:1-1',
    'note:1-0',
  ]);
  const second = timeline(service, { ...query, cursor: first.cursor! });
  expect(second.items).toHaveLength(3);
  expect(second.cursor).toBeNull();
  expect(timeline(service, { ...query, person: 'Nobody' }).items).toEqual([]);
});

test('a chain tells how one thing led to another, in the order of time', () => {
  const service = openIndex();
  ingest(service, {
    nodes: [
      nodeOf('utterance', 'utt:1', {}, { ts: NOON }),
      nodeOf('commitment', 'cmt:1', {}, { ts: NOON + MINUTE_MS }),
      nodeOf('run', 'run:1', {}, { ts: NOON + DAY_MS }),
      nodeOf('run', 'run:late', {}, { ts: NOON + 20 * DAY_MS }),
    ],
    edges: [
      { a: 'utt:1', rel: 'promised', b: 'cmt:1' },
      { a: 'run:1', rel: 'follows', b: 'cmt:1', conf: 0.7 },
      { a: 'run:late', rel: 'follows', b: 'cmt:1' },
    ],
  });
  const steps = (hops: number) =>
    chain(service, 'run:1', { hops }).map(({ node, depth }) => `${node.id} ${depth}`);
  expect(steps(10)).toEqual(['utt:1 2', 'cmt:1 1', 'run:1 0']);
  expect(steps(0)).toEqual(['cmt:1 1', 'run:1 0']);
  expect(chain(service, 'gone')).toEqual([]);
});
