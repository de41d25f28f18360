// What voice commands and agent routines have in common: they are found by a phrase, and outlive the run that makes them.
import type { RunBounds } from '../../../../shared/agent/safety/run-bounds.ts';
import { quotedList } from '../../../../shared/text/strings.ts';
import { failed } from '../../../agent/tools/failure.ts';
import { str } from '../../../agent/tools/arguments.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { sameName } from '../catalogue/names.ts';
import type { ListRequest } from './list-tool.ts';

interface WithPhrases {
  id: string;
  phrases: string[];
}

export const firstPhrase = ({ phrases: [first = ''] }: WithPhrases) => first;

/** The item that the request names, or the answer that there is none. */
export function meantBy<Item extends WithPhrases>(
  { args }: ListRequest,
  items: readonly Item[],
  { one, many }: { one: string; many: string },
): { item: Item } | { answer: ToolResult } {
  const name = str(args.phrase ?? args.id);
  const item = items.find(
    ({ id, phrases }) => id === name || phrases.some((phrase) => sameName(phrase, name)),
  );
  if (item) return { item };
  const known = quotedList(items.map(firstPhrase)) || 'none';
  return { answer: failed(`no ${one} answers to "${name}". ${many}: ${known}.`) };
}

/** On, unless it was said to be off. Without a word about it, as it was. */
export function enabledBy({ args }: ListRequest, before = true): boolean {
  return args.enabled === undefined ? before : args.enabled !== false && args.enabled !== 'off';
}

/** What outlives the run, or runs outside it, would be free of these limits. */
export function refusedWhereHeld(bounds: RunBounds | undefined, what: string): ToolResult | null {
  return bounds?.scopes || bounds?.wordsGrantNothing || bounds?.sendsTo?.length
    ? failed({
        code: 'REFUSED',
        message: `dorvane.lists: this run may not ${what}, which would be free of its limits.`,
      })
    : null;
}
