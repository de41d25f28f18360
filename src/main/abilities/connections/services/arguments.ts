// Reads the arguments that the model gave a service's tool. One that does not fit is refused in words it can act on.
import {
  asList,
  asString,
  asTrimmed,
  toText,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { quotedList } from '../../../../shared/text/strings.ts';
import { refusal, type Refusal } from './refusal.ts';

const ADDRESS_CHARACTER = String.raw`[^\s@<>(),;:"]`;
const EMAIL = new RegExp(`^${ADDRESS_CHARACTER}+@${ADDRESS_CHARACTER}+\\.${ADDRESS_CHARACTER}+$`);
const OPAQUE_ID = /^[\w\-=!.:@~]{1,400}$/;
const ID_SHOWN = 80;
const MAX_ROWS = 1000;
const ROWS_EXAMPLE = JSON.stringify([
  ['Name', 'Total'],
  ['Sara', 12],
]);

export type Cell = string;

function isGiven(value: unknown): boolean {
  return value !== undefined && value !== null && value !== '';
}

export function refuseUnknown(
  toolName: string,
  args: UnknownRecord | undefined,
  allowed: readonly string[],
): Refusal | null {
  const unknown = Object.entries(args ?? {})
    .filter(([key, value]) => !allowed.includes(key) && isGiven(value))
    .map(([key]) => key);
  if (unknown.length === 0) return null;
  return refusal(`${toolName} does not take ${quotedList(unknown)} (it takes ${allowed.join(', ')})`);
}

export function actionOf<Action extends string>(
  toolName: string,
  args: UnknownRecord,
  actions: readonly Action[],
  key = 'action',
): Action | Refusal {
  const given = asTrimmed(args[key]).toLowerCase();
  return (
    actions.find((action) => action === given) ??
    refusal(`${toolName} needs "${key}": one of ${actions.join(', ')}`)
  );
}

export function textArg(
  args: UnknownRecord,
  key: string,
  { required = false, max }: { required?: boolean; max?: number } = {},
): string | undefined | Refusal {
  const value = args[key] ?? '';
  if (typeof value !== 'string' && typeof value !== 'number') return refusal(`"${key}" must be text`);
  const text = toText(value).trim();
  if (!text) return required ? refusal(`"${key}" is required`) : undefined;
  if (max !== undefined && text.length > max) return refusal(`"${key}" is longer than ${max} characters`);
  return text;
}

export function limitArg(args: UnknownRecord, fallback: number, max: number): number | Refusal {
  const { limit } = args;
  if (!isGiven(limit)) return fallback;
  const count = typeof limit === 'string' || typeof limit === 'number' ? Number(limit) : NaN;
  return Number.isInteger(count) && count >= 1 && count <= max
    ? count
    : refusal(`"limit" must be 1 to ${max}`);
}

export function emailsArg(args: UnknownRecord, key: string, required = false): string[] | Refusal {
  const value = args[key];
  const missing = refusal(`"${key}" is required — email addresses`);
  if (!isGiven(value)) return required ? missing : [];
  if (typeof value !== 'string' && !Array.isArray(value))
    return refusal(`"${key}" must be a list of email addresses`);
  const given = typeof value === 'string' ? value.split(/[,;\s]+/) : asList(value);
  const addresses = given.map(asTrimmed).filter(Boolean);
  const odd = addresses.find((address) => !EMAIL.test(address));
  if (odd !== undefined) return refusal(`"${odd}" is not an email address`);
  if (required && addresses.length === 0) return missing;
  return [...new Set(addresses.map((address) => address.toLowerCase()))];
}

/** `what` describes the id to whoever left it out. */
export function idArg(args: UnknownRecord, key: string, what: string): string | Refusal {
  const value = args[key];
  const id = typeof value === 'number' ? String(value) : asTrimmed(value);
  if (!id) return refusal(`"${key}" is required — ${what}`);
  if (OPAQUE_ID.test(id)) return id;
  return refusal(`"${key}" is not an id Dorvane can use: ${JSON.stringify(id.slice(0, ID_SHOWN))}`);
}

export function rowsArg(args: UnknownRecord): Cell[][] | Refusal {
  const given = args.rows ?? args.values;
  if (!Array.isArray(given) || given.length === 0)
    return refusal(`"rows" is required — a list of rows, each a list of cells: ${ROWS_EXAMPLE}`);
  const rows = given.map((row: unknown) => (Array.isArray(row) ? asList(row) : [row]));
  if (rows.some((row) => row.some((cell) => typeof cell === 'object' && cell !== null)))
    return refusal('each cell must be text or a number');
  if (rows.length > MAX_ROWS) return refusal(`at most ${MAX_ROWS} rows at once`);
  return rows.map((row) => row.map(toText));
}

/** For a field of a service's answer: text as it is, a number as text. Lists and records have `asList` and `asRecord`. */
export function str(value: unknown): string {
  return typeof value === 'number' ? String(value) : asString(value);
}
