import { expect, it } from 'vitest';
import READING from '../../personal/reader/sentences.ar.ts';
import { shownBy } from './shown-sentences.ts';
import { translateFor } from './ui-language.ts';

it('shows a sentence as it was said, and in Arabic with its reason but not its names translated', () => {
  const show = shownBy(READING);
  const said = 'Home could not be read — The disk is full. Free some space, then try again.';
  const shown = (code: string) => show(said, (text, values) => translateFor(code, text, values));
  expect(shown('en')).toBe(said);
  expect(shown('ar')).toBe('تعذّرت قراءة Home: القرص ممتلئ. أخلِ بعض المساحة، ثم حاول مجددًا.');
});
