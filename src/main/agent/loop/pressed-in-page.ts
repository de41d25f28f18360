// What a click or an Enter in the person's browser would press, as the page itself says.
import { aboutMoney, paysBeside, withMeaning } from '../../../shared/agent/safety/outward-names.ts';
import type { Press } from '../../../shared/agent/tool-facts.ts';
import { asRecord, asString, type UnknownRecord } from '../../../shared/basics/records.ts';
import { pageLink } from './links.ts';

/**
 * The target as `page.click` takes it, or with `enter` the field as `page.type` does: by default the one in use. A busy page
 * is given as long as for the press itself, which would else go ahead unasked.
 */
export async function pressedInPage(target: UnknownRecord, { enter = false } = {}): Promise<Press | null> {
  const answer = await pageLink.current?.browserCommand('page.pressed', { ...target, enter });
  return answer?.unanswered ? { label: '', unseen: true } : readPressed(answer?.result);
}

/** What the helper's own script says of a press, in whichever browser it runs. Null where nothing is pressed. */
export function readPressed(result: unknown): Press | null {
  const { name, does, pays, inDialog, ...said } = asRecord(result);
  const [hints, around, grants] = [asString(said.hints), asString(said.beside), asString(said.grants)];
  const beside = aboutMoney(around);
  if (!asString(name) && !hints && pays !== true && !grants) return null;
  return {
    label: withMeaning(asString(name), around, { inDialog: inDialog === true }),
    chat: asString(said.chat),
    typed: asString(said.typed),
    ...((does === 'looks' || does === 'chooses') && { does }),
    ...(hints && { hints }),
    ...(asString(said.fills) && { fills: asString(said.fills) }),
    ...(beside && { beside }),
    ...(asString(said.site) && { site: asString(said.site) }),
    ...((pays === true || paysBeside(around)) && { pays: true }),
    ...(grants && { grants }),
  };
}
