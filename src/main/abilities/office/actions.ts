// Which actions of the Office tools only look, and which need the person's approval. A new document replaces nothing,
// and saving asks by itself once its target exists.
import { str } from '../../agent/tools/arguments.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { wordSet } from '../../../shared/text/word-sets.ts';

export type OfficeTool = 'office.word' | 'office.excel' | 'outlook.mail';

const ACTIONS: Record<OfficeTool, { asks: ReadonlySet<string>; reads: ReadonlySet<string>; usual: string }> =
  {
    'office.word': {
      asks: wordSet('append replace swap table remove format accept reject'),
      reads: wordSet('read'),
      usual: 'read',
    },
    'office.excel': { asks: wordSet('write format chart'), reads: wordSet('read'), usual: 'read' },
    'outlook.mail': { asks: wordSet('send reply'), reads: wordSet('list read route'), usual: 'list' },
  };

/** As the tools compare it. */
export function officeAction(tool: OfficeTool, { action }: UnknownRecord): string {
  return str(action).trim().toLowerCase() || ACTIONS[tool].usual;
}

export function officeAsks(tool: OfficeTool, args: UnknownRecord): boolean {
  return ACTIONS[tool].asks.has(officeAction(tool, args));
}

export function officeReads(tool: OfficeTool, args: UnknownRecord): boolean {
  return ACTIONS[tool].reads.has(officeAction(tool, args));
}
