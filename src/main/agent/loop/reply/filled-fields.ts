// What steps fill in on a page or in a window, by the names of its fields: what a press then sends along, and which of it is
// nobody's business.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { factsOf } from '../../../../shared/agent/tool-facts.ts';
import { asRecord, isRecord, toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { givesAway, NOT_SHOWN } from '../../../../shared/credentials/secret-fields.ts';
import { labelOfTarget } from '../../model/aim/targets.ts';
import type { RunSession } from '../session.ts';
import { stateFor, surfaceActedOn } from '../steps/batch.ts';

/** What the last reading calls the control of that number in which a step types or which it presses. */
export function controlOf(run: RunSession, { tool, args: { ref } }: ToolCall): string {
  const isRead = ref !== undefined && surfaceActedOn(tool) !== null;
  return (isRead && labelOfTarget({ ref }, stateFor(run, tool))) || '';
}

/** What the steps fill in, where a card names only the fields. */
export const secretsFilled = (steps: readonly ToolCall[], told: readonly ToolCall[]): string[] =>
  steps.flatMap(({ args }, at) => {
    const shown = told[at]?.args ?? {};
    const [given, left] = isRecord(args.values) ? [args.values, asRecord(shown.values)] : [args, shown];
    return Object.entries(given).flatMap(([name, value]) => (left[name] === NOT_SHOWN ? toText(value) : []));
  });

/** What a step puts into the fields of a page, by their names. */
function entriesOf(run: RunSession, step: ToolCall): [name: string, value: unknown][] {
  const { tool, args } = step;
  if (isRecord(args.values)) return Object.entries(args.values);
  const chosen = args.does === 'chooses' && toText(args.fills);
  if (chosen) return [[nameIn(chosen), chosen.includes(':') ? valueIn(chosen).trim() : true]];
  if (factsOf(tool)?.sends !== 'types') return [];
  // In the agent's own browser, "text" is what the field is called.
  if (args.value !== undefined) return [[toText(args.text), args.value]];
  const field = toText(args.target) || controlOf(run, step);
  return field ? [[field, args.text]] : [];
}

const isAsked = (press: UnknownRecord, name: string) =>
  press.does === 'tells' && toText(press.label).split(', ').includes(name);

/** What a reader and a card are told of a step: they name the fields for secrets, and nobody needs to see what goes in. */
export function withoutFieldSecrets(run: RunSession, step: ToolCall): ToolCall {
  const { args } = step;
  const shown = (name: string, value: unknown) =>
    givesAway(name, value) || isAsked(args, name) ? NOT_SHOWN : value;
  const fills = toText(args.fills)
    .split('\n')
    .map((line) => (givesAway(nameIn(line), valueIn(line)) ? `${nameIn(line)}: ${NOT_SHOWN}` : line));
  const told = { ...args, ...(args.fills !== undefined && { fills: fills.join('\n') }) };
  const entries = entriesOf(run, step).map(([name, value]) => [name, shown(name, value)] as const);
  if (isRecord(args.values)) return { ...step, args: { ...told, values: Object.fromEntries(entries) } };
  const isHidden = args.does === 'tells' || entries.some(([, value]) => value === NOT_SHOWN);
  return {
    ...step,
    args: isHidden ? { ...told, [args.value === undefined ? 'text' : 'value']: NOT_SHOWN } : told,
  };
}

const nameIn = (line: string) => line.split(':', 1)[0] ?? '';
const valueIn = (line: string) => line.slice(nameIn(line).length + 1);
const isSameField = (one: string, other: string) => one.trim().toLowerCase() === other.trim().toLowerCase();

/** As the page says it: a box is named where it is ticked. */
function lineOf(name: string, value: unknown): string[] {
  if (typeof value === 'boolean') return value ? [name] : [];
  return [`${name}: ${toText(value)}`];
}

/** The fields that a press sends along, a line for each, as the steps before it will have left them. */
export function withFieldsAsFilled(run: RunSession, step: ToolCall, before: readonly ToolCall[]): ToolCall {
  const { fills, beside } = step.args;
  const entries = before.flatMap((earlier) => entriesOf(run, earlier));
  // What sends nothing tells neither. A form that is still empty has only words around the button.
  if ((!fills && !beside) || entries.length === 0) return step;
  const lines = toText(fills).split('\n').filter(Boolean);
  const left = lines.flatMap((line) => {
    const entry = entries.findLast(([name]) => isSameField(name, nameIn(line)));
    return entry ? lineOf(nameIn(line), entry[1]) : line;
  });
  // Empty ones were not listed.
  const isNew = ([name]: [string, unknown]) => !lines.some((line) => isSameField(name, nameIn(line)));
  const added = [...new Map(entries.filter(isNew))].flatMap(([name, value]) => lineOf(name, value));
  return { ...step, args: { ...step.args, fills: [...left, ...added].join('\n') } };
}
