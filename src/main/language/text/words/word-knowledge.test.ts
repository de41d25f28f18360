import { afterEach, describe, expect, test, vi } from 'vitest';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { isCommonWord, isOrdinaryPhrase } from './common-words.ts';
import { correctWord } from './spelling/corrections.ts';
import { frequencyRank, logProbability } from './frequency.ts';
import { symspellReady, symspellSuggest } from './spelling/symspell.ts';
import { completeWord, implausible, splitRunTogether } from './spelling/unknown-words.ts';
import { canonical } from './vocabulary.ts';
import { warmWords } from './warm.ts';
import { slotVerdict } from './word-classes.ts';

test('a lookup during the warm-up is answered on the spot; two-edit corrections wait for the index', async () => {
  const warming = warmWords();
  expect(isCommonWord('zygote')).toBe(true);
  expect(correctWord('recieve')).toEqual({ word: 'receive', reason: 'sounds-the-same' });
  expect(symspellReady()).toBe(false);
  expect(correctWord('tommorow')).toBeUndefined();

  await warming;
  expect(correctWord('tommorow')).toEqual({ word: 'tomorrow', reason: 'sounds-the-same' });
  const near = symspellSuggest('house', 5);
  expect(near[0]).toMatchObject({ word: 'house', distance: 0 });
  expect(near.at(-1)?.distance).toBe(2);
});

test('tells ordinary English from names', () => {
  for (const word of ['Cameras', "didn't", 'webhook', 'Egypt', 'damn'])
    expect(isCommonWord(word), word).toBe(true);
  for (const word of ['Nadia', 'zxq', '?!']) expect(isCommonWord(word), word).toBe(false);
  expect(['um, 42 okay', 'call Nadia', '?!'].map(isOrdinaryPhrase)).toEqual([true, false, false]);
});

test.each([
  ['goverment', 'government'],
  ['problen', 'problem'],
  ['kubernetes', undefined],
  ['teh', undefined],
  ['h0use', undefined],
  ['house', undefined],
  // "bank", "band" and "bang" are all about as likely.
  ['banp', undefined],
])('corrects %s to %s', (word, corrected) => {
  expect(correctWord(word)?.word).toBe(corrected);
});

test('a dictionary word that nobody uses stands for its one frequent neighbour', () => {
  expect(correctWord('miliary')?.word).toBe('military');
  expect(correctWord('summery')).toBeUndefined();
});

test('completes, splits and spots gibberish', () => {
  expect(completeWord('infrastructu')).toEqual({ word: 'infrastructure', reason: 'completion' });
  expect(completeWord('infrastr')).toBeUndefined();
  expect(splitRunTogether('ofcourse')).toEqual({ word: 'of course', reason: 'run-together' });
  expect(splitRunTogether('another')).toBeUndefined();
  expect(['plmt', 'axqa', 'rhythms', 'blorf', 'x86x'].map(implausible)).toEqual([
    true,
    true,
    false,
    false,
    false,
  ]);
});

test('an unlisted word has no rank, and is ten times less likely with each letter', () => {
  expect(frequencyRank('zzzqq')).toBe(Number.MAX_SAFE_INTEGER);
  expect(logProbability('zzzqq') - logProbability('zzzqqq')).toBeCloseTo(Math.LN10);
});

test('judges whether a word fits between its neighbours', () => {
  const verdicts = [
    slotVerdict('run', 'the', ''),
    slotVerdict('always', 'they', ''),
    slotVerdict('the', 'will', ''),
  ];
  expect(verdicts).toEqual(['unknown', 'fits', 'unfit']);
});

test.each([
  ['pitorch', 'PyTorch'],
  ['quen', 'Qwen'],
  ['langchane', 'LangChain'],
  ['deepseak', 'DeepSeek'],
  ['hugging face', 'Hugging Face'],
  ['comme des garcons', 'Comme des Garçons'],
  ['pret a porter', 'prêt-à-porter'],
  ['groq', 'Groq'],
  ['grock', undefined],
  ['lang chain', undefined],
  ['runway', undefined],
  ['grok', 'Grok'],
  ['ai', undefined],
])('the vocabulary writes %j as %j', (heard, term) => {
  expect(canonical(heard)).toBe(term);
});

describe('with a list missing', () => {
  async function without(file: string) {
    vi.resetModules();
    const { wordFilePath } = await vi.importActual<typeof import('./word-files.ts')>('./word-files.ts');
    vi.doMock('./word-files.ts', () => ({
      wordFilePath: (name: string) => wordFilePath(name.replace(file, 'gone')),
    }));
    const lines = consoleLines();
    await (await import('./warm.ts')).warmWords();
    return {
      log: lines.join('\n'),
      ...(await import('./spelling/corrections.ts')),
      ...(await import('./common-words.ts')),
    };
  }
  afterEach(() => vi.doUnmock('./word-files.ts'));

  test('one-edit correction goes on without frequencies', async () => {
    const words = await without('frequency-en');
    expect(words.log).toContain('correction falls back to unranked');
    expect(words.log).toContain('[symspell] no frequency list — the index is skipped');
    expect(words.correctWord('poeple')?.word).toBe('people');
  });

  test('the built-in words answer without the English list', async () => {
    const words = await without('english-extra');
    expect(words.log).toContain('[phonetics] the English dictionary could not be loaded:');
    expect(['cameras', 'mute', 'zygote'].map(words.isCommonWord)).toEqual([true, true, false]);
  });
});
