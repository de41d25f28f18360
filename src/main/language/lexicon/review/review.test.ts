import { expect, test, vi } from 'vitest';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { inventedName, lexiconOf, MINED } from '../../../../../test/support/dictation/lexicon.ts';
import { useLocalApi } from '../../../../../test/support/local-api/use-local-api.ts';
import { needsAiReview } from '../../../core/store/data/markers.ts';
import { createMainWindow } from '../../../core/windows/main-window.ts';
import { registerLexicon } from '../register.ts';
import { reviewDictionaryOnce } from '../upkeep.ts';
import { reviewEntry, reviewLexicon } from './review.ts';
import { applyReviews, betterSpelling } from './verdicts.ts';

const api = useLocalApi();
const FAST = { correctionMode: 'fast' } as const;

function answer(...entries: unknown[]): string {
  return JSON.stringify({ entries });
}

test('a verdict never deletes what the user vouched for, nor changes its letters', () => {
  const state = lexiconOf([
    { canonical: 'supabase', blocked: ['supabuse'] },
    'Blorp',
    'recieve',
    { canonical: 'Mmhh', ...MINED },
  ]);
  const mishearings = ['Soopabase', 'soopabase', 'supabuse', 'super base', 'supabase', 'su pa ba se zz', ''];
  expect(
    applyReviews(state, [
      { canonical: 'supabase', verdict: 'term', spelling: 'Supabase', mishearings },
      { canonical: 'Blorp', verdict: 'noise' },
      { canonical: 'recieve', verdict: 'english-word', correction: 'receive' },
      { canonical: 'Mmhh', verdict: 'english-word', correction: 'zorvek' },
      { canonical: 'Absent', verdict: 'noise' },
    ]),
  ).toEqual({
    kept: ['Supabase'],
    respelled: ['supabase -> Supabase'],
    disarmed: ['Blorp', 'recieve'],
    deleted: ['Mmhh'],
    taught: 1,
  });
  expect(state.entries).toMatchObject([
    { variants: ['soopabase'], autoFix: true },
    { autoFix: false, locked: true },
    { autoFix: false, locked: false },
  ]);
  expect(state.rules).toMatchObject([{ from: 'recieve', to: 'receive', confirmed: true }]);
  expect([betterSpelling('Zorvek', 'Zorvec'), betterSpelling('Zorvek زورفك', 'Zorvek')]).toEqual([
    undefined,
    undefined,
  ]);
});

test('a failed model hands over to the next, and a refused key ends the batch', async () => {
  const lines = consoleLines();
  const state = lexiconOf(['Zorvek']);
  const { chat } = api().provider;
  chat.next(
    'not JSON',
    answer({ canonical: 'Zorvek', verdict: 'term' }, { canonical: 'Zorvek', verdict: 'odd' }, 7),
  );
  expect(await reviewEntry(FAST, state, 'Zorvek')).toMatchObject({ kept: ['Zorvek'] });
  expect(chat.calls[0]).toMatchObject({ user: '- Zorvek', system: expect.stringContaining('english-word') });
  expect(lines).toEqual([
    expect.stringContaining('could not review the batch:'),
    '[vocabai] "Zorvek" kept 1',
  ]);

  const refused = vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response('', { status: 401 }));
  expect(await reviewEntry(FAST, state, 'Zorvek')).toBeUndefined();
  expect(refused).toHaveBeenCalledOnce();
});

test('the whole dictionary goes in batches, and one without an answer stops nothing', async () => {
  const state = lexiconOf(Array.from({ length: 45 }, (_, at) => inventedName(at)));
  const { chat } = api().provider;
  chat.next('{}', '{}', answer({ canonical: inventedName(44), verdict: 'noise' }));
  const afterBatch = vi.fn<() => void>();
  expect(await reviewLexicon({ correctionMode: 'instant' }, state, afterBatch)).toMatchObject({
    disarmed: [inventedName(44)],
  });
  expect(chat.calls.map(({ user }) => user.split('\n').length)).toEqual([20, 20, 5]);
  expect(afterBatch).toHaveBeenCalledOnce();
});

test('the first review of a data file is its last', async () => {
  registerLexicon();
  api().provider.chat.always(answer());
  await reviewDictionaryOnce();
  await reviewDictionaryOnce();
  expect([needsAiReview(), api().provider.chat.calls.length]).toEqual([false, 1]);
});

test('a new word is reviewed in the background, and the page hears of the result', async () => {
  registerLexicon();
  api().provider.chat.next(answer({ canonical: 'zorvek', verdict: 'term', spelling: 'ZorVek' }));
  createMainWindow();
  const page = api().host.openPage(api().host.windows.named('main-window'));
  const pushed = new Promise<void>((resolve) => page.lexicon.onChanged(resolve));
  expect((await page.dictionary.add('zorvek'))[0]).toMatchObject({
    term: 'zorvek',
    source: 'manual',
    favorite: true,
  });
  await pushed;
  expect((await page.lexicon.snapshot()).entries[0]?.canonical).toBe('ZorVek');
});
