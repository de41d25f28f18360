// Who sends the texts that go out after a meeting: the user, by the name under which the others know them.
import type { Wrap } from '../../../../shared/meetings/wrap.ts';

const TITLE = String.raw`(?:(?:dr|mr|mrs|ms|prof|eng|د|أ|م)\.?\s+)?`;
/** "Abdul Rahman" and «أبو بكر» are one name. */
const FIRST_HALF = String.raw`(?:(?:abdul?|abu|umm|عبد|أبو|ابو|أم|ام)\s+)?`;
const FIRST_NAME = new RegExp(String.raw`^${TITLE}${FIRST_HALF}[^\s,،]+`, 'i');

/** "Omar", and "Dr. Sara" with her title. */
export function firstName(name: string): string {
  return FIRST_NAME.exec(name.trim())?.[0] ?? '';
}

/** Empty when nobody has told it. */
function senderName({ participants }: Pick<Wrap, 'participants'>): string {
  const sender = participants.find(({ source }) => source === 'mic');
  return [sender?.name, ...(sender?.aliases ?? [])].find((name) => name && name !== 'You') ?? '';
}

/** What a message says, with the sender's first name below it. */
export function signed(text: string, wrap: Pick<Wrap, 'participants'>): string {
  const name = firstName(senderName(wrap));
  return !name || text.trimEnd().endsWith(name) ? text.trim() : `${text.trim()}\n${name}`;
}
