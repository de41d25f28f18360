// What a card asks, in the program's own words and the user's language: one question, and below it what else there is to know.
// Several things are listed, each once.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { inPlainSight, type SendPreview } from '../../../../shared/agent/confirm-card.ts';
import { isMcpTool } from '../../../../shared/agent/safety/mcp-reach.ts';
import { sayGiven, sayStep, type StepPhrase } from '../../../../shared/agent/step-texts.ts';
import { type FileChange, factsOf } from '../../../../shared/agent/tool-facts.ts';
import { isRecord, toText } from '../../../../shared/basics/records.ts';
import { NOT_SHOWN } from '../../../../shared/credentials/secret-fields.ts';
import type { UiLanguage } from '../../../../shared/settings/settings.ts';
import { localeFor } from '../../../../shared/language/local-times.ts';
import { cutText, cutWithEllipsis } from '../../../../shared/text/cut.ts';
import { collapseSpaces, upperFirst } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { isInside } from '../../../core/files/inside-folder.ts';
import { homeFolder } from '../../../core/files/known-folders.ts';
import { isObservation } from '../../reasoning/goal/coverage.ts';
import { describeStep, isNamedStep } from '../../reasoning/reply/step-label.ts';
import { isForExperts } from '../../safety/expert-files.ts';
import { formulasIn, isFormula } from '../../safety/formulas.ts';
import { placeOf } from '../../safety/place-names.ts';
import { pressIn } from '../../safety/pressed-step.ts';
import { sendPreviewFor, stepsBeside } from '../../safety/send-preview.ts';
import { readCall, shellCallReadsOnly } from '../../safety/shell/command.ts';
import { risky } from '../../tools/guards.ts';
import { FILE_TEXT_CHARS, type OwnScript, scriptRunBy, withScriptsIn } from './own-scripts.ts';
import {
  changesOf,
  gravityOf,
  isUntold,
  LIGHT,
  MESSAGE,
  READ,
  linesChanged,
  phraseOfChange,
  plainPhrases,
  sendPhrase,
} from './plain-words.ts';

const COMMAND = 'command';
/** How a command is run, which says nothing to most people, and what a reader has made of it. */
const HOW_IT_RUNS = wordSet('powershell seconds visible acts told');
/** Of a name or a text in the question. What is longer stands whole below it. */
const NAME_CHARS = 160;
/** Of what is said around a press, and of each field that it sends along. */
const BESIDE_CHARS = 300;
/** Where the model asks for a yes and gives no steps. */
const GOES_ON: StepPhrase = { text: 'go on as the agent says' };
/** About twenty seconds of speech. */
const SPOKEN_CHARS = 300;
/** How a step finds what it types into or presses, which tells the person nothing. */
const AIMS = wordSet(`
  ref uid role selector tabId tab page submit x y pays what window leave does hints behind acts told chat typed combo usernameRef passwordRef`);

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
function withoutFormulas(value: unknown, language: UiLanguage): unknown {
  if (Array.isArray(value)) return value.map((inner) => withoutFormulas(inner, language));
  if (isRecord(value))
    return Object.fromEntries(
      Object.entries(value).map(([name, inner]) => [name, withoutFormulas(inner, language)]),
    );
  return isFormula(value) ? sayStep({ text: 'a formula' }, language) : value;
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

const shown = (phrase: StepPhrase, language: UiLanguage): StepPhrase =>
  withValues(phrase, (value, name) => setIn(name === COMMAND ? value : inWords(value, language)));

const sayInPlainSight = (phrase: StepPhrase, language: UiLanguage): string =>
  sayStep(shown(phrase, language), language);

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
  const { isPart = false, out = [], into = [] } = linesChanged(text, change) ?? {};
  if (!isPart || out.length + into.length === 0) return null;
  const told: StepPhrase[] =
    out.length === into.length
      ? out.map((before, at) => ({
          text: '“{before}” becomes “{after}”',
          values: { before, after: into[at] ?? '' },
        }))
      : [
          ...out.map((text): StepPhrase => ({ text: 'taken out: “{text}”', values: { text } })),
          ...into.map((text): StepPhrase => ({ text: 'put in: “{text}”', values: { text } })),
        ];
  return told.map((phrase) => sayStep(phrase, language)).join('\n');
}

const isWritten = (name: string) => /^(?:text|markdown|content)$/.test(name);

interface Told {
  /** All sentences that stand above. */
  phrases: readonly StepPhrase[];
  changes: readonly FileChange[];
}

const isOnPage = (tool: string) => {
  const { sends, signsIn } = factsOf(tool) ?? {};
  return sends === 'types' || sends === 'presses' || Boolean(signsIn);
};

/** What a step is given, by the names that a card has for it. */
function entriesOf({ tool, args }: ToolCall): [name: string, value: unknown][] {
  if (!factsOf(tool)?.pressed) return Object.entries(args);
  const { label, fills, beside, site, ...given } = args;
  if (args.does === 'tells') {
    const filled = isRecord(args.values) ? args.values : { [toText(label)]: NOT_SHOWN };
    const lines = Object.entries(filled).map(([name, value]) => `${name}: ${toText(value)}`);
    return Object.entries({ fills: lines.join('\n'), site });
  }
  const around = cutWithEllipsis(toText(beside).replace(/\s*\n\s*/g, '\n'), BESIDE_CHARS);
  const filled = toText(fills)
    .split('\n')
    .map((line) => cutWithEllipsis(line, BESIDE_CHARS));
  return Object.entries({ ...given, presses: label, fills: filled.join('\n'), site, beside: around });
}

/** Whether that only says how a step goes about it. */
function isAim({ tool, args }: ToolCall, name: string): boolean {
  if (COMMAND in args) return name === COMMAND || HOW_IT_RUNS.has(name);
  return (isOnPage(tool) || pressIn(tool, args) !== null) && AIMS.has(name);
}

const namesPlaces = (step: ToolCall, changes: readonly FileChange[]) =>
  changes.length > 0 && changes.every((change) => phraseOfChange(step, change).values?.path);

/** Whether the sentences above say what a step is given under that name, which reads `text`. */
function isSaidAbove(
  step: ToolCall,
  [name, text]: [name: string, text: string],
  { phrases, changes }: Told,
  language: UiLanguage,
): boolean {
  const { tool, args } = step;
  const { sends, paths, loosens, keeps } = factsOf(tool) ?? {};
  const values = phrases.flatMap((phrase) => Object.entries(phrase.values ?? {}));
  if (values.some(([, value]) => inWords(toText(value), language) === text)) return true;
  if (Array.isArray(paths) && paths.includes(name) && namesPlaces(step, changes)) return true;
  switch (name) {
    case 'cwd': {
      // A command says where it runs, unless that is where the person's own folders lie.
      const folder = placeOf(toText(args.cwd));
      const isNamed = ([of, value]: [string, unknown]) => of !== COMMAND && isInside(folder, toText(value));
      return COMMAND in args && (folder === homeFolder() || values.some(isNamed));
    }
    case 'text':
      // The model's word for a button whose whole name stands there.
      return sends === 'presses' && toText(args.label).includes(text);
    case 'action':
      return (
        phrases[0]?.text === MESSAGE || saysAction(step) || Boolean(loosens?.(args) ?? keeps?.(args).length)
      );
    case 'replace':
      return Boolean(changes[0]?.from);
    default:
      return false;
  }
}

/** One thing that a step is given. Of the text of a file, what that changes there. */
function entryLines(
  step: ToolCall,
  [name, text]: [name: string, text: string],
  changes: readonly FileChange[],
  language: UiLanguage,
): string[] {
  const [change, ...others] = changes;
  const line = (called: string, value: string) => [`${sayGiven(called, language)}: ${setIn(value)}`];
  if (!change) return line(name, text);
  const { writes } = factsOf(step.tool) ?? {};
  const changed = writes && others.length === 0 ? changedLines(text, change, language) : null;
  const whole = changed ?? shortened(text);
  if (writes && isForExperts(change.path)) {
    const place = namesPlaces(step, changes) ? '' : `${placeOf(change.path)}\n`;
    if (name === writes && Object.keys(step.args).some(isWritten)) return [];
    if (isWritten(name)) return [forExperts(place + whole, language)];
  }
  return changed ? inPlainSight(changed).split('\n') : line(isWritten(name) ? 'contents' : name, whole);
}

/** All that the entry's sentences leave out. */
function argumentLines(step: ToolCall, told: Told, language: UiLanguage): string[] {
  const { tool, args } = step;
  const { called, inPlainWords } = factsOf(tool) ?? {};
  const plain = { ...inPlainWords?.(args) };
  const above = told.phrases.map((phrase) => sayInPlainSight(phrase, language)).join('\n');
  const lines = entriesOf(step).flatMap(([name, value]) => {
    const inWords = plain[name] && sayInPlainSight(plain[name], language);
    if (inWords) return above.includes(inWords) ? [] : inWords;
    if (plain[name] === null || isAim(step, name)) return [];
    const text =
      called?.(toText(value)) ??
      (isOnPage(tool) ? written(value, language) : readable(withoutFormulas(value, language), language));
    if (!text || isSaidAbove(step, [name, text], told, language)) return [];
    return entryLines(step, [name, text], told.changes, language);
  });
  const formulas = isOnPage(tool) ? [] : formulasIn(args);
  return formulas.length > 0 ? [...lines, forExperts(shortened(formulas.join('\n')), language)] : lines;
}

/** What only somebody who programs reads, marked as theirs. */
const forExperts = (command: string, language: UiLanguage) =>
  sayInPlainSight({ text: 'for experts: {command}', values: { command } }, language);

/** The command, where the sentences above cannot tell all that it does, and the script of an earlier step that it runs. */
function commandLines(
  { tool, args }: ToolCall,
  scripts: readonly OwnScript[],
  language: UiLanguage,
): string[] {
  const acts = readCall(args);
  if (!isMcpTool(tool) && !acts.some(isUntold)) return [];
  const run = acts.flatMap((act) => scriptRunBy(act, toText(args.command), scripts) ?? []);
  const texts = run.flatMap(({ path, text, isOnCard }) =>
    isOnCard ? [] : `${placeOf(path)}\n${shortened(text)}`,
  );
  return [...new Set([written(args.command, language), ...texts])].map((text) => forExperts(text, language));
}

/** One thing that a yes lets happen, and what else there is to know of it. */
interface Thing {
  phrase: StepPhrase;
  lines: readonly string[];
  /** Nobody can listen to one. */
  isCommand?: boolean;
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
  /** The message that the card shows by itself. */
  send?: SendPreview | null;
}

/** What a step does, each thing by itself. What else it says stands under the last. */
function thingsOf(
  step: ToolCall,
  scripts: readonly OwnScript[],
  language: UiLanguage,
  readings?: ListedSteps['readings'],
): Thing[] {
  const isCommand = COMMAND in step.args;
  const phrases = plainPhrases(step, scripts, readings);
  const kept = factsOf(step.tool)?.keeps?.(step.args) ?? [];
  // How a list is called says nothing beside what becomes of it.
  const isOnlyList = kept.length > 0 && kept.every(({ byItself }) => !byItself);
  const lines = [
    ...(isCommand ? commandLines(step, scripts, language) : []),
    ...(isOnlyList ? [] : argumentLines(step, { phrases, changes: changesOf(step) }, language)),
  ];
  const [first, ...others] = phrases;
  // One sentence for the whole step, and below it what the program itself knows of it.
  if (first?.text === READ) {
    const known = others.map((phrase) => upperFirst(sayInPlainSight(phrase, language)));
    return [{ phrase: first, lines: [...known, ...lines], isCommand }];
  }
  return phrases.map((phrase, at) => ({ phrase, lines: phrases[at + 1] ? [] : lines, isCommand }));
}

/** What becomes of several files alike is one thing, and so are several changes of one file. */
function together(things: readonly Thing[]): Thing[] {
  const isOfFile = ({ values = {} }: StepPhrase) =>
    Boolean(values.path) &&
    Object.keys(values).every((name) => !values[name] || name === 'path' || name === 'bin');
  const alike = Map.groupBy(things, ({ phrase }) =>
    isOfFile(phrase) ? phrase.text : JSON.stringify(phrase),
  );
  return [...alike.values()].flatMap((group) => {
    const [first] = group;
    // Two messages to the same person are two.
    if (!first || (!isOfFile(first.phrase) && group.some(({ lines }) => lines.length > 0))) return group;
    const path = [...new Set(group.map(({ phrase }) => toText(phrase.values?.path)))].join(', ');
    const phrase = { ...first.phrase, values: { ...first.phrase.values, ...(path && { path }) } };
    return { ...first, phrase, lines: group.flatMap(({ lines }) => lines) };
  });
}

/** It changes something, or needs a yes. Looking needs none, but for what may hold passwords. */
function acts({ tool, args }: ToolCall): boolean {
  if (isMcpTool(tool)) return risky(tool);
  const looks =
    isObservation(tool) ||
    factsOf(tool)?.looks?.(args) === true ||
    (COMMAND in args &&
      (shellCallReadsOnly(args) || (args.acts === null && changesOf({ tool, args }).length === 0)));
  return risky(tool, args) || !looks;
}

/** The gravest first, and those that matter alike in the order in which they are done. */
function allThings(steps: readonly ToolCall[], language: UiLanguage, about: ListedSteps): Thing[] {
  // What is filled in stands under the press that sends it.
  const isSent = ({ tool, args }: ToolCall) =>
    factsOf(tool)?.sends === 'types' && !risky(tool, args) && steps.some((step) => step.args.fills);
  const changing = steps.filter((step) => acts(step) && !isSent(step));
  const acting = changing.length > 0 || about.send ? changing : steps;
  const scripts = withScriptsIn(acting, about.scripts);
  const weigh = (step: ToolCall) => gravityOf(step, scripts) || (step === about.first ? -1 : 0);
  const ordered = acting.toSorted((one, other) => weigh(one) - weigh(other));
  return together(ordered.flatMap((step) => thingsOf(step, scripts, language, about.readings)));
}

/** Whether the one message that a card shows is all that happens, but for opening and filling in what it is sent with. */
export function isOnlyMessage(steps: readonly ToolCall[], send: SendPreview): boolean {
  const others = stepsBeside(steps, send).filter((step) => steps.includes(step));
  return others.every((step) => gravityOf(step, []) >= LIGHT && !sendPreviewFor([step]));
}

/** A name or a text in it is cut: what is longer stands whole below. */
const shortPhrase = (phrase: StepPhrase): StepPhrase =>
  phrase.text === READ
    ? phrase
    : withValues(phrase, (value) => cutWithEllipsis(collapseSpaces(value), NAME_CHARS));

function moreOf(
  steps: readonly ToolCall[],
  language: UiLanguage,
  { useScreen, clicksIn = [] }: ListedSteps,
): string[] {
  const more: StepPhrase[] = clicksIn.map((window) => ({
    text: 'click what else the task needs in the window {window}',
    values: { window },
  }));
  if (
    steps.some(({ tool, args }) =>
      factsOf(tool)
        ?.keeps?.(args)
        .some(({ byItself }) => byItself),
    )
  )
    more.push({ text: 'You are asked again before it pays for anything.' });
  if (useScreen) more.push({ text: 'Your mouse and keyboard are used for this, once you pause typing.' });
  return more.map((phrase) => upperFirst(sayInPlainSight(phrase, language)));
}

export interface CardWords {
  /** What happens after a yes, as a person would ask it. */
  question: StepPhrase;
  /** What else there is to know, or each of several things. Empty where the question says it all. */
  list: string;
  /** The same for the ear. */
  spoken: string;
}

const asking = (phrase: StepPhrase): StepPhrase =>
  phrase.text === READ
    ? { text: '{sentence} Allow this?', values: phrase.values }
    : { text: '{step}?', values: { step: phrase } };

/** The message that the card shows by itself, with what that leaves out, such as copies and files. */
function messageThing(send: SendPreview, steps: readonly ToolCall[], language: UiLanguage): Thing {
  const leftOut = stepsBeside(steps, send).filter((step) => !steps.includes(step));
  const lines = leftOut.flatMap((step) => argumentLines(step, { phrases: [], changes: [] }, language));
  const site = toText(steps.find(({ args }) => args.site)?.args.site);
  return { phrase: sendPhrase(send, site), lines };
}

/** Nobody says yes to what only the model has put into words. */
export function cardWords(
  steps: readonly ToolCall[],
  language: UiLanguage = 'en',
  about: ListedSteps = {},
): CardWords {
  const { send } = about;
  const beside = send ? stepsBeside(steps, send).filter((step) => steps.includes(step)) : steps;
  const things = allThings(beside, language, about);
  const [first = { phrase: GOES_ON, lines: [] }, ...others] = things;
  const one = send ? messageThing(send, steps, language) : others.length === 0 ? first : null;
  const listed = one === first ? [] : things;
  const asked: StepPhrase = one?.phrase ?? { text: 'do all of this' };

  const say = (phrase: StepPhrase) => upperFirst(sayInPlainSight(phrase, language));
  const question = asking(shown(shortPhrase(asked), language));
  const isCut = say(shortPhrase(asked)) !== collapseSpaces(say(asked));
  const under = [...(isCut ? [say(asked)] : []), ...(one?.lines ?? [])];
  const more = moreOf(steps, language, about);
  const heard = [
    upperFirst(sayStep(question, language)),
    ...(one?.isCommand ? [] : under),
    ...listed.flatMap(({ phrase, lines, isCommand }) => [say(phrase), ...(isCommand ? [] : lines)]),
    ...more,
  ];
  return {
    question,
    list: [
      ...under,
      ...listed.flatMap(({ phrase, lines }) => [`• ${say(phrase)}`, ...lines.map((line) => `   ${line}`)]),
      ...more,
    ].join('\n'),
    spoken: forTheEar(heard, language),
  };
}

function forTheEar(sentences: readonly string[], language: UiLanguage): string {
  const all = sentences
    .map((sentence) => sentence.replace(/\s*\n\s*/g, '. ').replace(/(?<![.?؟!])$/, '.'))
    .join(' ')
    .replace(/[\u2066-\u2069]/g, '');
  const told = cutText(all, SPOKEN_CHARS);
  return told.length < all.length
    ? `${told}… ${sayStep({ text: 'the rest is on the card' }, language)}`
    : all;
}
