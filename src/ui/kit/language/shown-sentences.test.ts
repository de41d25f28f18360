import { expect, it } from 'vitest';
import { shownBy } from './shown-sentences.ts';
import type { Translate } from './phrase.ts';
import { translateFor } from './ui-language.ts';

const show = shownBy({
  'the book catalogue answered {status}': 'Try again.',
  '{name} could not be read — {reason}': '{name} could not be read: {reason}',
});
const english: Translate = (text, values) => translateFor('en', text, values);
const arabic: Translate = (text, values) => translateFor('ar', text, values);

it.each([
  ['the book catalogue answered 503', 'Try again.'],
  ['Home could not be read — the book catalogue answered 503', 'Home could not be read: Try again.'],
  ['something else', 'Something else'],
])('%j reads %j', (sentence, shown) => expect(show(sentence, english)).toBe(shown));

it('translates the reason, and leaves a name as it is', () => {
  const shown = show('Home could not be read — The disk is full. Free some space, then try again.', arabic);
  expect(shown).toBe('تعذّرت قراءة Home: القرص ممتلئ. أخلِ بعض المساحة، ثم حاول مجددًا.');
});
