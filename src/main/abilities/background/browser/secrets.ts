// Keeps what was typed from the wallet out of every later answer. A page shows it again: in the control, in a summary
// of the order, in an address.
import { escapeRegExp } from '../../../../shared/text/strings.ts';

const MASK = '[REDACTED]';
/** A shorter secret, such as a card's three digits, is only masked in its own control: it stands in many texts. */
const MIN_COPY_CHARS = 8;

const GROUPED_NUMBER = /^\d[\d\s-]*\d$/;
/** What a page puts between the groups of a number, also within an address. */
const BETWEEN_DIGITS = String.raw`(?:[\s.+\-]|%20|%C2%A0)*`;
const ELEMENT = /^(\s*)uid=(\S+)/;

export interface TypedSecret {
  page: number;
  /** The control, and the name that it has on the page. */
  uid: string;
  name: string;
  value: string;
}

function copiesOf(value: string): RegExp {
  if (GROUPED_NUMBER.test(value)) return new RegExp([...value.replace(/\D/g, '')].join(BETWEEN_DIGITS), 'g');
  const spellings = [value, JSON.stringify(value).slice(1, -1), encodeURIComponent(value)];
  return new RegExp([...new Set(spellings)].map(escapeRegExp).join('|'), 'gi');
}

/** Masks the value in the control's line of a snapshot, and in the lines of what it holds. */
function maskControl(text: string, { uid, name, value }: TypedSecret): string {
  let depth: number | null = null;
  const lines = text.split('\n').map((line) => {
    const [, indent = '', id] = ELEMENT.exec(line) ?? [];
    if (id === undefined) return line;
    if (depth !== null && indent.length <= depth) depth = null;
    if (id === uid || (name && line.includes(` "${name}" `))) depth ??= indent.length;
    if (depth === null) return line;
    const head = `${indent}uid=${id}`;
    return head + line.slice(head.length).replaceAll(value, MASK);
  });
  return lines.join('\n');
}

/** `page` is the page that the text tells of. */
export function maskSecrets(text: string, secrets: readonly TypedSecret[], page?: number): string {
  return secrets.reduce((masked, secret) => {
    const control = secret.page === page ? maskControl(masked, secret) : masked;
    return secret.value.length < MIN_COPY_CHARS ? control : control.replace(copiesOf(secret.value), MASK);
  }, text);
}

/** Of fields listed as "name: value", a line each, those that hold such a secret, however short. */
export function maskFields(fields: string, secrets: readonly TypedSecret[]): string {
  const masked = (line: string) => {
    const secret = secrets.find(({ value }) => line.endsWith(`: ${value}`));
    return secret ? `${line.slice(0, -secret.value.length)}${MASK}` : line;
  };
  return fields.split('\n').map(masked).join('\n');
}
