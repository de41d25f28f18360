// What still asks when the person has switched the cards off: spending, deleting, and giving access to an account.
import { isMcpTool, mcpWords } from '../../../shared/agent/safety/mcp-reach.ts';
import { ACT_WORDS, TOLD } from '../../../shared/agent/safety/act-words.ts';
import { namesBooking, namesSpending } from '../../../shared/agent/safety/outward-names.ts';
import { inAnyScript, phrases } from '../../../shared/agent/safety/phrases.ts';
import { realWorldKind } from '../../../shared/agent/safety/real-world.ts';
import { factsOf } from '../../../shared/agent/tool-facts.ts';
import { toText, type UnknownRecord } from '../../../shared/basics/records.ts';
import { pressIn, risksOfPress } from './pressed-step.ts';

/** Beyond the words that name a payment outright. */
const NEAR_SPENDING = phrases([TOLD.subscribe]);
const DELETE_WORDS = inAnyScript([...ACT_WORDS.delete, TOLD.delete]);
const DELETING_TOOL = /\.(?:delete|remove|trash)$/i;

/** Whether the text names spending money, a call or a hire. */
export function mustAskAnyway(text: string): boolean {
  return NEAR_SPENDING.test(text) || realWorldKind(text) !== null;
}

/** Whether it presses what pays, by the form that the button belongs to, by its name or by the amount in it. */
export function paysByPress(tool: string, args: UnknownRecord = {}): boolean {
  const press = pressIn(tool, args);
  return press !== null && (args.pays === true || namesSpending(press.label, press));
}

export function booksByPress(tool: string, args: UnknownRecord = {}): boolean {
  const press = pressIn(tool, args);
  return press !== null && namesBooking(press.label, press);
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
  const words = [isMcpTool(tool) ? mcpWords(tool) : [], [args.action], risksOfPress(tool, args)];
  return words.some((group) => DELETE_WORDS.test(group.map(toText).join(' ')));
}
