// Asks the person's browser what a step would press there, before it does.
import type { Press } from '../../../shared/agent/tool-facts.ts';
import { asRecord, asString, type UnknownRecord } from '../../../shared/basics/records.ts';
import { pageLink } from './links.ts';

/**
 * The target as `page.click` takes it, or with `enter` the field as `page.type` does: by default the one in use. A busy page
 * is given as long as for the press itself, which would else go ahead unasked.
 */
export async function pressedInPage(target: UnknownRecord, { enter = false } = {}): Promise<Press | null> {
  const answer = await pageLink.current?.browserCommand('page.pressed', { ...target, enter });
  const { name, chat, typed, pays } = asRecord(answer?.result);
  if (!asString(name) && pays !== true) return null;
  return {
    label: asString(name),
    chat: asString(chat),
    typed: asString(typed),
    ...(pays === true && { pays }),
  };
}
