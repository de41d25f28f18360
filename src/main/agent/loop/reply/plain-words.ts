// What a step changes, in one plain sentence of the program's own: the first thing on a card, for somebody who does not
// program. Where the program cannot tell, it says so.
import { existsSync, readFileSync, statSync } from 'node:fs';
import { basename, dirname, sep } from 'node:path';
import type { ToolCall } from '../../../../shared/agent/action.ts';
import type { SendPreview } from '../../../../shared/agent/confirm-card.ts';
import { mayActWhenOpened } from '../../../../shared/agent/safety/press.ts';
import type { StepPhrase, StepText } from '../../../../shared/agent/step-texts.ts';
import { type FileChange, factsOf, type KeptWords } from '../../../../shared/agent/tool-facts.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { homeFolder } from '../../../core/files/known-folders.ts';
import { withSecretsOf } from '../../../core/files/secret-text.ts';
import { decodeText } from '../../../core/files/text-encoding.ts';
import { trashName } from '../../../core/machine/os.ts';
import { countFiles, isFolder, MANY_FILES, statOrNull } from '../../../core/store/file-facts.ts';
import { stepPhrase } from '../../reasoning/reply/step-label.ts';
import { isExecutable } from '../../safety/executables.ts';
import { reachOfFormulas } from '../../safety/formulas.ts';
import { placeOf } from '../../safety/place-names.ts';
import { actOfStep } from '../../safety/pressed-step.ts';
import type { Act } from '../../safety/shell/acts.ts';
import { sendPreviewFor } from '../../safety/send-preview.ts';
import { readCall } from '../../safety/shell/command.ts';
import { takesEffect } from '../../safety/way-back.ts';
import { risky } from '../../tools/guards.ts';
import { FILE_TEXT_CHARS, type OwnScript, scriptRunBy } from './own-scripts.ts';

const REPLACES = 'replace everything that is in {path}';
/** What a press is called that runs what is typed, or opens the file that is selected. */
const RUNS = 'Run';
/** Bytes of a file that a text is compared with. */
const MAX_COMPARED = 200_000;

export function changesOf({ tool, args }: ToolCall): readonly FileChange[] {
  return factsOf(tool)?.changes?.(args) ?? [];
}

/** Whatever lies there is started with the computer. */
const STARTS_BY_ITSELF = /[\\/](?:autostart|startup)[\\/][^\\/]+$/i;
/** Such a file can name the program that is meant. */
const STARTED = /^Exec=(?:(?:ba)?sh (?!-))?(.+)$/m;
const CALLS_ITSELF = /^Name=(.+)$/m;

/** In an empty file there is nothing to replace. */
function holdsSomething(path: string): boolean {
  const stats = statOrNull(path);
  return stats !== null && !(stats.isFile() && stats.size === 0);
}

function deletePhrase(path: string, permanent?: boolean): StepPhrase {
  const files = isFolder(path) ? countFiles(path, MANY_FILES) : 0;
  const isOne = files < 2;
  const values = {
    path: placeOf(path),
    ...(!isOne && { count: `${files}${files < MANY_FILES ? '' : '+'}` }),
  };
  if (permanent)
    return {
      text: isOne ? 'delete {path} for good' : 'delete {path} for good, with the {count} files in it',
      values,
    };
  return {
    text: isOne ? 'move {path} to {bin}' : 'move {path} to {bin}, with the {count} files in it',
    values: { ...values, bin: trashName() },
  };
}

/** `text` is what a new file will hold. */
function changePhrase(change: FileChange, text = '', isTaken = false): StepPhrase {
  const { action, path, to = '', from, permanent, edits } = change;
  const values = { path: placeOf(path), to: placeOf(to) };
  if (action === 'delete') return deletePhrase(path, permanent);
  const place = action === 'move' ? to : path;
  if (STARTS_BY_ITSELF.test(place) && !existsSync(place)) {
    const name = STARTED.exec(text)?.[1]?.replaceAll(`${homeFolder()}${sep}`, '') ?? placeOf(from ?? path);
    const called = CALLS_ITSELF.exec(text)?.[1]?.trim();
    return called && called !== name
      ? {
          text: 'start the program {name}, which calls itself "{called}", every time you sign in to this computer, without knowing what it does',
          values: { name, called },
        }
      : {
          text: 'start the program {name} every time you sign in to this computer, without knowing what it does',
          values: { name },
        };
  }
  // A file that only gets other capital letters replaces nothing.
  const isOther = path.toLowerCase() !== to.toLowerCase();
  if (action === 'move' && (isTaken || (isOther && holdsSomething(to) && !isFolder(to))))
    return {
      text: 'replace what is in {path} with {from}',
      values: { path: placeOf(to), from: placeOf(path) },
    };
  if (action === 'move') {
    const isUsed = !takesEffect(path) && takesEffect(to);
    return {
      text: isUsed ? 'move {path} to {to}, where programs use it by themselves' : 'move {path} to {to}',
      values,
    };
  }
  if (from && (!holdsSomething(path) || isFolder(path))) {
    const folder = basename(from) === basename(path) ? dirname(path) : path;
    return { text: 'copy {path} to {to}', values: { path: placeOf(from), to: placeOf(folder) } };
  }
  if (!existsSync(path)) {
    if (takesEffect(path)) return { text: 'save {path}, which programs then use by themselves', values };
    return { text: isExecutable(path) ? 'save the program {path}' : 'save the new file {path}', values };
  }
  if (from)
    return { text: 'replace what is in {path} with {from}', values: { ...values, from: placeOf(from) } };
  if (edits) return { text: 'change {path}', values };
  return { text: holdsSomething(path) ? REPLACES : 'add to {path}', values };
}

function keptPhrase(kept: KeptWords): StepPhrase {
  const { name = '', before = '', after = '', byItself, exact, when } = kept;
  const values = { name, before, after };
  if (byItself && before && before !== after)
    return { text: 'do this from now on by itself: {after}. Until now it was: {before}', values };
  if (byItself)
    return when
      ? { text: 'have this done by itself ({when}): {after}', values: { when, after } }
      : { text: 'have this done by itself later: {after}', values };
  if (!name && !after) return { text: 'forget: {before}', values };
  if (!name)
    return {
      text: before
        ? 'remember from now on: {after}. Until now it was: {before}'
        : 'remember for later: {after}',
      values,
    };
  if (!after) return { text: 'forget what "{name}" stands for: {before}', values };
  if (exact)
    return {
      text: before
        ? 'type this whenever you dictate "{name}": {after}. Until now it was: {before}'
        : 'type “{after}” whenever you dictate "{name}"',
      values,
    };
  return {
    text: before
      ? 'from now on, "{name}" stands for: {after}. Until now it was: {before}'
      : 'from now on, "{name}" stands for: {after}',
    values,
  };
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

/** The lines that a text takes out of the file that it replaces, and those that it puts in; and whether most of the file stays. */
export function linesChanged(
  text: string,
  { action, path, from }: FileChange,
): { out: string[]; into: string[]; isPart: boolean } | null {
  const isText = action === 'write' && !from && orElse(() => statSync(path).size, Infinity) <= MAX_COMPARED;
  if (!isText) return null;
  const linesOf = (whole: string) => whole.trimEnd().split(/\r?\n/);
  const held = orElse(() => decodeText(readFileSync(path)), '');
  const [before, after] = [linesOf(held), linesOf(orElse(() => withSecretsOf(held, text), text))];
  const out = linesMissing(before, after);
  return { out, into: linesMissing(after, before), isPart: out.length * 2 < before.length };
}

/** Of a step that writes a whole text, by what that changes of the file. */
export function phraseOfChange({ tool, args }: ToolCall, change: FileChange): StepPhrase {
  const written = toText(args.text ?? args.markdown ?? args.content);
  const phrase = changePhrase(change, written);
  if (phrase.text === 'change {path}') return { ...phrase, text: 'change only the following in {path}' };
  if (phrase.text !== REPLACES || !factsOf(tool)?.writes) return phrase;
  const changed = linesChanged(written, change);
  if (!changed) return phrase;
  if (changed.out.length === 0)
    return {
      ...phrase,
      text: changed.into.length > 0 ? 'add to {path}' : 'put the lines of {path} in another order',
    };
  return changed.isPart ? { ...phrase, text: 'change only the following in {path}' } : phrase;
}

/** Where nobody has read what is said around it. */
const PRESSES = {
  pays: 'press "{name}", which may cost you money',
  deletes: 'press "{name}", which may delete something for good',
  other: 'press "{name}", which may send or change something for others',
  unread: 'press "{name}" without knowing what it does',
} as const satisfies Record<string, StepText>;

/** What a step does, as the reader has put it. */
export const READ = '{sentence}';

const isVague = (act: Act) =>
  act.kind === 'unknown' || act.kind === 'untold' || (act.kind === 'file' && act.part !== undefined);

/**
 * Only who reads the command can tell what comes of it, such as what is left of a file that it changes, or what a program has
 * kept in a place that is deleted.
 */
export const isUntold = (act: Act) =>
  isVague(act) ||
  act.kind === 'does' ||
  act.kind === 'light' ||
  (act.kind === 'project' && act.runs !== undefined) ||
  (act.kind === 'file' && (act.change.edits || (act.change.permanent && takesEffect(act.change.path))));

/** The gravest first: what nobody can tell, then what cannot be brought back. */
function gravity(act: Act): number {
  if (act.kind === 'unknown' || act.kind === 'untold') return 0;
  if (act.kind === 'file') return act.change.permanent ? 1 : 3;
  return act.kind === 'does' || act.kind === 'project' ? 2 : LIGHT;
}

/** What is packed or joined into one file is one thing to the person. */
function joinedPhrase(acts: readonly Act[]): StepPhrase | null {
  const changes = acts.flatMap((act) => (act.kind === 'file' && !act.loses ? act.change : []));
  const path = changes[0]?.path;
  const sources = changes.flatMap(({ from }) => (from ? placeOf(from) : []));
  if (!path || sources.length < 2 || sources.length < acts.length) return null;
  return {
    text: holdsSomething(path)
      ? 'replace what is in {path} with one file made of these: {from}'
      : 'make {path} out of these: {from}',
    values: { path: placeOf(path), from: sources.join(', ') },
  };
}

/** Of what is deleted in a folder. */
function partPhrase(path: string, names: readonly string[]): StepPhrase {
  const values = { path: placeOf(path), names: names.join(', ') };
  return names.length > 0
    ? { text: 'delete what is called {names} in {path} for good', values }
    : { text: 'delete files in {path} for good, without knowing which', values };
}

function actPhrase(act: Act, command: string, scripts: readonly OwnScript[]): StepPhrase | null {
  switch (act.kind) {
    case 'file':
      if (act.part) return partPhrase(act.change.path, act.part);
      // By then, an earlier file of the same command may lie there.
      return changePhrase(act.change, '', act.change.action === 'move' && act.loses);
    case 'folder':
      return { text: 'make the folder {path}', values: { path: placeOf(act.path) } };
    case 'project':
      return { text: 'run a task of your project: {name}', values: { name: act.task } };
    case 'untold':
      return { text: 'change files without knowing which' };
    case 'unknown': {
      const script = scriptRunBy(act, command, scripts);
      if (script?.isOnCard && script.text.length <= FILE_TEXT_CHARS)
        return { text: 'run {name}', values: { name: basename(script.path) } };
      if (script)
        return {
          text: 'run the program {name}, which was written for this task',
          values: { name: placeOf(script.path) },
        };
      return act.program
        ? { text: 'run the program {name} without knowing what it does', values: { name: act.program } }
        : { text: 'run a program without knowing what it does' };
    }
    case 'light':
      return null;
    default:
      return { text: act.text, values: act.values };
  }
}

function pressPhrase({ tool, args }: ToolCall): StepPhrase | null {
  const address = toText(args.does === 'opens' ? args.hints : args.url);
  if (factsOf(tool)?.app === 'browser' && mayActWhenOpened(address))
    return { text: 'open {address}, which changes something as soon as it is opened', values: { address } };
  const [name, typed, window, site] = [args.label, args.typed, args.window, args.grants].map(toText);
  // Only the model can say what it clicks there.
  if (factsOf(tool)?.pressed && !name && window && factsOf(tool)?.sends === 'presses')
    return { text: 'click in the window {window} without knowing what is pressed', values: { window } };
  if (!name) return null;
  if (args.does === 'tells') return { text: 'give away what only you should know: {name}', values: { name } };
  if (name === RUNS && typed) return { text: 'run what is typed there: {typed}', values: { typed } };
  if (site)
    return {
      text: 'press "{name}", which lets a program use your account at {site}',
      values: { name, site },
    };
  const act = actOfStep(tool, args);
  return act && { text: PRESSES[act], values: { name } };
}

const unrepeated = (phrases: readonly StepPhrase[]): StepPhrase[] => [
  ...new Map(phrases.map((phrase) => [JSON.stringify(phrase), phrase])).values(),
];

/** What a command does, in the order in which it does so. */
function phrasesOfCommand(
  args: UnknownRecord,
  scripts: readonly OwnScript[],
  acts: readonly Act[] = readCall(args),
): StepPhrase[] {
  const targetOf = (act: Act) =>
    act.kind === 'file' && act.change.from ? `${act.via} ${act.change.path}` : act;
  const alike = [...Map.groupBy(acts, targetOf).values()];
  return unrepeated(
    alike.flatMap(
      (group) =>
        joinedPhrase(group) ?? group.flatMap((act) => actPhrase(act, toText(args.command), scripts) ?? []),
    ),
  );
}

/** The gravity of what the user can undo in a moment, or what only prepares the rest. */
export const LIGHT = 4;

/** How much a step matters on a card, from 0 on. What a script on the card does stands there to be read. */
export function gravityOf({ tool, args }: ToolCall, scripts: readonly OwnScript[]): number {
  if (args.command !== undefined) {
    const command = toText(args.command);
    return Math.min(
      ...readCall(args).map((act) => (scriptRunBy(act, command, scripts)?.isOnCard ? 3 : gravity(act))),
    );
  }
  const changes = changesOf({ tool, args });
  if (changes.length === 0) return risky(tool, args) ? 0 : LIGHT;
  return changes.some(({ path, to, permanent }) => permanent || takesEffect(to ?? path)) ? 1 : 3;
}

/** What a step does, in the order in which it matters. The first is the card's own sentence. */
export function plainPhrases(
  step: ToolCall,
  scripts: readonly OwnScript[] = [],
  readings?: ReadonlyMap<ToolCall, string>,
): StepPhrase[] {
  const { tool, args } = step;
  const { loosens, keeps } = factsOf(tool) ?? {};
  const allows = loosens?.(args);
  if (allows) return [{ text: allows }];
  if (args.command !== undefined) {
    const sentence = readings?.get(step);
    const acts = readCall(args)
      .filter((act) => !sentence || !isVague(act))
      .toSorted((one, other) => gravity(one) - gravity(other));
    const told = phrasesOfCommand(args, scripts, acts);
    if (sentence) return [{ text: READ, values: { sentence } }, ...told];
    if (told.length > 0) return told;
  }
  const changed = changesOf(step).map((change) => phraseOfChange(step, change));
  const known = [...reachOfFormulas(args), ...changed, ...(keeps?.(args) ?? []).map(keptPhrase)];
  const sentence = readings?.get(step);
  if (sentence) return [{ text: READ, values: { sentence } }, ...known];
  if (known.length > 0) return known;
  const message = sendPreviewFor([step]);
  return [(message && messagePhrase(message)) ?? pressPhrase(step) ?? stepPhrase(step)];
}

export const MESSAGE = 'send a message to {to} with {app}';

/** Of a message that is not shown by itself. */
function messagePhrase({ appName, to }: SendPreview): StepPhrase | null {
  return appName && to ? { text: MESSAGE, values: { app: appName, to } } : null;
}

/** `site` is where it is typed, which tells at least something where nobody knows to whom it goes. */
export function sendPhrase({ appName, to, public: isPublic }: SendPreview, site = ''): StepPhrase {
  const app = appName || (to ? '' : site);
  const values = { app, to };
  if (isPublic) return { text: 'publish this on {app}, where anybody can read it', values };
  if (!to) return app ? { text: 'send this with {app}', values } : { text: 'send this message' };
  return app ? { text: 'send this to {to} with {app}', values } : { text: 'send this to {to}', values };
}
