// What becomes of the commands on a card, where the program's own facts do not tell.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { toText } from '../../../../shared/basics/records.ts';
import { linesOfCall, readCall } from '../../safety/shell/command.ts';
import type { RunSession } from '../session.ts';
import { readDeed } from './ask-reader.ts';
import { type OwnScript, scriptRunBy, withScriptsIn } from './own-scripts.ts';
import { isUntold } from './plain-words.ts';

export async function readCommands(
  run: RunSession,
  steps: readonly ToolCall[],
  earlier: readonly OwnScript[],
): Promise<ReadonlyMap<ToolCall, string>> {
  const scripts = withScriptsIn(steps, earlier);
  const told = await Promise.all(
    steps.map(async (step) => {
      const { args } = step;
      const untold = args.command === undefined ? [] : readCall(args).filter(isUntold);
      if (untold.length === 0) return [];
      const own = untold.flatMap((act) => scriptRunBy(act, toText(args.command), scripts)?.text ?? []);
      const reading = await readDeed(run, {
        command: linesOfCall(args),
        ...(own.length > 0 && { scripts: own }),
      });
      return reading ? [[step, reading.sentence] as const] : [];
    }),
  );
  return new Map(told.flat());
}
