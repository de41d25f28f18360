// What a confirmation card lets run, as the program lists it: whatever the model says of its steps, each command, path,
// address and text stands there, in the user's language.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { inPlainSight, LISTED, type SendPreview } from '../../../../shared/agent/confirm-card.ts';
import { isMcpTool } from '../../../../shared/agent/safety/mcp-reach.ts';
import { sayGiven, sayStep, type StepPhrase } from '../../../../shared/agent/step-texts.ts';
import { type FileChange, factsOf } from '../../../../shared/agent/tool-facts.ts';
import { isRecord, toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import type { UiLanguage } from '../../../../shared/settings/settings.ts';
import { localeFor } from '../../../../shared/language/local-times.ts';
import { cutText, cutWithEllipsis } from '../../../../shared/text/cut.ts';
import { collapseSpaces, upperFirst } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { isInside } from '../../../core/files/inside-folder.ts';
import { homeFolder } from '../../../core/files/known-folders.ts';
import { isObservation } from '../../reasoning/goal/coverage.ts';
import { describeStep, isNamedStep, stepPhrase } from '../../reasoning/reply/step-label.ts';
import { isForExperts } from '../../safety/expert-files.ts';
import { formulasIn, isFormula, phraseOfFormula } from '../../safety/formulas.ts';
import { placeOf } from '../../safety/place-names.ts';
import { sendPreviewFor } from '../../safety/send-preview.ts';
import { readCall, shellCallReadsOnly } from '../../safety/shell/command.ts';
import { risky } from '../../tools/guards.ts';
import { FILE_TEXT_CHARS, type OwnScript, scriptRunBy, withScriptsIn } from './own-scripts.ts';
import {
  changesOf,
  gravityOf,
  keptPhrase,
  linesChanged,
  phraseOfChange,
  phrasesOfCommand,
  plainPhrases,
  sendPhrase,
} from './plain-words.ts';

const COMMAND = 'command';
/** How a command is run, which the command itself shows well enough. */
const HOW_IT_RUNS = wordSet('powershell seconds visible');
const LINES_IN_SIGHT = 8;
/** Of a name or a text in the card's first sentence. */
const NAME_CHARS = 80;
/** Of the names of several files there. */
const NAMES_CHARS = 240;
/** About twenty seconds of speech. */
const SPOKEN_CHARS = 300;
/** How a step finds what it types into or presses, which tells the person nothing. */
const AIMS = wordSet(`
  ref uid role selector tabId tab page submit x y pays what window leave does hints usernameRef passwordRef`);

/** As programs write a time. */
const MOMENT = /^\d{4}-\d\d-\d\dT\d\d:\d\d(?::\d\d(?:\.\d+)?)?(?:Z|[+-]\d\d:?\d\d)?$/;

/** Times and places as people write them. */
function inWords(value: string, language: UiLanguage): string {
  const at = MOMENT.test(value) ? new Date(value) : null;
  if (!at || Number.isNaN(at.getTime())) return /^~[\\/]/.test(value) ? placeOf(value) : value;
  return at.toLocaleString(localeFor(language), {
    weekday: 'long',
    day: 'numeric',
    month: 'long',
    year: 'numeric',
    hour: 'numeric',
    minute: '2-digit',
  });
}

/** A formula says nothing to most people, so it stands below as something for experts. */
function withoutFormulas(value: unknown, args: UnknownRecord, language: UiLanguage): unknown {
  if (Array.isArray(value)) return value.map((inner) => withoutFormulas(inner, args, language));
  if (isRecord(value))
    return Object.fromEntries(
      Object.entries(value).map(([name, inner]) => [name, withoutFormulas(inner, args, language)]),
    );
  return isFormula(value) ? sayInPlainSight(phraseOfFormula(value, args), language) : value;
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

/** What a step is given, unless that is typed as it stands. The cells of a table are written so too. */
function readable(value: unknown, language: UiLanguage): string {
  const plain = (each: unknown) => (typeof each === 'string' ? inWords(each, language) : each);
  return written(Array.isArray(value) ? value.map(plain) : plain(value), language);
}

/** What follows the first line of a value is set in, so that it cannot pass for another entry. */
function setIn(value: string): string {
  return inPlainSight(value).replaceAll('\n', '\n      ');
}

/** With `change` made to whatever is not a sentence of our own. */
function withValues(
  { text, values = {} }: StepPhrase,
  change: (value: string, name: string) => string,
): StepPhrase {
  const changed = Object.entries(values).map(
    ([name, value]) => [name, typeof value === 'object' ? value : change(String(value), name)] as const,
  );
  return { text, values: Object.fromEntries(changed) };
}

function sayInPlainSight(phrase: StepPhrase, language: UiLanguage): string {
  const shown = withValues(phrase, (value, name) =>
    setIn(name === COMMAND ? value : inWords(value, language)),
  );
  return sayStep(shown, language);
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

/** What a text takes out of the file that it replaces, and puts in. Null where that is no shorter than the text itself. */
function changedLines(text: string, change: FileChange, language: UiLanguage): string | null {
  const lines = linesChanged(text, change);
  if (!lines) return null;
  const changed = [
    ...lines.out.map((line) => `− ${line}`),
    ...lines.into.map((line) => `+ ${line}`),
    sayStep({ text: 'the rest stays as it is' }, language),
  ].join('\n');
  return lines.out.length === 0 || changed.length < text.length ? changed : null;
}

const isWritten = (name: string) => /^(?:text|markdown|content)$/.test(name);

/** "From: *" is anybody, and elsewhere a star stands for anything. */
function openFields(fills: string, language: UiLanguage): string {
  return fills.replace(/^([^:\n]*: *)\*$/gm, (_, name: string) => {
    const isSomebody =
      /^(?:from|to|sender|von|an|de|من|إلى|المرسل)\b/i.test(name) || /^(?:من|إلى|المرسل)/.test(name);
    return `${name}${sayStep({ text: isSomebody ? 'anybody' : 'anything' }, language)}`;
  });
}

interface Told {
  /** What the step is called. */
  name: StepPhrase;
  /** All sentences that stand above. */
  phrases: readonly StepPhrase[];
  changes: readonly FileChange[];
}

/** All that the entry's sentences leave out. */
function argumentLines(
  step: ToolCall,
  { name: { values = {} }, phrases, changes }: Told,
  language: UiLanguage,
): string[] {
  const { tool, args } = step;
  const { label, fills, beside, site, ...given } = args;
  const { pressed, sends, signsIn, paths, called, writes, inPlainWords, loosens, keeps } =
    factsOf(tool) ?? {};
  const plain = { ...inPlainWords?.(args) };
  const isOnPage = sends === 'types' || sends === 'presses' || signsIn;
  const aims = COMMAND in args ? HOW_IT_RUNS : isOnPage ? AIMS : null;
  const named = pressed
    ? { ...given, presses: label, fills: openFields(toText(fills), language), beside, site }
    : args;
  const said = new Set(Object.values(values).map((value) => inWords(toText(value), language)));
  const isPlaced = changes.length > 0 && changes.every((change) => phraseOfChange(step, change).values?.path);
  const placed = isPlaced && Array.isArray(paths) ? new Set<unknown>(paths) : null;
  // A command says where it runs, unless that is where the person's own folders lie, or the sentences above name it.
  const places = phrases.flatMap((phrase) =>
    Object.entries(phrase.values ?? {}).flatMap(([name, value]) => (name === COMMAND ? [] : toText(value))),
  );
  const isSaid = (folder: string) =>
    folder === homeFolder() || places.some((place) => isInside(folder, place));
  const formulas = isOnPage ? [] : formulasIn(args);
  const lines = Object.entries(named).flatMap(([name, value]) => {
    if (plain[name]) return sayInPlainSight(plain[name], language);
    const shown = isOnPage ? value : withoutFormulas(value, args, language);
    const text = called?.(toText(value)) ?? (isOnPage ? written(value, language) : readable(shown, language));
    if (name === 'cwd' && COMMAND in args && isSaid(placeOf(toText(value)))) return [];
    if (!text || aims?.has(name) || placed?.has(name) || name === COMMAND || said.has(text)) return [];
    // The model's word for a button whose whole name stands there.
    if (name === 'text' && sends === 'presses' && toText(label).includes(text)) return [];
    if (name === 'action' && (saysAction(step) || loosens?.(args) || keeps?.(args).length)) return [];
    const [change, ...others] = changes;
    // The entry itself says that the file there is replaced.
    if (change?.from && name === 'replace') return [];
    if (!change) return `${sayGiven(name, language)}: ${setIn(text)}`;
    const changed = writes && others.length === 0 ? changedLines(text, change, language) : null;
    const whole = changed ? `\n${changed}` : shortened(text);
    if (writes && isForExperts(change.path)) {
      const place = isPlaced ? '' : `${placeOf(change.path)}\n`;
      if (name === writes && Object.keys(args).some(isWritten)) return [];
      if (isWritten(name)) return sayInPlainSight(commandPhrase(place + whole, true), language);
    }
    return `${sayGiven(name, language)}: ${setIn(whole)}`;
  });
  return formulas.length > 0
    ? [...lines, sayInPlainSight(commandPhrase(shortened(formulas.join('\n')), true), language)]
    : lines;
}

/** The command itself, below what it does. The end of a long one is out of sight, so it says how long it is. */
function commandPhrase(command: string, isExplained: boolean): StepPhrase {
  const count = inPlainSight(command).split('\n').length;
  const values = { count: String(count), command };
  if (count > LINES_IN_SIGHT)
    return {
      text: isExplained
        ? 'for experts (you need not read these {count} lines): {command}'
        : 'run these {count} lines: {command}',
      values,
    };
  return { text: isExplained ? 'for experts (you need not read it): {command}' : 'run: {command}', values };
}

/** The text of a script that an earlier step has written. */
function scriptLines({ args }: ToolCall, scripts: readonly OwnScript[], language: UiLanguage): string[] {
  const run = readCall(args).flatMap((act) => scriptRunBy(act, toText(args.command), scripts) ?? []);
  return [...new Set(run)].flatMap(({ path, text, isOnCard }) =>
    isOnCard ? [] : sayInPlainSight(commandPhrase(`${placeOf(path)}\n${shortened(text)}`, true), language),
  );
}

function entryOf(step: ToolCall, language: UiLanguage, scripts: readonly OwnScript[]): string {
  const { tool, args } = step;
  const changes = changesOf(step);
  const phrase = stepPhrase(step);
  const kept = factsOf(tool)?.keeps?.(args) ?? [];
  const isCommand = COMMAND in args;
  const changed = isCommand ? [] : changes.map((change) => phraseOfChange(step, change));
  const phrases = [...changed, ...kept.map(keptPhrase)];
  const allows = factsOf(tool)?.loosens?.(args);
  if (allows) phrases.push({ text: allows });
  if (isCommand) {
    phrases.push(...phrasesOfCommand(args, scripts));
    phrases.push(commandPhrase(written(args.command, language), phrases.length > 0));
  } else if (phrases.length === 0 && isNamedStep(tool)) phrases.push(phrase);
  const [lead = tool, ...others] = phrases.map((each) => sayInPlainSight(each, language));
  const [keptLead] = kept.map(keptPhrase);
  const said = allows ? { text: allows } : (keptLead ?? phrase);
  // How a list is called says nothing beside what becomes of it.
  const isOnlyList = kept.length > 0 && kept.every(({ byItself }) => !byItself);
  const given = isOnlyList ? [] : argumentLines(step, { name: said, phrases, changes }, language);
  const lines = [...others, ...(isCommand ? scriptLines(step, scripts, language) : []), ...given];
  return [`• ${phrases.length > 0 ? upperFirst(lead) : lead}`, ...lines.map((line) => `   ${line}`)].join(
    '\n',
  );
}

export interface ListedSteps {
  /** A yes then also lets them take the person's mouse and keyboard. */
  useScreen?: boolean;
  /** Windows in which it also lets the rest of the run click. */
  clicksIn?: readonly string[];
  /** What the run has written itself in earlier steps. */
  scripts?: readonly OwnScript[];
}

function entriesOf(steps: readonly ToolCall[], language: UiLanguage, about: ListedSteps): string[] {
  const scripts = withScriptsIn(steps, about.scripts);
  return [...actingAmong(steps).map((step) => entryOf(step, language, scripts)), ...moreOf(language, about)];
}

function moreOf(language: UiLanguage, { useScreen, clicksIn = [] }: ListedSteps): string[] {
  const more: StepPhrase[] = clicksIn.map((window) => ({
    text: 'click what else the task needs in the window {window}',
    values: { window },
  }));
  if (useScreen) more.push({ text: 'use your mouse and keyboard, once you pause typing' });
  return more.map((phrase) => `• ${upperFirst(sayInPlainSight(phrase, language))}`);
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

/** The steps that need a yes. Looking needs none. */
function actingAmong(steps: readonly ToolCall[]): readonly ToolCall[] {
  const acting = steps.filter(({ tool, args }) =>
    isMcpTool(tool)
      ? risky(tool)
      : !isObservation(tool) &&
        !factsOf(tool)?.looks?.(args) &&
        !(COMMAND in args && shellCallReadsOnly(args)),
  );
  return acting.length > 0 ? acting : steps;
}

/** The one message that the card shows, or how many go out and to whom. */
function sendingPhrase(steps: readonly ToolCall[], send: SendPreview): StepPhrase {
  const messages = steps.flatMap((step) => sendPreviewFor([step]) ?? []);
  const to = [...new Set(messages.map((message) => message.to).filter(Boolean))].join(', ');
  return messages.length > 1 && to
    ? { text: 'send {count} messages to {to}', values: { count: String(messages.length), to } }
    : sendPhrase(send);
}

interface Asked {
  /** The step that the card is about, which leads among the gravest. */
  first?: ToolCall | null;
  send?: SendPreview | null;
  scripts?: readonly OwnScript[];
}

/**
 * What a card asks first, in a sentence of the program's own: what the gravest of the steps changes, and how much there is
 * besides. Those that matter alike stand in the order in which they are done.
 */
export function plainQuestion(
  steps: readonly ToolCall[],
  language: UiLanguage,
  { first, send, scripts: earlier }: Asked = {},
): string {
  const acting = actingAmong(steps);
  const scripts = withScriptsIn(acting, earlier);
  const weigh = (step: ToolCall) => gravityOf(step, scripts) || (step === first ? -1 : 0);
  const ordered = acting.toSorted((one, other) => weigh(one) - weigh(other));
  const phrases = ordered.flatMap((step) => plainPhrases(step, scripts));
  const [lead = { text: 'go on as the agent says' } satisfies StepPhrase, ...more] = together(
    phrases.map(shortPhrase),
  );
  const [second, third] = send ? [] : more;
  const values = {
    step: sayInPlainSight(send ? shortPhrase(sendingPhrase(acting, send)) : lead, language),
    other: second ? sayInPlainSight(second, language) : '',
    count: String(more.length),
  };
  const both = second ? 'allow: {step}, and {other}' : 'allow: {step}';
  return upperFirst(sayStep({ text: third ? 'allow: {step}, and {count} more' : both, values }, language));
}

/** A name or a text in it is cut: the list has it whole. */
const shortPhrase = (phrase: StepPhrase): StepPhrase =>
  withValues(phrase, (value) => cutWithEllipsis(collapseSpaces(value), NAME_CHARS));

/** What becomes of several files alike is said once, with their names. Seven changes of one file are one to the person. */
function together(phrases: readonly StepPhrase[]): StepPhrase[] {
  const isOfFile = ({ values = {} }: StepPhrase) =>
    Object.keys(values).every((name) => !values[name] || name === 'path' || name === 'bin') &&
    Boolean(values.path);
  const alike = Map.groupBy(phrases, (phrase) => (isOfFile(phrase) ? phrase.text : JSON.stringify(phrase)));
  return [...alike.values()].flatMap(([first, ...others]) => {
    if (!first || !isOfFile(first)) return first ?? [];
    const names = [...new Set([first, ...others].map(({ values }) => toText(values?.path)))];
    let room = NAMES_CHARS;
    const shown = names.filter((name, at) => (room -= name.length) >= 0 || at === 0);
    const left = names.length - shown.length;
    return {
      ...first,
      values: { ...first.values, path: `${shown.join(', ')}${left > 0 ? ` (+${left})` : ''}` },
    };
  });
}

/** The same for the ear. Nobody says yes to what only the model has put into words, and nobody can listen to a command. */
export function spokenList(
  steps: readonly ToolCall[],
  language: UiLanguage,
  about: ListedSteps = {},
): string {
  const scripts = withScriptsIn(steps, about.scripts);
  const heard = (step: ToolCall) => {
    const plain = plainPhrases(step, scripts).map((phrase) => upperFirst(sayInPlainSight(phrase, language)));
    const [, ...details] = entryOf(step, language, scripts).split('\n   ');
    return COMMAND in step.args || plain.length > 1 ? plain : [...plain, ...details];
  };
  const entries = [...actingAmong(steps).flatMap(heard), ...moreOf(language, about)].map((entry) =>
    entry.replace(/^• /, '').replace(/\s*\n\s*/g, '. '),
  );
  const all = entries.join('. ').replace(/[\u2066-\u2069]/g, '');
  const told = cutText(all, SPOKEN_CHARS);
  const rest = told.length < all.length ? `… ${sayStep({ text: 'the rest is on the card' }, language)}` : '';
  return upperFirst(sayStep({ text: 'allow: {step}', values: { step: told + rest } }, language));
}
