// What still asks when the person has switched the cards off: spending, deleting, and giving access to an account.
import { isMcpTool, mcpWords } from '../../../shared/agent/safety/mcp-reach.ts';
import { DELETING } from '../../../shared/agent/safety/press.ts';
import { inAnyScript, phrases } from '../../../shared/agent/safety/phrases.ts';
import { realWorldKind } from '../../../shared/agent/safety/real-world.ts';
import { factsOf } from '../../../shared/agent/tool-facts.ts';
import { toText, type UnknownRecord } from '../../../shared/basics/records.ts';
import { actOfStep } from './pressed-step.ts';

/** Beyond the words that name a payment outright. */
const NEAR_SPENDING = phrases([
  'purchasing|subscribe|subscription|card number|credit card|debit card|cvv|billing',
]);
const DELETE_WORDS = inAnyScript(DELETING);
const DELETING_TOOL = /\.(?:delete|remove|trash)$/i;

/** Whether the text names spending money, a call or a hire. */
export function mustAskAnyway(text: string): boolean {
  return NEAR_SPENDING.test(text) || realWorldKind(text) !== null;
}

/** Whether it presses what gives a program access to an account, and so to all that can be done there. */
export function grantsByPress(tool: string, args: UnknownRecord = {}): boolean {
  return Boolean(factsOf(tool)?.pressed && args.grants);
}

export function deletesSomething(tool: string, args: UnknownRecord = {}): boolean {
  const deletes = factsOf(tool)
    ?.changes?.(args)
    .some(({ action }) => action === 'delete');
  if (deletes || DELETING_TOOL.test(tool)) return true;
  const words = [...(isMcpTool(tool) ? mcpWords(tool) : []), toText(args.action)].join(' ');
  return DELETE_WORDS.test(words) || actOfStep(tool, args) === 'deletes';
}
