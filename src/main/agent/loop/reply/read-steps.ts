// What becomes of the commands and presses on a card, where the program's own facts do not tell.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { type NamedPress, UNREAD } from '../../../../shared/agent/safety/press.ts';
import { toText } from '../../../../shared/basics/records.ts';
import { actOfStep, pressIn } from '../../safety/pressed-step.ts';
import type { Deed } from '../../safety/reader.ts';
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

function commandDeed({ args }: ToolCall, scripts: readonly OwnScript[]): Deed | null {
  const untold = readCall(args).filter(isUntold);
  if (untold.length === 0) return null;
  const own = untold.flatMap((act) => scriptRunBy(act, toText(args.command), scripts)?.text ?? []);
  return { command: linesOfCall(args), ...(own.length > 0 && { scripts: own }) };
}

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
      const deed = commandDeed(step, scripts);
      return deed ? (await readDeed(run, deed))?.sentence : undefined;
    }
    const act = message ? null : actOfStep(tool, args);
    const press = act && act !== UNREAD && pressIn(tool, args);
    if (!press) return undefined;
    if (press.told) return press.told;
    return (await readDeed(run, deedOf({ ...press, site: toText(args.site), window: toText(args.window) })))
      ?.sentence;
  };
  const told = await Promise.all(steps.map(async (step) => [step, await sentenceOf(step)] as const));
  return new Map(told.flatMap(([step, sentence]) => (sentence ? [[step, sentence] as const] : [])));
}
