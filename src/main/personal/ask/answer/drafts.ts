// Reading an answer out of a reply that is still being written.

const SIMPLE_ESCAPES = new Map([
  ['n', '\n'],
  ['t', '\t'],
  ['r', ''],
  ['b', ''],
  ['f', ''],
]);

/** The value of a text field as far as it has arrived; null while it has not begun. */
export function partialAnswer(raw: string, field = 'answer'): string | null {
  const opening = new RegExp(String.raw`"${field}"\s*:\s*"`).exec(raw);
  if (!opening) return null;
  let text = '';
  for (let at = opening.index + opening[0].length; at < raw.length; at++) {
    const character = raw.charAt(at);
    if (character === '"') break;
    if (character !== '\\') {
      text += character;
      continue;
    }
    const escape = raw.charAt(++at);
    if (escape === 'u') {
      const digits = raw.slice(at + 1, at + 5);
      if (digits.length < 4) break;
      const unit = Number.parseInt(digits, 16);
      if (!Number.isNaN(unit)) text += String.fromCharCode(unit);
      at += 4;
    } else {
      text += SIMPLE_ESCAPES.get(escape) ?? escape;
    }
  }
  return text;
}

const UNFINISHED_MARK = /\s?\[[^\]\n]{0,300}$/;

/** Without the citation that its end has only begun. */
export function drawableDraft(text: string): string {
  return text.replace(UNFINISHED_MARK, '').replace(/[\uD800-\uDBFF]$/, '');
}

/** What there is of an answer that grew too long; null when it had not begun. */
export function cutOffAnswer(raw: string): { answer: string } | null {
  const text = drawableDraft(partialAnswer(raw) ?? '').trimEnd();
  return text ? { answer: `${text}…` } : null;
}
