// What may be learned, and the tombstones that keep a forgotten fact from coming back.
import { expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { setIncognito } from '../../../core/store/incognito.ts';
import { clearTombstone, takeTombstone, tombstoneFact, tombstones } from './agent-facts.ts';
import { filterLearned, groundingOf, mayLearn, notSupportedNote } from './policy.ts';

useFakeHost();

test.each([
  ['x'.repeat(8), true],
  ['x'.repeat(7), false],
  ['x'.repeat(241), false],
  ['Keeps the PIN in a drawer', false],
  ['Pinned the post on Monday', true],
  ['Uses api-keys for the shop', false],
  [`The key is sk-${'a1'.repeat(6)}`, false],
  ['Runs the task-automation meetup', true],
])('%j may be learned: %s', (text, learnable) => expect(mayLearn(text)).toBe(learnable));

test('one fact is learned for each subject that is new', () => {
  const known = [{ text: 'Prefers tea over coffee' }];
  const candidates = [
    'Tea over coffee, prefers',
    'Runs a  bakery in Leeds',
    'Leeds bakery, runs daily',
    'Swims on Sundays',
  ];
  expect(filterLearned(candidates, known)).toEqual(['Runs a bakery in Leeds', 'Swims on Sundays']);
});

test('a forgotten fact leaves a tombstone until it is taken back or said again', () => {
  tombstoneFact('Plays chess with Omar');
  tombstoneFact('Omar plays chess', 'm-1', ['category:people']);
  expect(tombstones(), 'one for each subject').toMatchObject([{ id: 'm-1', tags: ['category:people'] }]);
  expect(takeTombstone('m-1')?.text).toBe('Omar plays chess');
  expect(takeTombstone('m-1')).toBeNull();

  tombstoneFact('!!');
  tombstoneFact('!!');
  tombstoneFact('Collects old stamps');
  clearTombstone('old stamps');
  expect(tombstones().map(({ text }) => text)).toEqual(['!!']);

  setIncognito(true);
  tombstoneFact('Orders lunch at one');
  setIncognito(false);
  expect(tombstones()).toHaveLength(1);
});

test.each([
  [6, [3], 'strong'],
  [10, [2, 2], 'partial'],
  [10, [2, 1], 'none'],
  [4, [], 'none'],
] as const)('of %d terms, snippets that match %j ground an answer: %s', (terms, matches, level) => {
  const question = Array.from({ length: terms }, (_, index) => `term${index}`);
  let next = 0;
  const snippets = matches.map((count) => ({ matched: question.slice(next, (next += count)) }));
  expect(groundingOf([...question, 'Dorvane'], snippets, ['dorvane'])).toMatchObject({
    level,
    supported: level !== 'none',
  });
});

test('the note for the model names at most six missing terms', () => {
  const letters = [...'abcdefgh'];
  expect(notSupportedNote('the folders', letters)).toContain(
    'does not hold this. Nothing there mentions "a", "b", "c", "d", "e", "f". Tell the person: "The documents don\'t support that." —',
  );
  expect(notSupportedNote('the folders', [])).toContain('does not hold this. Tell the person:');
});
