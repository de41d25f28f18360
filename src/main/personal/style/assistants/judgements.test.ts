// What an assistant's page and its answer are taken for.
import { describe, expect, test } from 'vitest';
import { readChatProbe, readChatRead } from '../../../../shared/browser/chat.ts';
import {
  cleanAnswer,
  pickAnswer,
  refusalMessage,
  siteRefusal,
  suspiciouslyShort,
} from './chat/clean-answer.ts';
import { answerProgress, signInVerdict } from './chat/progress.ts';
import { importFileText } from './import-file.ts';
import { memoryImportIntent } from './intent.ts';
import { FreshFacts, parseExport } from './parse-export.ts';

test.each([
  [{ signedOutUrl: 'x', signedInMarker: 'y' }, 'out'],
  [{ signedInMarker: 'y', loginControls: ['Log in'] }, 'in'],
  [{ composer: 'box', loginControls: ['Log in'] }, 'out'],
  [{ composer: 'box' }, 'in'],
  [{}, 'unknown'],
])('%j is signed %s', (probe, verdict) => {
  expect(signInVerdict(readChatProbe(probe))).toBe(verdict);
});

describe('an answer', () => {
  const sent = { sentAt: 0, answersBefore: 0 };
  const read = (at: number, fields: object = {}) => ({
    ...readChatRead({ answers: 1, kind: 'text', markdown: 'words', ...fields }),
    at,
  });
  test.each([
    ['done', [read(1000), read(3000)]],
    ['settling', [read(1000, { finished: false }), read(3000, { finished: false })]],
    ['done', [read(1000, { finished: false }), read(7000, { finished: false })]],
    ['settling', [read(1000, { markdown: 'wor' }), read(3000)]],
    ['streaming', [read(1000), read(9000, { streaming: true })]],
    ['waiting', [read(45_000, { answers: 0 })]],
    ['failed', [read(45_001, { answers: 0 })]],
    ['failed', [read(5, { markdown: '', alert: 'Network error' })]],
    ['failed', [read(360_001, { kind: 'empty', markdown: '' })]],
    ['done', [read(360_001, { streaming: true })]],
  ])('is %s: %#', (state, reads) => {
    expect(answerProgress(reads, sent).state).toBe(state);
  });
});

test('an answer loses its wrapping, and a notice is no answer', () => {
  expect(cleanAnswer('```markdown\n## People\n- Sara\n```')).toBe('## People\n- Sara');
  expect(cleanAnswer('ChatGPT said: Here it is.\r\n\r\n\r\n## People\n- Sara')).toBe('## People\n- Sara');
  expect(cleanAnswer(`${'intro '.repeat(70)}\n## People`)).toMatch(/^intro/);
  expect(siteRefusal("You've hit your daily limit.\nTry again later")).toBe(
    "You've hit your daily limit. Try again later",
  );
  expect(siteRefusal('- The rate limit is 5\n- two\n- three')).toBeNull();
  expect(refusalMessage('Claude', 'x'.repeat(161)).values?.words).toBe(`${'x'.repeat(157)}…`);
  expect([399, 400].map((length) => suspiciouslyShort('x'.repeat(length)))).toEqual([true, false]);
  const page = `- one\n- ${'x'.repeat(92)}`;
  expect(pickAnswer(page, `- one\n- ${'x'.repeat(77)}`).via).toBe('copy');
  expect(pickAnswer(page, `- one\n- ${'x'.repeat(60)}`).via).toBe('page');
});

test('facts are found by headings, bullets and bold subjects, each once', () => {
  const facts = parseExport(
    [
      '## Work\n- **Blue Finch**: prints posters\n- nothing',
      '## Personal\n### Family\n- two sons\n- Pets: none',
      '## Hobbies\n1. sails on Sundays\nno bullet',
    ].join('\n'),
    'import:claude',
  );
  const common = { source: 'import:claude', sensitiveOk: false };
  expect(facts).toEqual([
    { ...common, text: 'Blue Finch: prints posters', category: 'business', about: 'Blue Finch' },
    { ...common, text: 'two sons', category: 'personal', about: 'Family' },
    { ...common, text: 'sails on Sundays' },
  ]);
  const fresh = new FreshFacts();
  expect(fresh.take(facts)).toHaveLength(3);
  expect(fresh.take([{ ...common, text: 'Sails on Sundays.' }])).toEqual([]);
});

test('the file of an answer holds no line with a credential', () => {
  const key = '-----BEGIN PRIVATE KEY-----\nMIIabc\n-----END PRIVATE KEY-----';
  const markdown = `- Likes tea\n- The password is tuna\n${key}\n- Sails`;
  const text = importFileText('claude', 'https://x.test/chat', [{ round: 1, markdown, elapsedMs: 1 }]);
  expect(text).toMatch(
    /^<!-- Imported from Claude \(https:\/\/x\.test\/chat\) on .+ by Dorvane\. -->\n\n- Likes tea/,
  );
  expect(text).not.toMatch(/tuna|MIIabc/);
  expect(text).toContain('- Sails');
});

test.each([
  ['import my memories from ChatGPT and Claude but not Gemini', ['chatgpt', 'claude']],
  ['bring everything it knows about me from jemini', ['gemini']],
  ['import the memory from all three, not Claude', ['chatgpt', 'claude', 'gemini']],
  ['bored in my memory from chat gbt', ['chatgpt']],
  ['import my memories from OpenAI', ['chatgpt']],
  ['what does ChatGPT take from my memory?', null],
  ['remember that I import memory from ChatGPT', null],
  ['import the photos from Claude', null],
])('%s', (request, sources) => {
  expect(memoryImportIntent(request)).toEqual(sources);
});
