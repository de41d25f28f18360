// Pasted prose about the user: headings, bullets, labelled lines and sentences.
import type { MemoryGroup } from '../../../../shared/memory/items.ts';
import { DraftCollector, guessGroup, type ParsedFacts } from './drafts.ts';
import { PROSE_HEADINGS } from './headings.ts';
import { parseAnswer } from './parse-json.ts';

const PASTE_CONFIDENCE = 0.6;
const MAX_PROSE_FACTS = 200;

/** A line across the page, or the fence of a code block. */
const RULE = /^([-=_*`])\1{2,}\w*$/;
const MARKDOWN_HEADING = /^#{1,6}\s/;
const BOLD_LINE = /^\*\*[^*]+\*\*:?$/;
const LABEL_LINE = /^[^:]{1,40}:$/;
const BULLET = /^(?:[-*•·—–]|\d+[.)])\s+(.*)$/;
const INLINE_FIELD = /^\**([a-z][a-z /&'-]{1,30})\**\s*[:：]\s*\S/i;
/** The end of a bold label: "**Tone**: dry" or "**Tone:** dry". */
const LABEL_MARKS = /\*\*(?=\s*[:：])|(?<=[:：])\*\*/;
const SENTENCE_END = /(?<=[.!?])["')\]]?\s+(?=["'(“‘A-Z])/;

const groupOf = (words: string) => PROSE_HEADINGS.get(words.trim().toLowerCase());

const isHeading = (line: string) =>
  MARKDOWN_HEADING.test(line) || BOLD_LINE.test(line) || LABEL_LINE.test(line);

/** The group that a heading names. */
function headingGroup(line: string): MemoryGroup | undefined {
  return groupOf(
    line
      .replace(/^#+\s+/, '')
      .replaceAll('**', '')
      .trim()
      .replace(/:$/, ''),
  );
}

function sentences(line: string): string[] {
  return line
    .split(SENTENCE_END)
    .map((sentence) => sentence.trim())
    .filter(Boolean);
}

class ProseReader {
  readonly found = new DraftCollector(MAX_PROSE_FACTS);
  /** Of the heading above. */
  #group: MemoryGroup | undefined;

  read(line: string): void {
    if (isHeading(line) || RULE.test(line)) {
      this.#group = headingGroup(line);
      return;
    }
    const bullet = BULLET.exec(line)?.[1];
    if (bullet !== undefined) return this.#add(bullet.trim());
    const fieldGroup = groupOf(INLINE_FIELD.exec(line)?.[1] ?? '');
    if (fieldGroup) return this.#add(line.replace(/^\*+/, '').replace(LABEL_MARKS, ''), fieldGroup);
    for (const sentence of sentences(line)) this.#add(sentence);
  }

  #add(text: string, group = this.#group ?? guessGroup(text)): void {
    this.found.add(group, text, PASTE_CONFIDENCE);
  }
}

export function parseProse(text: string): ParsedFacts {
  const reader = new ProseReader();
  for (const line of text.split(/\r?\n/).map((raw) => raw.trim())) if (line) reader.read(line);
  return reader.found;
}

/** The text's JSON when that holds facts, else its prose. */
export function parseText(text: string): ParsedFacts {
  const answer = parseAnswer(text);
  if (answer && answer.items.length > 0) return answer;
  const prose = parseProse(text);
  const dropped = prose.dropped.length === 0 && answer ? answer.dropped : prose.dropped;
  return { items: prose.items, dropped };
}
