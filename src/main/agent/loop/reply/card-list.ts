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
import { sendPreviewFor, stepsBeside } from '../../safety/send-preview.ts';
import { readCall, shellCallReadsOnly } from '../../safety/shell/command.ts';
import { risky } from '../../tools/guards.ts';
import { FILE_TEXT_CHARS, type OwnScript, scriptRunBy, withScriptsIn } from './own-scripts.ts';
import {
  changesOf,
  gravityOf,
  LIGHT,
  MESSAGE,
  READ,
  linesChanged,
  phraseOfChange,
  plainPhrases,
  sendPhrase,
} from './plain-words.ts';

const COMMAND = 'command';
/** How a command is run, which the command itself shows well enough. */
const HOW_IT_RUNS = wordSet('powershell seconds visible');
const LINES_IN_SIGHT = 8;
/** Of a name or a text in the card's first sentence. */
const NAME_CHARS = 80;
/** How many things it names. The list has them all. */
const MOST_NAMED = 3;
/** Where the model asks for a yes and gives no steps. */
const GOES_ON: StepPhrase = { text: 'go on as the agent says' };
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
  if (!at || Number.isNaN(at.getTime()))
    return /^~[\\/]/.test(value) || value.startsWith(homeFolder()) ? placeOf(value) : value;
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

/** What a text takes out of the file that it replaces, and puts in. Null where most of that file goes. */
function changedLines(text: string, change: FileChange, language: UiLanguage): string | null {
  const lines = linesChanged(text, change);
  if (!lines?.isPart) return null;
  const say = (phrase: StepPhrase) => sayStep(phrase, language);
  return [
    ...lines.out.map((text) => say({ text: 'taken out: {text}', values: { text } })),
    ...lines.into.map((text) => say({ text: 'put in: {text}', values: { text } })),
    say({ text: 'the rest stays as it is' }),
  ].join('\n');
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
  /** All sentences that stand above. */
  phrases: readonly StepPhrase[];
  changes: readonly FileChange[];
}

/** All that the entry's sentences leave out. */
function argumentLines(step: ToolCall, { phrases, changes }: Told, language: UiLanguage): string[] {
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
  const said = new Set(
    phrases.flatMap(({ values = {} }) =>
      Object.values(values).map((value) => inWords(toText(value), language)),
    ),
  );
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
    if (plain[name] === null) return [];
    if (plain[name]) return sayInPlainSight(plain[name], language);
    const shown = isOnPage ? value : withoutFormulas(value, args, language);
    const text = called?.(toText(value)) ?? (isOnPage ? written(value, language) : readable(shown, language));
    if (name === 'cwd' && COMMAND in args && isSaid(placeOf(toText(value)))) return [];
    if (!text || aims?.has(name) || placed?.has(name) || name === COMMAND || said.has(text)) return [];
    // The model's word for a button whose whole name stands there.
    if (name === 'text' && sends === 'presses' && toText(label).includes(text)) return [];
    const isSent = phrases[0]?.text === MESSAGE;
    if (name === 'action' && (isSent || saysAction(step) || loosens?.(args) || keeps?.(args).length))
      return [];
    const [change, ...others] = changes;
    // The entry itself says that the file there is replaced.
    if (change?.from && name === 'replace') return [];
    if (!change) return `${sayGiven(name, language)}: ${setIn(text)}`;
    const changed = writes && others.length === 0 ? changedLines(text, change, language) : null;
    const whole = changed ?? shortened(text);
    if (writes && isForExperts(change.path)) {
      const place = isPlaced ? '' : `${placeOf(change.path)}\n`;
      if (name === writes && Object.keys(args).some(isWritten)) return [];
      if (isWritten(name)) return sayInPlainSight(commandPhrase(place + whole, true), language);
    }
    return changed ? inPlainSight(changed).split('\n') : `${sayGiven(name, language)}: ${setIn(whole)}`;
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

/** What a step does, each thing by itself, and under the last what else is to be known of it. */
interface Entry {
  things: string[];
  lines: string[];
  /** Several changes of one file are one thing to the person. */
  isChange?: boolean;
  isCommand?: boolean;
}

function entryOf(
  step: ToolCall,
  language: UiLanguage,
  scripts: readonly OwnScript[],
  readings?: ListedSteps['readings'],
): Entry {
  const { tool, args } = step;
  const changes = changesOf(step);
  const isCommand = COMMAND in args;
  const phrases = plainPhrases(step, scripts, readings);
  const isKnown = isNamedStep(tool) || phrases[0]?.text !== stepPhrase(step).text;
  const say = (phrase: StepPhrase) => sayInPlainSight(phrase, language);
  const kept = factsOf(tool)?.keeps?.(args) ?? [];
  // How a list is called says nothing beside what becomes of it.
  const isOnlyList = kept.length > 0 && kept.every(({ byItself }) => !byItself);
  const command = commandPhrase(written(args.command, language), true);
  return {
    things: isKnown ? phrases.map((phrase) => upperFirst(say(phrase))) : [tool],
    lines: [
      ...(isCommand ? [say(command), ...scriptLines(step, scripts, language)] : []),
      ...(isOnlyList ? [] : argumentLines(step, { phrases, changes }, language)),
    ],
    isCommand,
    isChange: changes.length > 0 && !isCommand,
  };
}

export interface ListedSteps {
  /** A yes then also lets them take the person's mouse and keyboard. */
  useScreen?: boolean;
  /** Windows in which it also lets the rest of the run click. */
  clicksIn?: readonly string[];
  /** What the run has written itself in earlier steps. */
  scripts?: readonly OwnScript[];
  /** What a step comes to in a whole sentence, where its own facts do not tell. */
  readings?: ReadonlyMap<ToolCall, string>;
  /** The step that the card is about, which leads among the gravest. */
  first?: ToolCall | null;
}

/** The gravest first, and those that matter alike in the order in which they are done. */
function byGravity(steps: readonly ToolCall[], { scripts: earlier, first }: ListedSteps) {
  const acting = actingAmong(steps);
  const scripts = withScriptsIn(acting, earlier);
  const weigh = (step: ToolCall) => gravityOf(step, scripts) || (step === first ? -1 : 0);
  return { scripts, ordered: acting.toSorted((one, other) => weigh(one) - weigh(other)) };
}

function entriesOf(steps: readonly ToolCall[], language: UiLanguage, about: ListedSteps): Entry[] {
  const { scripts, ordered } = byGravity(steps, about);
  const entries = ordered.map((step) => entryOf(step, language, scripts, about.readings));
  const alike = Map.groupBy(entries, (entry) => (entry.isChange ? entry.things.join('\n') : entry));
  const merged = [...alike.values()].flatMap(([first, ...others]) =>
    first ? { ...first, lines: [first, ...others].flatMap(({ lines }) => lines) } : [],
  );
  const more = moreOf(language, about).map((thing) => ({ things: [thing], lines: [] }));
  return [...merged, ...more];
}

function moreOf(language: UiLanguage, { useScreen, clicksIn = [] }: ListedSteps): string[] {
  const more: StepPhrase[] = clicksIn.map((window) => ({
    text: 'click what else the task needs in the window {window}',
    values: { window },
  }));
  if (useScreen) more.push({ text: 'use your mouse and keyboard, once you pause typing' });
  return more.map((phrase) => upperFirst(sayInPlainSight(phrase, language)));
}

/** Empty for no steps. */
export function cardList(
  steps: readonly ToolCall[],
  language: UiLanguage = 'en',
  about: ListedSteps = {},
): string {
  const told = entriesOf(steps, language, about).flatMap(({ things, lines }) => [
    ...things.map((thing) => `• ${thing}`),
    ...lines.map((line) => `   ${line}`),
  ]);
  return told.length > 0 ? `${LISTED}\n\n${told.join('\n')}` : '';
}

/** The steps that change something, or need a yes. Looking needs none, but for what may hold passwords. */
function actingAmong(steps: readonly ToolCall[]): readonly ToolCall[] {
  const acting = steps.filter(({ tool, args }) =>
    isMcpTool(tool)
      ? risky(tool)
      : risky(tool, args) ||
        (!isObservation(tool) &&
          !factsOf(tool)?.looks?.(args) &&
          !(COMMAND in args && shellCallReadsOnly(args))),
  );
  return acting.length > 0 ? acting : steps;
}

/** Whether the one message that a card shows is all that happens, but for opening and filling in what it is sent with. */
export function isOnlyMessage(steps: readonly ToolCall[], send: SendPreview): boolean {
  const others = stepsBeside(steps, send).filter((step) => steps.includes(step));
  return others.every((step) => gravityOf(step, []) >= LIGHT && !sendPreviewFor([step]));
}

function sentenceOf(things: readonly string[], language: UiLanguage): StepPhrase {
  const list = (said: readonly string[]) => said.join(language === 'ar' ? '؛ ' : '; ');
  const left = things.length - MOST_NAMED;
  if (left > 1)
    return {
      text: 'allow: {step}, and {count} more things, which stand below',
      values: { step: list(things.slice(0, MOST_NAMED)), count: String(left) },
    };
  if (things.length < 2) return { text: 'allow: {step}', values: { step: list(things) } };
  return {
    text: 'allow: {step}, and {other}',
    values: { step: list(things.slice(0, -1)), other: things.at(-1) ?? '' },
  };
}

/** What happens after a yes, in one sentence of the program's own. */
export function plainQuestion(
  steps: readonly ToolCall[],
  language: UiLanguage,
  { send, ...about }: ListedSteps & { send?: SendPreview | null } = {},
): string {
  const { scripts, ordered } = byGravity(steps, about);
  const phrases = send
    ? [sendPhrase(send)]
    : ordered.flatMap((step) => plainPhrases(step, scripts, about.readings));
  const things = phrases.length > 0 ? together(phrases.map(shortPhrase)) : [GOES_ON];
  const said = things.map((phrase) => sayInPlainSight(phrase, language));
  if (phrases[0]?.text === READ)
    return sayStep(
      {
        text:
          things.length > 1 ? '{sentence} Allow this, and what else stands below?' : '{sentence} Allow this?',
        values: { sentence: said[0] ?? '' },
      },
      language,
    );
  return upperFirst(sayStep(sentenceOf(said, language), language));
}

/** A name or a text in it is cut: the list has it whole. */
const shortPhrase = (phrase: StepPhrase): StepPhrase =>
  phrase.text === READ
    ? phrase
    : withValues(phrase, (value) => cutWithEllipsis(collapseSpaces(value), NAME_CHARS));

/** Several messages are counted, with whom they reach. */
function messagesTogether(phrases: readonly StepPhrase[]): StepPhrase {
  const to = [...new Set(phrases.map(({ values }) => toText(values?.to)))].join(', ');
  return { text: 'send {count} messages to {to}', values: { count: String(phrases.length), to } };
}

/** What becomes of several files alike is said once, with their names. Seven changes of one file are one to the person. */
function together(phrases: readonly StepPhrase[]): StepPhrase[] {
  const isOfFile = ({ values = {} }: StepPhrase) =>
    Object.keys(values).every((name) => !values[name] || name === 'path' || name === 'bin') &&
    Boolean(values.path);
  const isMessage = ({ text }: StepPhrase) => text === MESSAGE;
  const alike = Map.groupBy(phrases, (phrase) =>
    isOfFile(phrase) || isMessage(phrase) ? phrase.text : JSON.stringify(phrase),
  );
  return [...alike.values()].flatMap(([first, ...others]) => {
    if (first && isMessage(first) && others.length > 0) return messagesTogether([first, ...others]);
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
  const entries = entriesOf(steps, language, about)
    .flatMap(({ things, lines, isCommand }) =>
      isCommand || things.length > 1 ? things : [...things, ...lines],
    )
    .map((entry) => entry.replace(/\s*\n\s*/g, '. ').replace(/\.$/, ''));
  const all = entries.join('. ').replace(/[\u2066-\u2069]/g, '');
  const told = cutText(all, SPOKEN_CHARS);
  const rest = told.length < all.length ? `… ${sayStep({ text: 'the rest is on the card' }, language)}` : '';
  return upperFirst(sayStep({ text: 'allow: {step}', values: { step: told + rest } }, language));
}
