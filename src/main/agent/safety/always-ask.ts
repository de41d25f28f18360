// What still asks when the person has switched the cards off: spending, and deleting.
import { isMcpTool, mcpWords } from '../../../shared/agent/safety/mcp-reach.ts';
import { ARABIC_DELETE } from '../../../shared/agent/safety/outward-names.ts';
import { phrases } from '../../../shared/agent/safety/phrases.ts';
import { realWorldKind } from '../../../shared/agent/safety/real-world.ts';
import { toText, type UnknownRecord } from '../../../shared/basics/records.ts';
import { factsOf } from './tool-facts.ts';

/** Beyond the words that name a payment outright. */
const NEAR_SPENDING = phrases([
  'purchasing|subscribe|subscription|card number|credit card|debit card|cvv|billing',
]);
const DELETE_WORDS = phrases(
  ['deletes?|deleting|removes?|trash|erase|wipe|destroy', 'empty (?:the )?(?:bin|trash)'],
  [ARABIC_DELETE],
);
const DELETING_TOOL = /\.(?:delete|remove|trash)$/i;

/** Whether the text names spending money, a call or a hire. */
export function mustAskAnyway(text: string): boolean {
  return NEAR_SPENDING.test(text) || realWorldKind(text) !== null;
}

export function deletesSomething(tool: string, args: UnknownRecord = {}): boolean {
  const deletes = factsOf(tool)
    ?.changes?.(args)
    .some(({ action }) => action === 'delete');
  if (deletes || DELETING_TOOL.test(tool)) return true;
  const { sends, pressed } = factsOf(tool) ?? {};
  const presses = sends === 'presses';
  const target = presses
    ? [args.text, args.role, args.selector, args.name, args.label]
    : [pressed && args.label];
  const words = [isMcpTool(tool) ? mcpWords(tool) : [], [args.action], target];
  return words.some((group) => DELETE_WORDS.test(group.map(toText).join(' ')));
}
