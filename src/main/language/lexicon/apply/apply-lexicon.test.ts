import { describe, expect, test } from 'vitest';
import { lexiconOf, MINED } from '../../../../../test/support/dictation/lexicon.ts';
import { emptyState } from '../../../../shared/data/lexicon.ts';
import { TYPED_BY_USER, upsertEntry } from '../records/entries.ts';
import { recordRule } from '../records/rules.ts';
import { seedLockedBrands, seedTermLibrary } from '../records/seed.ts';
import { applyLexicon } from './apply-lexicon.ts';
import { correctionHints, recognizerTerms, safeForRecognizerPrompt } from './prompt-terms.ts';

const EXACT = { threshold: 2, fuzzy: false };
const GUESSING = { threshold: 2, fuzzy: true };

function everyday() {
  const state = lexiconOf(
    [
      'Apple',
      '@nadiaf',
      'john.smith',
      'Yahoo!',
      'Karim',
      '@karim',
      's3',
      'سارة',
      'منى',
      'علي',
      'آية',
      { canonical: 'Kubernetes', variants: ['coober-net eez', 'cube'] },
    ],
    { 'جيت هاب': 'GitHub', clode: 'Claude', 'clode code': 'Claude Code' },
  );
  seedLockedBrands(state);
  seedTermLibrary(state);
  return state;
}

describe('the dictionary pass', () => {
  test.each([
    ['deploy to vercel, then versel', 'deploy to Vercel, then Vercel'],
    ['VERSEL is up', 'VERCEL is up'],
    ['ask deep seek or deepseek', 'ask DeepSeek or DeepSeek'],
    ['open clode code, not clode', 'open Claude Code, not Claude'],
    ['on coober net eez today', 'on Kubernetes today'],
    ['John dot Smith', 'john.smith'],
    ['ping at nadiaf', 'ping @nadiaf'],
    ['ارفعه على جيت هاب', 'ارفعه على GitHub'],
    ['tell karim', 'tell Karim'],
    ['كلمت ساره، وقلت لساره', 'كلمت سارة، وقلت لسارة'],
    ['on github with eleven labs and super base', 'on GitHub with ElevenLabs and Supabase'],
  ])('%s', (heard, written) => {
    const state = everyday();
    expect(applyLexicon(heard, state, EXACT).text).toBe(written);
    expect(applyLexicon(written, state, EXACT).fixes).toEqual([]);
  });

  test.each([
    ['ordinary words', 'an apple and a cube'],
    ['code', 'run `versel` or\n```\nversel\n``` now'],
    ['a line break', 'git\nhub'],
    ['masked literals', 'see \u0002S3\u0003 and \u0002L0\u0003'],
    ['a spoken filler beside a term', 'I work at Vercel at noon, look at Karim'],
    ["a spelling's own marks", 'ask @nadiaf and @karim about Yahoo!'],
    ['a possessive', "Dorvane's settings"],
    ['common Arabic words', 'خد الكتاب مني على مهلك، ايه رأيك؟'],
    ['things', 'the eleven labs have a super base'],
    ['a sound-alike, without guessing', 'on kubernetis'],
  ])('leaves %s alone', (_, text) => {
    expect(applyLexicon(text, everyday(), EXACT)).toEqual({ text, fixes: [], observations: [] });
  });

  test.each([
    ['I met a friend', 'I met a friend'],
    ['what to do about the net income', 'what to do about the net income'],
    ['on you tube with my I phone', 'on YouTube with my iPhone'],
    ['The U.S. economy, in the U.S. Then', 'The US economy, in the US. Then'],
  ])('takes no ordinary words for a name that sounds like them: %s', (heard, written) => {
    const state = lexiconOf(['Meta', 'ToDo', '.NET', 'YouTube', 'iPhone', 'US', 'Two Words']);
    expect(applyLexicon(heard, state, EXACT).text).toBe(written);
  });

  test('reports and counts its fixes', () => {
    const state = everyday();
    expect(applyLexicon('versel and vercel', state, EXACT).fixes).toEqual([
      { from: 'versel', to: 'Vercel', reason: 'rule', confidence: 1 },
      { from: 'vercel', to: 'Vercel', reason: 'variant', confidence: 1 },
    ]);
    expect(state.entries.find(({ canonical }) => canonical === 'Vercel')).toMatchObject({
      fixes: 2,
      hits: 3,
    });
    expect(state.rules.find(({ from }) => from === 'versel')?.applied).toBe(1);
    expect(state.stats.fixesApplied).toBe(2);
  });

  test('a sound-alike of a mined term is noted first and applied the second time; that of a typed term at once', () => {
    const state = lexiconOf([
      { canonical: 'Zorvek', ...MINED },
      'Kubernetes',
      { canonical: 'Plamunt', blocked: ['plamund'] },
    ]);
    expect(applyLexicon('zorveck on kubernetis, plamund', state, GUESSING)).toMatchObject({
      text: 'zorveck on Kubernetes, plamund',
      fixes: [{ reason: 'phonetic' }],
      observations: [{ heard: 'zorveck', suggestion: 'Zorvek', hits: 1 }],
    });
    expect(applyLexicon('zorveck', state, GUESSING).text).toBe('Zorvek');
    expect(state.rules).toContainEqual(
      expect.objectContaining({ from: 'zorveck', hits: 2, confirmed: true }),
    );
  });

  test('every change in place shows in the next call', () => {
    const state = lexiconOf(['Other']);
    const written = () => applyLexicon('zorvek blip glorp', state, EXACT).text;
    expect(written()).toBe('zorvek blip glorp');
    const entry = upsertEntry(state, 'Zorvek', TYPED_BY_USER);
    expect(written()).toBe('Zorvek blip glorp');
    entry.canonical = 'ZorVek';
    expect(written()).toBe('ZorVek blip glorp');
    entry.variants.push('glorp');
    expect(written()).toBe('ZorVek blip ZorVek');
    entry.autoFix = false;
    recordRule(state, 'blip', 'Blyp', { source: 'manual', threshold: 1 });
    expect(written()).toBe('ZorVek Blyp glorp');
    for (const rule of state.rules) rule.confirmed = false;
    state.entries.shift();
    expect(written()).toBe('zorvek blip glorp');
  });
});

describe('terms for the models', () => {
  test('the recogniser gets vouched, unmistakable terms by priority, up to the first that does not fit', () => {
    const state = lexiconOf([
      'Zo',
      { canonical: 'Kubernetes', hits: 5 },
      { canonical: 'Zorvek', fixes: 9 },
      { canonical: 'Apple', hits: 50 },
      { canonical: 'Rose', source: 'profile', hits: 60 },
      { canonical: 'Plamun', ...MINED, hits: 99 },
    ]);
    expect(recognizerTerms(state, 20)).toEqual(['Rose', 'Zorvek']);
    expect(recognizerTerms(state, 700, { library: false })).not.toContain('Groq');
    expect(recognizerTerms(state, 700)).toContain('Groq');
    expect(recognizerTerms(emptyState(), 700, { library: false })).toEqual([]);
    expect(['a', 'xkcd', 'Sooo', '42', 'x.y', 'دورفين'].filter(safeForRecognizerPrompt)).toEqual([
      'x.y',
      'دورفين',
    ]);
  });

  test('the clean-up gets pinned and mentioned terms, the library, and the rules that the text calls for', () => {
    const state = lexiconOf(
      ['Groq', 'a{b}', { canonical: 'Zorvek', ...MINED }, { canonical: 'Plamun', ...MINED }],
      { clode: 'Claude', quen: 'Qwen' },
    );
    expect(correctionHints(state, 'Ask clode about zorvek.', 4)).toEqual({
      terms: ['Groq', 'Zorvek', 'Dorvane', 'DeepSeek'],
      rules: ['"clode" -> "Claude"'],
    });
  });
});
