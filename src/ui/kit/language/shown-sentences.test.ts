import { expect, it } from 'vitest';
import READING from '../../personal/reader/sentences.ar.ts';
import SONG_LINES from '../../studio/song/song.ar.ts';
import { shownBy } from './shown-sentences.ts';
import { translateFor } from './ui-language.ts';

it('shows a sentence as it was said, and in Arabic with its reason but not its names translated', () => {
  const show = shownBy(READING);
  const said = 'Home could not be read — The disk is full. Free some space, then try again.';
  const shown = (code: string) => show(said, (text, values) => translateFor(code, text, values));
  expect(shown('en')).toBe(said);
  expect(shown('ar')).toBe('تعذّرت قراءة Home: القرص ممتلئ. أخلِ بعض المساحة، ثم حاول مجددًا.');
});

it('puts the whole line of a song into Arabic, whatever its opening and its ending', () => {
  const show = shownBy(SONG_LINES);
  const shown = (line: string) => show(line, (text, values) => translateFor('ar', text, values));
  expect(shown('This might be Blue by Waves — putting it on')).toBe(
    'قد تكون هذه Blue لـ Waves، ويجري تشغيلها',
  );
  expect(shown('This sounds like Blue — could not open a player')).toBe('تبدو هذه Blue، وتعذّر فتح مشغّل');
});
