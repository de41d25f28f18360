// What a click or an Enter in the person's browser would press, as the page itself says.
import { isKind } from '../../../shared/agent/safety/press.ts';
import type { Press } from '../../../shared/agent/tool-facts.ts';
import { asRecord, asString, type UnknownRecord } from '../../../shared/basics/records.ts';
import { failureCode } from '../tools/failure.ts';
import { pageLink } from './links.ts';

/**
 * The target as `page.click` takes it, or with `enter` the field as `page.type` does: by default the one in use. A busy page
 * is given as long as for the press itself, which would else go ahead unasked.
 */
export async function pressedInPage(
  target: UnknownRecord,
  { enter = false, types = false } = {},
): Promise<Press | null> {
  const answer = await pageLink.current?.browserCommand('page.pressed', { ...target, enter, types });
  if (answer?.unanswered) return { label: '', unseen: true };
  const error = answer?.error ?? '';
  return failureCode(error) === 'STALE_REF' ? { label: '', gone: error } : readPressed(answer?.result);
}

/** What the helper's own script says of a press, in whichever browser it runs. Null where nothing is pressed. */
export function readPressed(result: unknown): Press | null {
  const { name, does, pays, ...said } = asRecord(result);
  const [hints, beside, behind, grants, fills, site] = [
    said.hints,
    said.beside,
    said.behind,
    said.grants,
    said.fills,
    said.site,
  ].map((text) => asString(text));
  if (!asString(name) && !hints && !beside && !site && pays !== true && !grants) return null;
  return {
    label: asString(name),
    chat: asString(said.chat),
    typed: asString(said.typed),
    ...(isKind(does) && { does }),
    ...(hints && { hints }),
    ...(fills && { fills }),
    ...(beside && { beside }),
    ...(behind && { behind }),
    ...(site && { site }),
    ...(pays === true && { pays }),
    ...(grants && { grants }),
  };
}
