// A text in a cell of which some words look different, and what becomes of their looks when the text changes.
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import { changesBetween } from '../formats/word-changes.ts';
import { attribute, elementsOf, textOfAll, type XmlElement } from '../formats/xml.ts';

interface Run {
  /** As it is written; empty for that of the cell. */
  look: string;
  text: string;
}

const LOOK = /<((?:\w+:)?)rPr>[^]*?<\/\1rPr>/;

function runsIn(content: string): Run[] {
  return Array.from(elementsOf(content, 'r'), (run) => ({
    // A part may name its elements in a way of its own.
    look: (LOOK.exec(run.content)?.[0] ?? '').replace(/<(\/?)\w+:/g, '<$1'),
    text: textOfAll(run.content, 't'),
  }));
}

/** The texts that the cells of a workbook share. */
export class RichTexts {
  readonly #xml: string;
  #items?: string[];

  constructor(sharedStrings: string) {
    this.#xml = sharedStrings;
  }

  runsOf(cell: XmlElement): Run[] {
    const type = attribute(cell, 't');
    if (type === 'inlineStr') return runsIn(cell.content);
    if (type !== 's') return [];
    this.#items ??= Array.from(elementsOf(this.#xml, 'si'), ({ content }) => content);
    return runsIn(this.#items[Number(textOfAll(cell.content, 'v'))] ?? '');
  }
}

/** The new text in runs: words that stay keep their look, and new ones have that of those they replace. Empty where none stays. */
export function inOldLook(runs: readonly Run[], text: string): string {
  const old = runs.map((run) => run.text).join('');
  const changes = changesBetween(old, text);
  if (runs.length === 0 || changes.some(({ from, to }) => from === 0 && to === old.length)) return '';
  const made: Run[] = [];
  const add = (look: string, words: string) => {
    const last = made.at(-1);
    if (last?.look === look) last.text += words;
    else if (words) made.push({ look, text: words });
  };
  let start = 0;
  const waiting = [...changes];
  for (const run of runs) {
    const end = start + run.text.length;
    let at = start;
    while (at < end) {
      const [next] = waiting;
      if (next && next.from < at) {
        // The rest of what was replaced.
        at = Math.min(end, next.to);
        if (next.to <= end) waiting.shift();
        continue;
      }
      const stop = Math.min(end, next?.from ?? end);
      add(run.look, old.slice(at, stop));
      at = stop;
      if (!next || next.from >= end) continue;
      add(run.look, next.text);
      at = Math.min(end, next.to);
      if (next.to <= end) waiting.shift();
    }
    start = end;
  }
  return made
    .map(({ look, text: words }) => `<r>${look}<t xml:space="preserve">${escapeXml(words)}</t></r>`)
    .join('');
}
