// Writes history records in one stable form, so that the same history always gives the same prompt.
import { roundTo } from '../../../../shared/basics/numbers.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { sortedEntries } from '../limits/signature.ts';
import { withThousands, type HistoryRecord } from './records.ts';

export const COMPACT_HEADER = 'HISTORY (one JSON record per step, oldest first):';
/** Older records than these are rolled up. */
const KEEP_RECORDS = 250;

const ARGUMENT_CHARS = 160;
const ARGUMENT_DEPTH = 3;
const ARGUMENT_DECIMALS = 6;
const ROLLED_UP_ACTIONS = 8;
const ROLLED_UP_FAILURES = 10;

export type HistoryStyle = 'compact' | 'prose';

export function historyStyle(): HistoryStyle {
  return FLAGS.compactHistory ? 'compact' : 'prose';
}

const quoted = (text: string) => JSON.stringify(text);
const isWritable = (value: unknown) => !['undefined', 'function', 'symbol'].includes(typeof value);

function writeText(text: string): string {
  const kept = cutText(text, ARGUMENT_CHARS);
  return quoted(kept === text ? text : `${kept}…(+${withThousands(text.length - kept.length)} chars)`);
}

function writeValue(value: unknown, depth = 0): string {
  if (value == null) return 'null';
  if (typeof value === 'string') return writeText(value);
  if (typeof value === 'boolean') return String(value);
  if (typeof value === 'bigint') return quoted(String(value));
  if (typeof value === 'number')
    return JSON.stringify(Number.isInteger(value) ? value : roundTo(value, ARGUMENT_DECIMALS));
  if (typeof value !== 'object') return quoted(`[${typeof value}]`);
  if (depth >= ARGUMENT_DEPTH) return quoted(Array.isArray(value) ? `[${value.length} items]` : '{…}');
  if (Array.isArray(value)) return `[${value.map((item) => writeValue(item, depth + 1)).join(',')}]`;
  const entries = sortedEntries(value).filter(([, item]) => isWritable(item));
  return `{${entries.map(([key, item]) => `${quoted(key)}:${writeValue(item, depth + 1)}`).join(',')}}`;
}

export function renderRecord(record: HistoryRecord, style: HistoryStyle): string {
  const { step, action, result, ok, effect, ms, observationId } = record;
  const args = writeValue(record.args);
  if (style === 'prose') {
    return `{"steps":[{"tool":${quoted(action)},"args":${args}}]}\n\nOBSERVATION:\n${action} -> ${record.detail ?? result}`;
  }
  const outcome = JSON.stringify({ result: collapseSpaces(result), ok, effect, ms, observationId }).slice(
    1,
    -1,
  );
  return `{"step":${step},"action":${quoted(action)},"args":${args},${outcome}}`;
}

function emptyHistory(style: HistoryStyle): string {
  return style === 'prose' ? 'OBSERVATION: nothing yet' : `${COMPACT_HEADER}\n(nothing yet)`;
}

function rollUp(records: readonly HistoryRecord[]): string[] {
  if (records.length === 0) return [];
  const failed = records.filter(({ ok }) => !ok);
  const idle = records.filter(({ effect }) => effect === 'NO_CHANGE').length;
  const mostUsed = [...Map.groupBy(records, ({ action }) => action)]
    .sort(
      ([firstName, first], [secondName, second]) =>
        second.length - first.length || (firstName < secondName ? -1 : 1),
    )
    .slice(0, ROLLED_UP_ACTIONS)
    .map(([action, uses]) => `${action} x${uses.length}`);
  return [
    [
      `EARLIER: steps ${records[0]?.step}-${records.at(-1)?.step} are summarised, not listed`,
      `${records.length - failed.length} worked, ${failed.length} failed${idle > 0 ? `, ${idle} changed nothing` : ''}`,
      mostUsed.join(', '),
    ].join(' — '),
    ...failed
      .slice(-ROLLED_UP_FAILURES)
      .map(({ step, action, result }) => `  step ${step} ${action} FAILED: ${result}`),
  ];
}

/** In compact style, all but the last records are rolled up. */
export function renderRunHistory(records: readonly HistoryRecord[], style: HistoryStyle): string {
  if (records.length === 0) return emptyHistory(style);
  if (style === 'prose') return records.map((record) => renderRecord(record, style)).join('\n\n');
  const older = Math.max(0, records.length - KEEP_RECORDS);
  const lines = records.slice(older).map((record) => renderRecord(record, style));
  return [COMPACT_HEADER, ...rollUp(records.slice(0, older)), ...lines].join('\n');
}
