import { expect, it } from 'vitest';
import { applyMisheard } from './apply.ts';
import { misheardBrief, parseMisheard } from './brief.ts';
import { parseTypedDecision, ravelstyleEnabled } from './ravelstyle.ts';
import { mayBeMisheard, misheardVocabulary } from './vocabulary.ts';

const VOCABULARY = misheardVocabulary(['Kubernetes']);

it('lists the terms that tell the model something, each once', () => {
  const own = misheardVocabulary([]).length;
  const terms = ['the', 'The Office', 'the office party', 'ai', 'a, b', '.env', 'x'.repeat(49), ' zorblat '];
  expect(misheardVocabulary(terms).slice(own)).toEqual(['The Office', 'the office party', 'zorblat']);
  expect(misheardVocabulary(Array.from({ length: 200 }, (_, at) => `Term${at}`))).toHaveLength(160);
  expect(misheardBrief(['A', 'B'], '\n\nContext:\n- Slack')).toMatch(
    />>\n\nVOCABULARY: A, B\n\nCONTEXT:\n- Slack$/,
  );
});

it.each([
  ['we deploy on kubernetis today', true],
  ['turn on agent mood for me', true],
  ['ask Zorblat to open agent mode on kubernetes', false],
  ['هنخلص الشغل بكرة', false],
])('thinks %j worth a check: %s', (transcript, worth) => {
  expect(mayBeMisheard(transcript, VOCABULARY)).toBe(worth);
});

it('reads the fixes of a reply', () => {
  const reply = (fixes: unknown) => `<think>{no}</think>Here: ${JSON.stringify({ fixes })}`;
  expect(
    parseMisheard(reply([{ heard: ' a ', meant: 'b' }, { heard: 'c', meant: 'c' }, { heard: 1 }, null])),
  ).toEqual([{ heard: 'a', meant: 'b' }]);
  expect(parseMisheard(reply(Array.from({ length: 30 }, () => ({ heard: 'a', meant: 'b' }))))).toHaveLength(
    24,
  );
  expect([reply([]), reply('none'), '} {'].map(parseMisheard)).toEqual([[], null, null]);
});

it.each([
  ['Use kubernetis. I love kubernetis', 'kubernetis', 'Kubernetes', 'Use Kubernetes. I love Kubernetes'],
  [
    'Recieve it.\n- recieve more, and recieve',
    'recieve',
    'Receive',
    'Receive it.\n- Receive more, and receive',
  ],
  ['turn on agent, mood now', 'agent mood', 'agent mode', 'turn on agent mode now'],
])('fits a fix into %j', (text, heard, meant, fixed) => {
  expect(applyMisheard(text, text, [{ heard, meant }], VOCABULARY)).toMatchObject({
    text: fixed,
    refused: [],
  });
});

it.each([
  ['a plane and a plane', [], 'said 2 times, and not every one need be wrong'],
  ['open plane.txt', ['Plane.txt'], 'inside something dictated literally'],
  ['a plan', [], 'the cleanup already changed those words'],
])('keeps a fix out of %j', (text, literals, why) => {
  const fix = { heard: 'plane', meant: 'plan' };
  expect(applyMisheard(text, 'my plane', [fix], VOCABULARY, literals)).toEqual({
    text,
    applied: [],
    refused: [{ ...fix, why }],
  });
});

it('applies none when there are too many for the length', () => {
  const text = 'recieve beleive acheive decieve';
  const fixes = ['receive', 'believe', 'achieve', 'deceive'].map((meant, at) => ({
    heard: text.split(' ')[at] ?? '',
    meant,
  }));
  expect(applyMisheard(text, text, fixes.slice(1), []).applied).toHaveLength(3);
  const result = applyMisheard(text, text, fixes, []);
  expect(result).toMatchObject({ text, applied: [] });
  expect(result.refused[0]?.why).toBe('one of 4 changes in 4 words — too many to be mis-hearings');
});

it('reads only a well-formed verdict, and only runs the experiment for "1"', () => {
  const read = (decision: string, confidence: unknown) =>
    parseTypedDecision(JSON.stringify({ decision, confidence }), ['yes']);
  expect([read('yes', 1), read('yes', 1.2), read('yes', '0.8'), read('no', 1)]).toEqual([
    { decision: 'yes', confidence: 1 },
    null,
    null,
    null,
  ]);
  expect(ravelstyleEnabled({ DORVANE_RAVELSTYLE: 'true' })).toBe(false);
});
