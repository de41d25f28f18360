// The one gate that an improvement event passes when it is built, queued and sent. What does not fit is left out.
import { asRecord, asTrimmed, isFiniteNumber, isOneOf, type UnknownRecord } from '../../basics/records.ts';
import {
  COMMON_FIELDS,
  ID_PATTERNS,
  IMPROVE_ENUMS,
  IMPROVE_FIELDS,
  IMPROVE_VERSION,
  TOOL_NAMESPACES,
  type FieldRule,
  type ImprovementEvent,
  type ValueList,
} from './schema.ts';

const MAX_COUNT = 100_000;
const MAX_ITEMS_READ = 64;
const TOOL_NAME = /^([a-z]{1,16})\.[a-z][a-z0-9_]{0,30}$/;

/** A list's item with the key by which repeats are told. */
type Keyed = { key: string; item: unknown } | undefined;

export function cleanToolName(value: unknown): string | undefined {
  const name = asTrimmed(value).toLowerCase();
  return TOOL_NAMESPACES.includes(TOOL_NAME.exec(name)?.[1] ?? '') ? name : undefined;
}

function cleanInt(value: unknown, max: number): number | undefined {
  return isFiniteNumber(value) && value >= 0 ? Math.min(max, Math.round(value)) : undefined;
}

function cleanEnum(value: unknown, list: ValueList): string | undefined {
  return isOneOf<string>(value, IMPROVE_ENUMS[list]) ? value : undefined;
}

function cleanId(value: unknown, pattern: keyof typeof ID_PATTERNS): string | undefined {
  return typeof value === 'string' && ID_PATTERNS[pattern].test(value) ? value : undefined;
}

function keyedByItself(text: string | undefined): Keyed {
  return text === undefined ? undefined : { key: text, item: text };
}

function cleanCount(field: 'tool' | 'cat', key: string | undefined, given: UnknownRecord): Keyed {
  const n = cleanInt(given.n, MAX_COUNT);
  if (key === undefined || n === undefined) return undefined;
  return { key, item: { [field]: key, n, fail: cleanInt(given.fail, n) ?? 0 } };
}

function cleanFailure(given: UnknownRecord): Keyed {
  const tool = cleanToolName(given.tool);
  const err = cleanEnum(given.err, 'errClass');
  const n = cleanInt(given.n, MAX_COUNT);
  return tool && err && n ? { key: `${tool} ${err}`, item: { tool, err, n } } : undefined;
}

function cleanList(value: unknown, max: number, cleanItem: (item: unknown) => Keyed): unknown[] | undefined {
  if (!Array.isArray(value)) return undefined;
  const taken = new Map<string, unknown>();
  for (const cleaned of value.slice(0, MAX_ITEMS_READ).map(cleanItem))
    if (cleaned && !taken.has(cleaned.key)) taken.set(cleaned.key, cleaned.item);
  return [...taken.values()].slice(0, max);
}

function cleanField(value: unknown, rule: FieldRule): unknown {
  switch (rule.k) {
    case 'enum':
      return cleanEnum(value, rule.e);
    case 'id':
      return cleanId(value, rule.id);
    case 'int':
      return cleanInt(value, rule.max);
    case 'bool':
      return typeof value === 'boolean' ? value : undefined;
    case 'enums':
      return cleanList(value, rule.max, (item) => keyedByItself(cleanEnum(item, rule.e)));
    case 'ids':
      return cleanList(value, rule.max, (item) => keyedByItself(cleanId(item, rule.id)));
    case 'tools':
      return cleanList(value, rule.max, (item) =>
        cleanCount('tool', cleanToolName(asRecord(item).tool), asRecord(item)),
      );
    case 'mcp':
      return cleanList(value, rule.max, (item) =>
        cleanCount('cat', cleanEnum(asRecord(item).cat, 'mcpCat'), asRecord(item)),
      );
    case 'fails':
      return cleanList(value, rule.max, (item) => cleanFailure(asRecord(item)));
  }
}

export function scrubImprovementEvent(value: unknown): ImprovementEvent | null {
  const given = asRecord(value);
  const hour = cleanInt(given.hour, COMMON_FIELDS.hour.max);
  if (given.v !== IMPROVE_VERSION || !isOneOf(given.t, IMPROVE_ENUMS.type)) return null;
  if (hour === undefined || hour !== given.hour) return null;

  const event: ImprovementEvent = { v: IMPROVE_VERSION, t: given.t, hour };
  const rules = { os: COMMON_FIELDS.os, ver: COMMON_FIELDS.ver, ...IMPROVE_FIELDS[given.t] };
  for (const [field, rule] of Object.entries(rules)) {
    const cleaned = Object.hasOwn(given, field) ? cleanField(given[field], rule) : undefined;
    if (cleaned !== undefined) event[field] = cleaned;
  }
  return event;
}
