// What of a text truly changes when another takes its place, so that the words that stay keep their own look.
import { commonLengths } from '../../../../shared/telemetry/improvement/word-diff.ts';

export interface TextChange {
  from: number;
  to: number;
  text: string;
}

/** Small marks behind a text, such as those of the allergens behind a dish. */
const MARKS = /(?:^|\s)\p{L}(?:, ?\p{L})*$/u;
const WORDS = /[\p{L}\p{M}\p{N}]+|\t+|[^]/gu;
const MOST_PAIRS = 250_000;

/** A tab reads as a space, so a space stands for one where the old text has tabs. */
function compared(before: readonly string[], after: readonly string[]): readonly (readonly string[])[] {
  const isTab = (word: string) => word.startsWith('\t');
  const plain = (words: readonly string[]) => words.map((word) => (isTab(word) ? ' ' : word));
  return before.some(isTab) ? [plain(before), plain(after)] : [before, after];
}

/** In order, each over at least one character of the old text. */
export function changesBetween(old: string, replacement: string): TextChange[] {
  const [before, after] = [old, replacement].map((text) => text.match(WORDS) ?? []);
  if (!before?.length || !after?.length || before.length * after.length > MOST_PAIRS)
    return [{ from: 0, to: old.length, text: replacement }];
  const [were = before, are = after] = compared(before, after);
  // Blanks and commas alone tie no new word to the look of an old one.
  const isWord = (word: string) => /[\p{L}\p{N}]/u.test(word);
  const staying = new Set(were.filter(isWord));
  if (!are.some((word) => staying.has(word)) && MARKS.test(old) !== MARKS.test(replacement))
    return [{ from: 0, to: old.length, text: replacement }];
  const common = commonLengths(were, are);
  const changes: TextChange[] = [];
  let at = 0;
  let [row, column] = [0, 0];
  const open = (): TextChange => {
    const last = changes.at(-1);
    if (last?.to === at) return last;
    const made = { from: at, to: at, text: '' };
    changes.push(made);
    return made;
  };
  while (row < before.length || column < after.length) {
    const word = before[row] ?? '';
    if (row < before.length && were[row] === are[column]) {
      // What is added at the very beginning looks like the word behind it.
      const first = changes.at(-1);
      if (first && first.from === first.to)
        Object.assign(first, { to: at + word.length, text: first.text + word });
      at += word.length;
      row++;
      column++;
    } else if (
      row === before.length ||
      (column < after.length && common(row, column + 1) > common(row + 1, column))
    ) {
      const isAdded = at > 0 && changes.at(-1)?.to !== at;
      // Elsewhere it looks like the word before it.
      const previous = before[row - 1] ?? '';
      if (isAdded) changes.push({ from: at - previous.length, to: at, text: previous });
      open().text += after[column++] ?? '';
    } else {
      const change = open();
      at += word.length;
      change.to = at;
      row++;
    }
  }
  return changes;
}
