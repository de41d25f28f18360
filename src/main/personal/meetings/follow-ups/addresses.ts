// Where a follow-up reaches somebody: what the user has saved of them by now.
import type { Person } from '../../../../shared/meetings/records.ts';
import type { FollowUp, FollowUpRecipient, Wrap } from '../../../../shared/meetings/wrap.ts';
import { listPeople } from '../store/people.ts';

const HANDLE_FOR = { gmail: 'email', slack: 'slack' } as const;

export function recipient(
  { name, personId }: Pick<FollowUpRecipient, 'name' | 'personId'>,
  channel: keyof typeof HANDLE_FOR,
  people: readonly Person[],
): FollowUpRecipient {
  const person = people.find(({ id }) => id === personId);
  return { name, personId, address: person?.handles[HANDLE_FOR[channel]]?.trim() || null };
}

/** An address may be saved after the draft was written. */
export function withAddresses(wrap: Wrap): Wrap {
  if (!wrap.followUps?.length) return wrap;
  const people = listPeople();
  const addressed = (draft: FollowUp): FollowUp => {
    const { channel, status, recipients } = draft;
    if (channel === 'github' || status !== 'draft') return draft;
    return { ...draft, recipients: recipients.map((each) => recipient(each, channel, people)) };
  };
  return { ...wrap, followUps: wrap.followUps.map(addressed) };
}
