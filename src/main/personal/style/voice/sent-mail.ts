// The user's own words in the mail that they sent lately.
import { asList, asRecord, asString } from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { serviceCall } from '../../../abilities/connections/calls/service-call.ts';
import { isConnected } from '../../../abilities/connections/connected-set.ts';
import {
  gmailBody,
  HISTORY_LEFT_OUT,
  withoutQuotedHistory,
} from '../../../abilities/services/formats/mail.ts';
import type { VoiceSample } from './measure.ts';

const MAX_MAIL_CHARS = 1200;
const MESSAGES = '/users/me/messages';
const SENT_LATELY = 'in:sent newer_than:180d';
const MAX_MAILS = 12;

/** Without the thread that it answers, and without the words that stand in the thread's place. */
function ownWords(message: unknown): string {
  const own = withoutQuotedHistory(gmailBody(message)).replace(HISTORY_LEFT_OUT, '');
  return cutText(own.trim(), MAX_MAIL_CHARS);
}

/** As many as could be read, and none from before that time. */
export async function sentMailSamples(since: string | null): Promise<VoiceSample[]> {
  const samples: VoiceSample[] = [];
  if (!isConnected('gmail')) return samples;
  const q = since ? `${SENT_LATELY} after:${Math.ceil(Date.parse(since) / 1000)}` : SENT_LATELY;
  try {
    const sent = await serviceCall('google', {
      api: 'gmail',
      path: MESSAGES,
      query: { q, maxResults: MAX_MAILS },
    });
    for (const message of asList(asRecord(sent.body).messages)) {
      const path = `${MESSAGES}/${encodeURIComponent(asString(asRecord(message).id))}`;
      const read = await serviceCall('google', { api: 'gmail', path, query: { format: 'full' } });
      const text = read.ok ? ownWords(read.body) : '';
      if (text) samples.push({ text, source: 'sent-mail', surface: 'email' });
    }
  } catch {
    // What was read until now will do.
  }
  return samples;
}
