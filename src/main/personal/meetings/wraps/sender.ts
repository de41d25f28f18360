// Who sends the texts that go out after a meeting: the user, by the name under which the others know them.
import { firstName } from '../../../../shared/language/person-name.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';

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
