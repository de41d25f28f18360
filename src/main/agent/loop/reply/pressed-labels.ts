// A click by number says nothing of what it presses, and neither does Enter. The approval rules and the card go by what
// the page itself calls the button.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { factsOf } from '../../../../shared/agent/tool-facts.ts';
import { givesAway, NOT_SHOWN } from '../../../../shared/credentials/secret-fields.ts';
import { asRecord, isRecord, toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { labelOfTarget } from '../../model/aim/targets.ts';
import { withBoundTab } from '../../model/aim/tab-binding.ts';
import { approvalRules } from '../../../../shared/agent/safety/approval-levels.ts';
import { actOfPress, UNREAD } from '../../../../shared/agent/safety/press.ts';
import type { RunSession } from '../session.ts';
import { justAllowed, mayWriteIn, startsProgram } from '../grants.ts';
import { stateFor, surfaceActedOn } from '../steps/batch.ts';
import { pressIn } from '../../safety/pressed-step.ts';
import { type Deed, isShownWhole, type Reading } from '../../safety/reader.ts';
import { isStrange } from '../../safety/shell/acts.ts';
import { readCall } from '../../safety/shell/command.ts';
import { risky } from '../../tools/guards.ts';
import { readDeed } from './ask-reader.ts';
import { scriptsOf, withScriptsIn } from './own-scripts.ts';
import { commandDeed, deedOf } from './read-steps.ts';

/** Only the page, the window or the reader says these of a press. */
const LOOKED_UP = wordSet(
  'label does hints fills beside behind site chat typed pays grants unseen gone window leave acts told allowed',
);

const WEB_ADDRESS = /https?:\/\/[^\s"<>]+/;

/** The same steps with `label` among their arguments where one is known, whatever the model put there. */
export function withLabels(run: RunSession, steps: readonly ToolCall[]): ToolCall[] {
  return steps.map((step) => {
    const { sends, pressed, app, launches } = factsOf(step.tool) ?? {};
    const isRead = (app === 'browser' || launches) && 'acts' in step.args;
    if (sends !== 'presses' && !pressed && !isRead) return step;
    const args = Object.fromEntries(Object.entries(step.args).filter(([name]) => !LOOKED_UP.has(name)));
    const isNamed = sends === 'presses' && surfaceActedOn(step.tool) !== null;
    const label = isNamed && labelOfTarget(args, stateFor(run, step.tool));
    return { ...step, args: label ? { ...args, label } : args };
  });
}

/** What the last reading calls the control of that number in which a step types or which it presses. */
export function controlOf(run: RunSession, { tool, args: { ref } }: ToolCall): string {
  const isRead = ref !== undefined && surfaceActedOn(tool) !== null;
  return (isRead && labelOfTarget({ ref }, stateFor(run, tool))) || '';
}

/** What only a reader can tell of a step: a press, or an address, whose name does not say what it does, or a strange command. */
function unreadDeed(run: RunSession, { tool, args }: ToolCall, steps: readonly ToolCall[]): Deed | null {
  const press = pressIn(tool, args);
  const act = press && actOfPress(press);
  if (press) return act === UNREAD || (act && args.allowed) ? deedOf(press, args) : null;
  const mayAsk = approvalRules(run.policy.level).cards;
  if (!startsProgram({ tool, args }) || !mayAsk || !risky(tool, args, mayWriteIn(run))) return null;
  const read = { ...args, acts: null };
  return risky(tool, read, mayWriteIn(run))
    ? null
    : commandDeed({ tool, args }, withScriptsIn(steps, scriptsOf(run)), run.facts.owner);
}

/** A deed of which a part was left out may act by that part. */
const readWhole = async (run: RunSession, deed: Deed | null): Promise<Reading | null> =>
  deed && isShownWhole(deed) ? readDeed(run, deed) : null;

/** Whether a reader finds that a command changes nothing at all, where the program merely does not know its words. */
export async function isFoundToLook(run: RunSession, step: ToolCall): Promise<boolean> {
  if (!startsProgram(step) || !readCall(step.args).every(isStrange)) return false;
  const reading = await readWhole(run, commandDeed(step, scriptsOf(run), run.facts.owner));
  return reading?.looks === true;
}

/** With what the reader makes of it, where the program itself does not know whether it only looks. */
async function withReading(run: RunSession, step: ToolCall, steps: readonly ToolCall[]): Promise<ToolCall> {
  const reading = await readWhole(run, unreadDeed(run, step, steps));
  if (!reading) return step;
  const { acts, kind, again, sentence } = reading;
  const found = again && step.args.allowed ? 'again' : kind;
  return { ...step, args: { ...step.args, ...(acts ? { acts: found, told: sentence } : { acts: null }) } };
}

async function lookUp(run: RunSession, step: ToolCall): Promise<ToolCall> {
  const { tool, args } = step;
  const press = await factsOf(tool)
    ?.pressed?.(withBoundTab(tool, args, run.tab))
    .catch(() => null);
  // Filling in a form tells nothing of where that is.
  const site = press?.does === 'tells' && URL.parse(WEB_ADDRESS.exec(run.seen.page ?? '')?.[0] ?? '')?.host;
  if (!press) return step;
  // In a dialog, more is told of its page than the title.
  const allowed = press.site && press.behind?.includes('\n') ? justAllowed(run, press.site) : '';
  return { ...step, args: { ...args, ...(site && { site }), ...press, ...(allowed && { allowed }) } };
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
  if (factsOf(tool)?.sends !== 'types') return [];
  // In the agent's own browser, "text" is what the field is called.
  if (args.value !== undefined) return [[toText(args.text), args.value]];
  const field = toText(args.target) || controlOf(run, step);
  return field ? [[field, args.text]] : [];
}

const isAsked = (press: UnknownRecord, name: string) =>
  press.does === 'tells' && toText(press.label).split(', ').includes(name);

/** What a reader and a card are told of a step: they name the fields for secrets, and nobody needs to see what goes in. */
function withoutFieldSecrets(run: RunSession, step: ToolCall): ToolCall {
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
function withFieldsAsFilled(run: RunSession, step: ToolCall, before: readonly ToolCall[]): ToolCall {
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

export async function withLabelsLookedUp(run: RunSession, steps: readonly ToolCall[]): Promise<ToolCall[]> {
  const found = await Promise.all(withLabels(run, steps).map((step) => lookUp(run, step)));
  const labelled = found.map((step) => withoutFieldSecrets(run, step));
  // Whatever does more than type may open another chat before the steps that follow it.
  const opener = labelled.findIndex(({ tool }) => factsOf(tool)?.sends !== 'types');
  return labelled.map((told, at) => {
    const step = withFieldsAsFilled(run, told, labelled.slice(0, at));
    if (opener < 0 || at <= opener || !factsOf(step.tool)?.pressed) return step;
    const { chat: _chat, typed: _typed, ...args } = step.args;
    return { ...step, args };
  });
}

export const withReadings = (run: RunSession, steps: readonly ToolCall[]): Promise<ToolCall[]> =>
  Promise.all(steps.map((step) => withReading(run, step, steps)));
