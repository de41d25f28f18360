// Pausing and resuming the media sessions through the helper.
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import { query } from './helper.ts';
import { succeeded } from './replies.ts';

export async function mediaControl(action: 'pause' | 'resume', argument = ''): Promise<UnknownRecord | null> {
  const command = `media${action}` as const;
  const reply = await query(command, argument);
  succeeded(command, reply);
  return reply;
}
