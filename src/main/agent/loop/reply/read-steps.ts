// What becomes of the commands and presses on a card, where the program's own facts do not tell.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { type NamedPress, UNREAD } from '../../../../shared/agent/safety/press.ts';
import { toText } from '../../../../shared/basics/records.ts';
import { disksOf } from '../../../core/machine/owner.ts';
import { isExecutable } from '../../safety/executables.ts';
import { placeOf } from '../../safety/place-names.ts';
import { takesEffect } from '../../safety/way-back.ts';
import { actOfStep, pressIn } from '../../safety/pressed-step.ts';
import type { Deed, Reading } from '../../safety/reader.ts';
import { sendPreviewFor } from '../../safety/send-preview.ts';
import { linesOfCall, readCall } from '../../safety/shell/command.ts';
import type { RunSession } from '../session.ts';
import { readDeed } from './ask-reader.ts';
import { type OwnScript, scriptRunBy, withScriptsIn } from './own-scripts.ts';
import { isUntold } from './plain-words.ts';

const linesIn = (text = '') => text.split('\n').filter(Boolean);

export function deedOf({
  label,
  does,
  hints = '',
  fills,
  beside,
  site = '',
  window = '',
}: PressInWindow): Deed {
  const plain = { page: site, window, code: hints };
  return {
    [does === 'looks' ? 'opens' : 'press']: does === 'looks' ? hints : label,
    ...(does !== 'looks' && Object.fromEntries(Object.entries(plain).filter(([, value]) => value))),
    ...(beside && { around: linesIn(beside) }),
    ...(fills && { fields: linesIn(fills) }),
  };
}

interface PressInWindow extends NamedPress {
  window?: string;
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
  const own = untold.flatMap((act) => scriptRunBy(act, toText(args.command), scripts)?.text ?? []);
  const disks = owner && ABOUT_DISKS.test(command.join('\n')) ? disksOf(owner) : [];
  return { command, ...(own.length > 0 && { scripts: own }), ...(disks.length > 0 && { disks }) };
}

/** A file that is run, or that programs go by without being told to. */
function programDeed(step: ToolCall): Deed | null {
  const [written] = withScriptsIn([step]);
  const isUsed = written && (isExecutable(written.path) || takesEffect(written.path));
  return isUsed ? { writes: placeOf(written.path), contents: written.text } : null;
}

/** What the program itself knows to act is not called harmless on a card. */
const sentenceIfActs = (reading: Reading | null) => (reading?.acts ? reading.sentence : undefined);

export async function readSteps(
  run: RunSession,
  steps: readonly ToolCall[],
  earlier: readonly OwnScript[],
): Promise<ReadonlyMap<ToolCall, string>> {
  const scripts = withScriptsIn(steps, earlier);
  // It stands on the card by itself.
  const message = sendPreviewFor(steps);
  const sentenceOf = async (step: ToolCall): Promise<string | undefined> => {
    const { tool, args } = step;
    if (args.command !== undefined) {
      const deed = commandDeed(step, scripts, run.facts.owner);
      return deed ? (await readDeed(run, deed))?.sentence : undefined;
    }
    const program = programDeed(step);
    if (program) return sentenceIfActs(await readDeed(run, program));
    const act = message ? null : actOfStep(tool, args);
    const press = act && act !== UNREAD && pressIn(tool, args);
    if (!press) return undefined;
    if (press.told) return press.told;
    const deed = deedOf({ ...press, site: toText(args.site), window: toText(args.window) });
    return sentenceIfActs(await readDeed(run, deed));
  };
  const told = await Promise.all(steps.map(async (step) => [step, await sentenceOf(step)] as const));
  return new Map(told.flatMap(([step, sentence]) => (sentence ? [[step, sentence] as const] : [])));
}
