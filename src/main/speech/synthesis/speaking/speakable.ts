// What the agent writes, as it can be said.
import type { MarkdownBlock } from '../../../../shared/markdown/nodes.ts';
import { parseMarkdown } from '../../../../shared/markdown/parse.ts';
import { blockText } from '../../../../shared/markdown/plain-text.ts';
import { hasLetterOrDigit } from '../../../../shared/text/letters.ts';
import { sentencesOf } from '../../../../shared/text/sentences.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import type { Settings } from '../../../../shared/settings/settings.ts';
import { speakNumbers } from '../numbers/speak-numbers.ts';
import {
  addressesAsHosts,
  linksAsWords,
  tablesAsWords,
  withoutEmoji,
  withoutMarkedLines,
} from '../text/spoken-form.ts';

const MARKS = /[*_`#>]+/g;
const MARK_AT_END = /[.,;:!?…—،؛؟।]["'”’»)\]]*$/;
/** More than a mark or a short word must be left for a cut to be worth it. */
const NOT_WORTH_CUTTING = 8;

/** The voice pauses at marks alone, and would join the items of a list. */
function linesAsSentences(text: string): string {
  const lines = text.split('\n').map(collapseSpaces).filter(hasLetterOrDigit);
  return lines
    .map((line, index) => (index < lines.length - 1 && !MARK_AT_END.test(line) ? `${line}.` : line))
    .join(' ');
}

export function speakable(text: string): string {
  const lines = linksAsWords(text).split('\n').map(tablesAsWords).join('\n');
  const words = withoutMarkedLines(addressesAsHosts(speakNumbers(lines)));
  return linesAsSentences(withoutEmoji(words.replace(MARKS, ' ')));
}

/** What says something in sentences, unlike headings, tables and code. */
const PROSE: readonly MarkdownBlock['type'][] = ['p', 'list', 'quote'];

/** In "brief", the first sentence. */
export function trimForDetail(text: string, detail: Settings['agentVoiceDetail']): string {
  if (detail !== 'brief') return text;
  const whole = text.trim();
  const opening = parseMarkdown(whole).find(({ type }) => PROSE.includes(type));
  const [first] = opening ? sentencesOf(blockText(opening)) : [];
  return first && first.length < whole.length - NOT_WORTH_CUTTING ? first : whole;
}
