// Whether a follow-up can be sent from here. The page labels its button by this, and the main process acts by it.
import type { FollowUp } from './wrap.ts';

/** Which services send as the user. */
export interface ConnectedChannels {
  gmail: boolean;
  slack: boolean;
}

/** Otherwise the user sends it in their browser. */
export function canSendFollowUpDirectly(
  { channel, recipients }: Pick<FollowUp, 'channel' | 'recipients'>,
  connected: ConnectedChannels,
): boolean {
  const isReachable = recipients.length > 0 && recipients.every(({ address }) => address);
  if (channel === 'gmail') return connected.gmail && isReachable;
  return channel === 'slack' && connected.slack && isReachable && recipients.length === 1;
}
