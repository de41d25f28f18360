// Reading the arguments that the model sent: one at a time, or all against a schema.
import { clamp } from '../../../shared/basics/numbers.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { quotedList } from '../../../shared/text/strings.ts';
import { closest } from './closest.ts';
import { fail } from './failure.ts';
import type { ToolFailure } from './tool.ts';

/** Any value as text; `fallback` when it is absent. */
export function str(value: unknown, fallback = ''): string {
  if (value == null) return fallback;
  if (typeof value === 'string') return value;
  return Array.isArray(value) ? value.map((item) => str(item)).join(',') : JSON.stringify(value);
}

/** The value as a finite number, or `fallback`. Null and blank text are no number, though they convert to 0. */
export function num(value: unknown, fallback: number): number {
  const text = str(value).trim();
  const number = Number(typeof value === 'boolean' ? value : text);
  return text && Number.isFinite(number) ? number : fallback;
}

/** Undefined for whatever is neither true nor false. */
export function flag(value: unknown): boolean | undefined {
  return typeof value === 'boolean' ? value : undefined;
}

/** The browser tab that a call names, ready to spread into a command's parameters. */
export function tabOf(args: UnknownRecord): { tabId?: number } {
  const tabId = num(args.tabId ?? args.tab, 0);
  return tabId > 0 ? { tabId } : {};
}

type KindRule =
  | { kind: 'string'; fallback?: string }
  | { kind: 'number'; fallback?: number; min?: number; max?: number }
  | { kind: 'boolean'; fallback?: boolean }
  | { kind: 'enum'; fallback?: string; values: readonly string[] };

export type FieldRule = KindRule & {
  required?: boolean;
  /** Other names that the model may have used, tried in order. */
  aliases?: readonly string[];
  /** Words for the message when it is missing, such as "the name of an app". */
  describe?: string;
};

type KindValue<Rule extends FieldRule> = Rule extends { values: readonly (infer Value)[] }
  ? Value
  : { string: string; number: number; boolean: boolean; enum: string }[Rule['kind']];

type ReadValues<Schema extends Record<string, FieldRule>> = {
  [Name in keyof Schema]:
    | KindValue<Schema[Name]>
    | (Schema[Name] extends { required: true } | { fallback: string | number | boolean } ? never : undefined);
};

export type ReadResult<Values> =
  | { ok: true; value: Values; aliased: { wanted: string; got: string }[] }
  | { ok: false; error: ToolFailure };

/** Reads the declared arguments, in the schema's order. The first problem ends the reading. */
export function read<const Schema extends Record<string, FieldRule>>(
  args: UnknownRecord | null | undefined,
  schema: Schema,
  toolName: string,
): ReadResult<ReadValues<Schema>>;
export function read(
  args: UnknownRecord | null | undefined,
  schema: Record<string, FieldRule>,
  toolName: string,
): ReadResult<UnknownRecord> {
  const sent = args ?? {};
  const value: UnknownRecord = {};
  const aliased = [];
  for (const [name, rule] of Object.entries(schema)) {
    const key = [name, ...(rule.aliases ?? [])].find((candidate) => isPresent(sent[candidate]));
    if (key === undefined) {
      if (rule.required) return { ok: false, error: missing(toolName, name, rule, Object.keys(sent)) };
      value[name] = rule.fallback;
      continue;
    }
    if (key !== name) aliased.push({ wanted: name, got: key });
    const converted = convert(sent[key], rule, toolName, name);
    if (typeof converted === 'object') return { ok: false, error: converted };
    value[name] = converted;
  }
  return { ok: true, value, aliased };
}

function isPresent(value: unknown): boolean {
  return typeof value === 'string' ? value.trim() !== '' : value != null;
}

function missing(toolName: string, name: string, rule: FieldRule, sentKeys: string[]): ToolFailure {
  const wants = `This tool wants "${name}".`;
  const send = `Send {"${name}": …}.`;
  const near = closest(name, sentKeys);
  let hint = send;
  if (near) hint = `You sent "${near}". ${wants} ${send}`;
  else if (sentKeys.length > 0) hint = `You sent: ${quotedList(sentKeys)}. ${wants}`;
  return fail('BAD_ARGS', `${toolName} needs ${rule.describe ?? `a "${name}"`} and none was given.`, hint);
}

/** Refuses a call with a name that the tool does not know. Null when all are known; an empty one asks for nothing. */
export function unknownArgument(
  args: UnknownRecord,
  takes: readonly string[],
  toolName: string,
): ToolFailure | null {
  const unknown = Object.keys(args).filter((name) => isPresent(args[name]) && !takes.includes(name));
  const [first] = unknown;
  if (first === undefined) return null;
  const near = closest(first, takes);
  return fail(
    'BAD_ARGS',
    `${toolName} does not take ${quotedList(unknown)}, so nothing was done.`,
    `${near ? `Did you mean "${near}"? ` : ''}It takes: ${takes.join(', ')}.`,
  );
}

function convert(
  raw: unknown,
  rule: KindRule,
  toolName: string,
  name: string,
): string | number | boolean | ToolFailure {
  switch (rule.kind) {
    case 'string':
      return str(raw).trim();
    case 'boolean':
      return raw === true || raw === 'true' || raw === 1 || raw === '1';
    case 'number': {
      const number = num(raw, NaN);
      return Number.isNaN(number)
        ? fail('BAD_ARGS', `${toolName}: "${name}" must be a number, not ${JSON.stringify(raw)}.`)
        : clamp(number, rule.min ?? Number.MIN_SAFE_INTEGER, rule.max ?? Number.MAX_SAFE_INTEGER);
    }
    case 'enum': {
      const text = str(raw);
      const match = rule.values.find((allowed) => enumKey(allowed) === enumKey(text));
      if (match !== undefined) return match;
      const near = closest(text, rule.values);
      return fail(
        'BAD_ARGS',
        `${toolName}: "${text}" is not one of the things "${name}" can be.`,
        `${near ? `Did you mean "${near}"? ` : ''}Valid: ${rule.values.join(', ')}.`,
      );
    }
  }
}

function enumKey(text: string): string {
  return text.toLowerCase().replace(/[\s_-]+/g, '');
}
