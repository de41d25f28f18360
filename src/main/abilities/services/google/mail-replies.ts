// Whether somebody has answered a mail, for jobs that wait for it.
import { asList, asRecord } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { hasArabic } from '../../../../shared/language/arabic.ts';
import { holdsPhrase } from '../../../../shared/language/search.ts';
import { type ConnectorRequest, serviceCall } from '../../connections/calls/service-call.ts';
import { isConnected, setConnected } from '../../connections/connected-set.ts';
import { str } from '../../connections/services/arguments.ts';
import { googleAccounts } from '../../connections/status/status.ts';
import { addressOf, gmailHeader, gmailSearch } from '../formats/mail.ts';
import { parseFrom } from '../formats/mailing-lists.ts';

const MOST_READ = 10;
const ANSWER_MARKS = /^(?:\s*(?:re|fwd?)\s*:)+/i;

interface Reply {
  replied: boolean;
  detail: string;
}

/** Quoted, so that nothing in it acts as a search operator. */
function phrase(text: string): string {
  return `"${text.replaceAll('"', ' ').trim()}"`;
}

function searchFor(thread: string, since: number, from: string): string {
  const sender = from && ` from:${phrase(addressOf(from))}`;
  const title = thread.replace(ANSWER_MARKS, '');
  // A phrase would have to be spelt as the mail is. Whether its words follow each other is looked at in what is found.
  const subject = hasArabic(title)
    ? gmailSearch((title.match(/[\p{L}\p{M}\p{N}]+/gu) ?? []).map((word) => `subject:${word}`).join(' '))
    : `subject:${phrase(title)}`;
  return `${subject}${sender} -from:me after:${Math.floor(since / SECOND_MS)}`;
}

/** Null when the account is not connected. */
async function ask(request: ConnectorRequest): Promise<unknown> {
  const { ok, notConnected, status, body, message } = await serviceCall('google', {
    api: 'gmail',
    ...request,
  });
  if (notConnected) return null;
  if (!ok) throw new Error(message ?? `Gmail answered ${status}`);
  return body;
}

/** Who answered. A new mail about the same thing is no answer, and neither is an automatic one. */
async function answerIn(account: string | undefined, search: string, thread: string): Promise<string | null> {
  const query = { q: search, maxResults: MOST_READ };
  const found = await ask({ account, path: '/users/me/messages', query });
  if (!found) return null;
  const metadataHeaders = ['From', 'Subject', 'In-Reply-To', 'Auto-Submitted'];
  for (const item of asList(asRecord(found).messages)) {
    const path = `/users/me/messages/${encodeURIComponent(str(asRecord(item).id))}`;
    const mail = await ask({ account, path, query: { format: 'metadata', metadataHeaders } });
    const isAutomatic = /^auto-/i.test(gmailHeader(mail, 'Auto-Submitted'));
    const isOfThread =
      !hasArabic(thread) || holdsPhrase(gmailHeader(mail, 'Subject'), thread.replace(ANSWER_MARKS, ''));
    if (isOfThread && gmailHeader(mail, 'In-Reply-To') && !isAutomatic)
      return parseFrom(gmailHeader(mail, 'From')).email;
  }
  return '';
}

export const gmailReplies = {
  name: 'Gmail',

  isConnected: () => isConnected('gmail'),

  /** Looks in every connected account, since nobody said in which one the thread is. */
  async hasReply(thread: string, since: number, from = ''): Promise<Reply> {
    const search = searchFor(thread, since, from);
    const accounts = googleAccounts().filter(({ products }) => products.includes('gmail'));
    const ids = accounts.length > 0 ? accounts.map(({ id }) => id) : [undefined];
    const answers = await Promise.all(ids.map((id) => answerIn(id, search, thread)));
    if (answers.every((answer) => answer === null)) setConnected('gmail', false);
    const sender = answers.find(Boolean);
    return { replied: Boolean(sender), detail: sender ? `${sender} answered "${thread}"` : '' };
  },
};
