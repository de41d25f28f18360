// What of a text is spoken in a voice note.
import { cutAtBlank } from '../../../../shared/text/cut.ts';

const MAX_VOICE_CHARS = 1200;
const SENTENCE_ENDS = ['. ', '! ', '? ', '؟ ', '。', '\n', '.\n', '؛ '];

function withoutMarkup(text: string): string {
  return text
    .replace(/```[\s\S]*?```/g, ' ')
    .replace(/^[^\S\n]*[-*•]\s+/gm, '')
    .replace(/^[^\S\n]*#+[^\S\n]*/gm, '')
    .replace(/[*_`>|]+/g, ' ')
    .replace(/[ \t]+/g, ' ')
    .replace(/\n{2,}/g, '\n')
    .trim();
}

/** Ends with a whole sentence where that costs no more than two thirds of the text. May be empty. */
export function voiceScript(text: string): string {
  const script = withoutMarkup(text);
  if (script.length <= MAX_VOICE_CHARS) return script;
  const start = script.slice(0, MAX_VOICE_CHARS);
  const sentenceEnd = Math.max(...SENTENCE_ENDS.map((end) => start.lastIndexOf(end)));
  if (sentenceEnd >= MAX_VOICE_CHARS / 3) return start.slice(0, sentenceEnd + 1).trim();
  return cutAtBlank(script, MAX_VOICE_CHARS, 0).trim();
}
