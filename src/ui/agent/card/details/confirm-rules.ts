// How a confirmation reads its detail, and which keys answer it.
const MOST_FIELDS = 6;
const FIELD = /^([A-Za-z][\w ]{1,18}):\s*(\S.*)$/;
const ANSWER_KEYS = new Map([
  ['y', true],
  ['x', false],
  ['n', false],
  ['escape', false],
]);

/** Null unless the whole detail is a short form of labelled values. */
export function detailFields(detail: string): { label: string; value: string }[] | null {
  const lines = detail
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean);
  const fields = lines.flatMap((line) => {
    const [, label, value] = FIELD.exec(line) ?? [];
    return label && value ? { label, value } : [];
  });
  return fields.length === lines.length && fields.length > 0 && fields.length <= MOST_FIELDS ? fields : null;
}

type KeyPress = Pick<KeyboardEvent, 'key' | 'ctrlKey' | 'altKey' | 'metaKey' | 'repeat'>;

/** A key that is still held from the last confirmation does not answer the next. */
export function answerForKey({ key, ctrlKey, altKey, metaKey, repeat }: KeyPress): boolean | undefined {
  return ctrlKey || altKey || metaKey || repeat ? undefined : ANSWER_KEYS.get(key.toLowerCase());
}
