// What a confirmation card lets run, as the program lists it: whatever the model says of its steps, each command, path,
// address and text stands there, in the user's language.
import { existsSync, readFileSync, statSync } from 'node:fs';
import { basename, dirname, relative } from 'node:path';
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { inPlainSight, LISTED } from '../../../../shared/agent/confirm-card.ts';
import { sayGiven, sayStep, type StepPhrase } from '../../../../shared/agent/step-texts.ts';
import { isMcpTool } from '../../../../shared/agent/safety/mcp-reach.ts';
import { type FileChange, factsOf, type KeptWords } from '../../../../shared/agent/tool-facts.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { isRecord, toText } from '../../../../shared/basics/records.ts';
import type { UiLanguage } from '../../../../shared/settings/settings.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { upperFirst } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { isInside } from '../../../core/files/inside-folder.ts';
import { homeFolder } from '../../../core/files/known-folders.ts';
import { isFolder } from '../../../core/store/file-facts.ts';
import { isObservation } from '../../reasoning/goal/coverage.ts';
import { risky } from '../../tools/guards.ts';
import { describeStep, isNamedStep, stepPhrase } from '../../reasoning/reply/step-label.ts';
import { onlyPurpose, purposesOf, readCall, shellCallReadsOnly } from '../../safety/shell/command.ts';

/** A whole book may be written into a file of the user's own. Its beginning tells it from another. */
const FILE_TEXT_CHARS = 600;
/** Bytes of a file that a text is compared with. */
const MAX_COMPARED = 200_000;
const COMMAND = 'command';
/** How a command is run, which the command itself shows well enough. */
const HOW_IT_RUNS = wordSet('powershell seconds visible');
const LINES_IN_SIGHT = 8;
/** About twenty seconds of speech. */
const SPOKEN_CHARS = 300;
/** How a step finds what it types into or presses, which tells the person nothing. */
const AIMS = wordSet(`
  ref uid role selector tabId tab page submit x y pays what window leave does hints usernameRef passwordRef`);

export function changesOf({ tool, args }: ToolCall): readonly FileChange[] {
  return factsOf(tool)?.changes?.(args) ?? [];
}

function keptPhrase({ name = '', before = '', after = '', byItself }: KeptWords): StepPhrase {
  const values = { name, before, after };
  if (byItself)
    return {
      text: before
        ? 'do this from now on by itself: {after}. Until now it was: {before}'
        : 'do this later by itself: {after}',
      values,
    };
  if (!name && !after) return { text: 'forget: {before}', values };
  if (!name)
    return {
      text: before
        ? 'remember from now on: {after}. Until now it was: {before}'
        : 'remember for later: {after}',
      values,
    };
  if (!after) return { text: 'forget what "{name}" stands for: {before}', values };
  return {
    text: before
      ? 'from now on, "{name}" stands for: {after}. Until now it was: {before}'
      : 'from now on, "{name}" stands for: {after}',
    values,
  };
}

/** As people know it: "Documents/list.txt". */
function placeOf(path: string): string {
  const home = homeFolder();
  return path && isInside(home, path) ? relative(home, path) || path : path;
}

function changePhrase({ action, path, to = '', from, permanent, edits }: FileChange): StepPhrase {
  const values = { path: placeOf(path), to: placeOf(to) };
  if (action === 'move') return { text: 'move {path} to {to}', values };
  if (action === 'delete')
    return { text: permanent ? 'delete for good: {path}' : 'move to the Recycle Bin: {path}', values };
  if (from && (!existsSync(path) || isFolder(path))) {
    const folder = basename(from) === basename(path) ? dirname(path) : path;
    return { text: 'copy {path} to {to}', values: { path: placeOf(from), to: placeOf(folder) } };
  }
  if (!existsSync(path)) return { text: 'save as a new file: {path}', values };
  if (from)
    return { text: 'replace what is in {path} with {from}', values: { ...values, from: placeOf(from) } };
  return { text: edits ? 'change {path}' : 'replace what is in {path}', values };
}

/** A list of people on one line, and the rows of a table on one each. */
function written(value: unknown, language: UiLanguage): string {
  if (Array.isArray(value)) {
    const items = value.map((item) => written(item, language));
    return items.join(value.some((item) => typeof item === 'object') ? '\n' : ', ');
  }
  if (!isRecord(value)) return toText(value).trim();
  return Object.entries(value)
    .map(([name, inner]) => `${sayGiven(name, language)}: ${written(inner, language)}`)
    .join(', ');
}

/** What follows the first line of a value is set in, so that it cannot pass for another entry. */
function setIn(value: string): string {
  return inPlainSight(value).replaceAll('\n', '\n      ');
}

function sayInPlainSight({ text, values = {} }: StepPhrase, language: UiLanguage): string {
  const shown = Object.entries(values).map(([name, value]) => [name, setIn(value)] as const);
  return sayStep({ text, values: Object.fromEntries(shown) }, language);
}

/** "Send a mail with Outlook" is the action "send" in other words. */
function saysAction({ tool, args }: ToolCall): boolean {
  return (
    isNamedStep(tool) &&
    describeStep({ tool, args: { ...args, action: undefined } }) !== describeStep({ tool, args })
  );
}

function shortened(text: string): string {
  const left = text.length - FILE_TEXT_CHARS;
  return left > 0 ? `${cutText(text, FILE_TEXT_CHARS)}… (+${left})` : text;
}

/** Of each line, as many as the other text lacks. */
function linesMissing(lines: readonly string[], from: readonly string[]): string[] {
  const left = new Map<string, number>();
  for (const line of from) left.set(line, (left.get(line) ?? 0) + 1);
  return lines.filter((line) => {
    const count = left.get(line) ?? 0;
    left.set(line, count - 1);
    return count <= 0;
  });
}

/** What a text takes out of the file that it replaces, and puts in. Null where that is no shorter than the text itself. */
function changedLines(text: string, { action, path, from }: FileChange, language: UiLanguage): string | null {
  const isText = action === 'write' && !from && orElse(() => statSync(path).size, Infinity) <= MAX_COMPARED;
  if (!isText) return null;
  const linesOf = (whole: string) => whole.trimEnd().split(/\r?\n/);
  const [before, after] = [linesOf(orElse(() => readFileSync(path, 'utf8'), '')), linesOf(text)];
  const changed = [
    ...linesMissing(before, after).map((line) => `− ${line}`),
    ...linesMissing(after, before).map((line) => `+ ${line}`),
    sayStep({ text: 'the rest stays as it is' }, language),
  ].join('\n');
  return changed.length < text.length ? changed : null;
}

/** All that the entry's first line and `changes` leave out. */
function argumentLines(
  step: ToolCall,
  { values = {} }: StepPhrase,
  changes: readonly FileChange[],
  language: UiLanguage,
): string[] {
  const { tool, args } = step;
  const { label, ...given } = args;
  const { pressed, sends, signsIn, paths, called, writes } = factsOf(tool) ?? {};
  const isOnPage = sends === 'types' || sends === 'presses' || signsIn;
  const aims = COMMAND in args ? HOW_IT_RUNS : isOnPage ? AIMS : null;
  const named = pressed ? { ...given, presses: label } : args;
  const said = new Set(Object.values(values));
  const placed = changes.length > 0 && Array.isArray(paths) ? new Set<unknown>(paths) : null;
  return Object.entries(named).flatMap(([name, value]) => {
    const text = called?.(toText(value)) ?? written(value, language);
    if (!text || aims?.has(name) || placed?.has(name) || name === COMMAND || said.has(text)) return [];
    if (name === 'action' && (saysAction(step) || factsOf(tool)?.loosens?.(args))) return [];
    const [change, ...others] = changes;
    // The entry itself says that the file there is replaced.
    if (change?.from && name === 'replace') return [];
    if (!change) return `${sayGiven(name, language)}: ${setIn(text)}`;
    const changed = writes && others.length === 0 ? changedLines(text, change, language) : null;
    return `${sayGiven(name, language)}: ${setIn(changed ? `\n${changed}` : shortened(text))}`;
  });
}

/** What it does, and then the command itself. The end of a long one is out of sight, so it says how long it is. */
function withCommand(command: string, { args }: ToolCall, effects: readonly StepPhrase[]): StepPhrase[] {
  const count = inPlainSight(command).split('\n').length;
  return [
    ...effects,
    ...purposesOf(readCall(args)).map((text) => ({ text })),
    count > LINES_IN_SIGHT
      ? { text: 'run these {count} lines: {command}', values: { count: String(count), command } }
      : { text: 'run: {command}', values: { command } },
  ];
}

function entryOf(step: ToolCall, language: UiLanguage): string {
  const { tool, args } = step;
  const changes = changesOf(step);
  const phrase = stepPhrase(step);
  const kept = factsOf(tool)?.keeps?.(args) ?? [];
  let phrases = [...changes.map(changePhrase), ...kept.map(keptPhrase)];
  const allows = factsOf(tool)?.loosens?.(args);
  if (allows) phrases.push({ text: allows });
  if (COMMAND in args) phrases = withCommand(written(args.command, language), step, phrases);
  else if (phrases.length === 0 && isNamedStep(tool)) phrases.push(phrase);
  const [lead = tool, ...others] = phrases.map((each) => sayInPlainSight(each, language));
  const [keptLead] = kept.map(keptPhrase);
  const said = allows ? { text: allows } : (keptLead ?? phrase);
  // How a list is called says nothing beside what becomes of it.
  const isOnlyList = kept.length > 0 && kept.every(({ byItself }) => !byItself);
  const given = isOnlyList ? [] : argumentLines(step, said, changes, language);
  const lines = [...others, ...given];
  return [`• ${phrases.length > 0 ? upperFirst(lead) : lead}`, ...lines.map((line) => `   ${line}`)].join(
    '\n',
  );
}

export interface ListedSteps {
  /** A yes then also lets them take the person's mouse and keyboard. */
  useScreen?: boolean;
  /** Windows in which it also lets the rest of the run click. */
  clicksIn?: readonly string[];
}

function entriesOf(
  steps: readonly ToolCall[],
  language: UiLanguage,
  { useScreen, clicksIn = [] }: ListedSteps,
): string[] {
  // Looking needs no yes.
  const acting = steps.filter(({ tool, args }) =>
    isMcpTool(tool) ? risky(tool) : !isObservation(tool) && !(COMMAND in args && shellCallReadsOnly(args)),
  );
  const entries = (acting.length > 0 ? acting : steps).map((step) => entryOf(step, language));
  const more: StepPhrase[] = clicksIn.map((window) => ({
    text: 'click what else the task needs in the window {window}',
    values: { window },
  }));
  if (useScreen) more.push({ text: 'use your mouse and keyboard, once you pause typing' });
  return [...entries, ...more.map((phrase) => `• ${upperFirst(sayInPlainSight(phrase, language))}`)];
}

/** Empty for no steps. */
export function cardList(
  steps: readonly ToolCall[],
  language: UiLanguage = 'en',
  about: ListedSteps = {},
): string {
  const entries = entriesOf(steps, language, about);
  return entries.length > 0 ? `${LISTED}\n\n${entries.join('\n')}` : '';
}

/** The same for the ear. Nobody says yes to what only the model has put into words. */
export function spokenList(
  steps: readonly ToolCall[],
  language: UiLanguage,
  about: ListedSteps = {},
): string {
  const entries = entriesOf(steps, language, about).map((entry) =>
    entry.replace(/^• /, '').replace(/\s*\n\s*/g, '. '),
  );
  const all = entries.join('. ').replace(/[\u2066-\u2069]/g, '');
  const heard = cutText(all, SPOKEN_CHARS);
  const rest = heard.length < all.length ? `… ${sayStep({ text: 'the rest is on the card' }, language)}` : '';
  return upperFirst(sayStep({ text: 'allow: {step}', values: { step: heard + rest } }, language));
}

/** The title of a card that the model has given none. `more` counts the steps that are like this one. */
export function allowTitle(step: ToolCall, language: UiLanguage, more = 0): string {
  const allows = factsOf(step.tool)?.loosens?.(step.args);
  const acts = COMMAND in step.args ? readCall(step.args) : [];
  // What becomes of the files says all where the command does nothing else.
  const [change, ...others] = acts.every(({ kind }) => kind === 'file') ? changesOf(step) : [];
  const purpose = onlyPurpose(acts);
  const known = change && others.length === 0 ? changePhrase(change) : purpose ? { text: purpose } : null;
  const plain = allows ? { text: allows } : known;
  const values = {
    step: plain ? sayInPlainSight(plain, language) : describeStep(step, language),
    count: String(more),
  };
  return sayStep({ text: more > 0 ? 'allow: {step}, and {count} more' : 'allow: {step}', values }, language);
}
