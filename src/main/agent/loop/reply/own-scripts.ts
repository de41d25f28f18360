// The scripts that the agent has written itself. Their text is known, so a card shows it, and calls none of them a program
// that nobody can check.
import { readFileSync } from 'node:fs';
import { basename } from 'node:path';
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { factsOf } from '../../../../shared/agent/tool-facts.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { escapeRegExp } from '../../../../shared/text/strings.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { decodeText } from '../../../core/files/text-encoding.ts';
import type { Act } from '../../safety/shell/acts.ts';
import type { HistoryRecord } from '../../reasoning/history/records.ts';

/** A whole book may be written into a file of the user's own. Its beginning tells it from another. */
export const FILE_TEXT_CHARS = 600;

export interface OwnScript {
  path: string;
  text: string;
  /** The same card writes it, and so shows it already. */
  isOnCard: boolean;
}

const writtenBy = (steps: readonly ToolCall[], isOnCard: boolean): OwnScript[] =>
  steps.flatMap(({ tool, args: { path, text } }) =>
    factsOf(tool)?.writes && typeof path === 'string' && typeof text === 'string'
      ? { path: resolvePath(path), text, isOnCard }
      : [],
  );

const withoutReturns = (text: string) => text.replaceAll('\r\n', '\n');

/** Those of earlier steps that are still as the run left them. */
export function scriptsOf({
  history,
}: {
  history: readonly Pick<HistoryRecord, 'action' | 'args' | 'ok'>[];
}): OwnScript[] {
  const calls = history.flatMap(({ action: tool, args, ok }) => (ok ? { tool, args } : []));
  return writtenBy(calls, false).filter(({ path, text }) => {
    const now = orElse(() => decodeText(readFileSync(path)), '');
    return withoutReturns(now) === withoutReturns(text);
  });
}

/** What the steps of the card write counts in place of what was there. */
export function withScriptsIn(steps: readonly ToolCall[], earlier: readonly OwnScript[] = []): OwnScript[] {
  const onCard = writtenBy(steps, true);
  return [...onCard, ...earlier.filter(({ path }) => !onCard.some((script) => script.path === path))];
}

/** The one that a command runs by its name, or hands to the program that reads it. */
export function scriptRunBy(act: Act, command: string, scripts: readonly OwnScript[]): OwnScript | undefined {
  if (act.kind !== 'unknown') return undefined;
  const { what, path } = act;
  const isNamed = (name: string) =>
    what.split(/[\\/]/).at(-1) === name ||
    new RegExp(
      String.raw`(?:^|[\s;&|])${escapeRegExp(what)}\s+["']?(?:[^\s"']*[\\/])?${escapeRegExp(name)}["']?(?!\S)`,
    ).test(command);
  // An earlier step may have written another file of that name, so only the place tells.
  return scripts.find((script) => (script.isOnCard ? isNamed(basename(script.path)) : script.path === path));
}
