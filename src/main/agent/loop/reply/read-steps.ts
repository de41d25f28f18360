// What becomes of the commands and presses on a card, where the program's own facts do not tell.
import { readFileSync, statSync } from 'node:fs';
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { type NamedPress, UNREAD } from '../../../../shared/agent/safety/press.ts';
import { factsOf } from '../../../../shared/agent/tool-facts.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { toText, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { mayBeShown } from '../../../core/files/guard.ts';
import { isNetworkPath } from '../../../core/files/normalise-path.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { beginningOf } from '../../../core/files/secret-text.ts';
import { decodeText } from '../../../core/files/text-encoding.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { disksOf } from '../../../core/machine/owner.ts';
import { statOrNull } from '../../../core/store/file-facts.ts';
import { isExecutable } from '../../safety/executables.ts';
import { placeOf } from '../../safety/place-names.ts';
import { takesEffect } from '../../safety/way-back.ts';
import { risky } from '../../tools/guards.ts';
import { actOfStep, pressIn } from '../../safety/pressed-step.ts';
import { type Deed, MOST_CHARS, type Reading } from '../../safety/reader.ts';
import type { Act } from '../../safety/shell/acts.ts';
import { linesOfCall, readCall } from '../../safety/shell/command.ts';
import { effectPlace } from '../../safety/shell/effect-place.ts';
import { LOOKERS } from '../../safety/shell/table/everywhere.ts';
import type { RunSession } from '../session.ts';
import { readDeed } from './ask-reader.ts';
import { type OwnScript, scriptRunBy, withScriptsIn } from './own-scripts.ts';
import { isUntold } from './plain-words.ts';

const linesIn = (text = '') => text.split('\n').filter(Boolean);

/** Under which name the model reads what is pressed, opened or told. */
const DEEDS = { opens: 'opens', tells: 'tells', looks: 'press', chooses: 'press' } as const;

/** A press as the page or the window has named it, with the place where it is made and what stands typed there. */
export function deedOf(
  { label, does = 'chooses', hints = '', fills, beside }: NamedPress,
  { site, behind, window, typed, allowed }: UnknownRecord,
): Deed {
  const page = [site, behind].map(toText).join('\n').trim();
  const plain = { page, window: toText(window), typed: toText(typed), code: hints };
  return {
    [DEEDS[does]]: does === 'opens' ? hints : label,
    ...(does !== 'opens' && Object.fromEntries(Object.entries(plain).filter(([, value]) => value))),
    ...(beside && { around: linesIn(beside) }),
    // In one order, whether they are filled in by now or will be: the same press is read once.
    ...(fills && { fields: linesIn(fills).toSorted() }),
    ...(toText(allowed) && { allowed: linesIn(toText(allowed)) }),
  };
}

/** The text of a script, whoever wrote it. Other programs have none. */
function scriptAt(path: string): string[] {
  const bytes = orElse(() => (statSync(path).size <= MOST_CHARS ? readFileSync(path) : null), null);
  return bytes && !bytes.includes(0) ? [decodeText(bytes)] : [];
}

/** Each by itself, as a script between quotes has quotes of its own. */
const WORDS = [/"[^"]+"/g, /'[^']+'/g, /[^\s"'|;<>&()=@,]+/g];

/** To a few programs, and to a script that only reads, a file is never more than data. */
const mayGoByFiles = (act: Act) =>
  act.kind === 'unknown' && (act.program ? !LOOKERS.has(act.program) : !act.isReadable);

/**
 * The files that a command names and that are there, since it may replace them. Where it may also go by what they say, each is
 * given with its text, and of one that is too long to be read, as much as shows that.
 */
function filesNamed(command: readonly string[], cwd: unknown, withTexts: boolean): string[] {
  const folder = resolvePath(toText(cwd)) || process.cwd();
  const words = command.flatMap((line) => WORDS.flatMap((word) => line.match(word) ?? []));
  const names = words.map((word) => word.replace(/^["']|["']$/g, ''));
  // Windows also starts "clean.cmd" by the name "clean".
  const endings = isWindows() ? ['', '.bat', '.cmd'] : [''];
  const paths = names.flatMap((name) =>
    endings.flatMap((ending) => effectPlace(name + ending, folder) ?? []),
  );
  return [...new Set(paths)].flatMap((path) => {
    // Windows would sign in to another computer to find out.
    if (isNetworkPath(path) || !statOrNull(path)?.isFile() || !mayBeShown(path)) return [];
    const text = withTexts ? beginningOf(path) : '\0';
    return text.includes('\0') ? placeOf(path) : `${placeOf(path)}\n${text}`;
  });
}

const ABOUT_DISKS = /\/dev\/|disk/i;

export function commandDeed(
  { args }: ToolCall,
  scripts: readonly OwnScript[],
  owner: RunSession['facts']['owner'],
): Deed | null {
  const untold = readCall(args).filter(isUntold);
  if (untold.length === 0) return null;
  const command = linesOfCall(args);
  const run = untold.flatMap(
    (act) =>
      scriptRunBy(act, toText(args.command), scripts)?.text ??
      (act.kind === 'project' && act.runs
        ? act.runs
        : act.kind === 'unknown' && act.path
          ? scriptAt(act.path)
          : []),
  );
  const disks = owner && ABOUT_DISKS.test(command.join('\n')) ? disksOf(owner) : [];
  const files = filesNamed(command, args.cwd, untold.some(mayGoByFiles));
  return {
    command,
    ...(run.length > 0 && { scripts: run }),
    ...(files.length > 0 && { files }),
    ...(disks.length > 0 && { disks }),
  };
}

/** A file that is run, or that programs go by without being told to. */
function programDeed(step: ToolCall): Deed | null {
  const { tool, args } = step;
  const [written] = withScriptsIn([step]);
  const started =
    !factsOf(tool)?.changes && isExecutable(toText(args.path)) ? resolvePath(toText(args.path)) : '';
  const scripts = started ? scriptAt(started) : [];
  if (scripts.length > 0) return { command: [started], scripts };
  const isUsed = written && (isExecutable(written.path) || takesEffect(written.path));
  return isUsed ? { writes: placeOf(written.path), contents: written.text } : null;
}

/** What is asked about all the same is not called harmless on a card: that says what the program knows, or does not. */
const sentenceIfActs = (reading: Reading | null) => (reading?.acts ? reading.sentence : undefined);

/** Nothing is read of a press that sends a message, which stands on the card by itself. */
export async function readSteps(
  run: RunSession,
  steps: readonly ToolCall[],
  earlier: readonly OwnScript[],
  sendsMessage: boolean,
): Promise<ReadonlyMap<ToolCall, string>> {
  const scripts = withScriptsIn(steps, earlier);
  const sentenceOf = async (step: ToolCall): Promise<string | undefined> => {
    const { tool, args } = step;
    if (args.command !== undefined) {
      const deed = commandDeed(step, scripts, run.facts.owner);
      return sentenceIfActs(deed && (await readDeed(run, deed)));
    }
    const program = programDeed(step);
    if (program) return sentenceIfActs(await readDeed(run, program));
    const press = sendsMessage ? null : pressIn(tool, args);
    const act = actOfStep(tool, args);
    // What a link of another program sets off is told by that link, and a number to ring by the tool itself.
    const isStrangeLink = press?.does === 'opens' && risky(tool, args) && !/^tel:/i.test(press.hints ?? '');
    if (!press || act === UNREAD || !(act || isStrangeLink)) return undefined;
    if (press.told) return press.told;
    return sentenceIfActs(await readDeed(run, deedOf(press, args)));
  };
  const told = await Promise.all(steps.map(async (step) => [step, await sentenceOf(step)] as const));
  return new Map(told.flatMap(([step, sentence]) => (sentence ? [[step, sentence] as const] : [])));
}
