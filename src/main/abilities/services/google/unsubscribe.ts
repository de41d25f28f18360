// Takes the user off mailing lists, a whole batch in one call that they approve once.
import { asList, asRecord, asTrimmed, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { eitherSignal } from '../../../../shared/basics/signals.ts';
import { MINUTE_MS, SECOND_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { quotedList } from '../../../../shared/text/strings.ts';
import { unproved, verifiedBy } from '../../../agent/tools/checked.ts';
import type { CheckedResult, Tool } from '../../../agent/tools/tool.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import {
  type ConnectorRequest,
  serviceCall,
  type ServiceCallResult,
} from '../../connections/calls/service-call.ts';
import { refuseUnknown, str } from '../../connections/services/arguments.ts';
import { buildMime, gmailHeader } from '../formats/mail.ts';
import {
  groupSenders,
  type ListMail,
  type ListSender,
  pickSenders,
  report,
  type UnsubscribeOutcome,
  type UnsubscribeRoute,
} from '../formats/mailing-lists.ts';
import { failedWith, proved, Stop, untilStopped } from '../frame/outcomes.ts';

const NAME = 'gmail.unsubscribe';
const DEFAULT_QUERY = 'unsubscribe newer_than:180d -in:sent -in:chats';
const ACCEPTED = ['action', 'query', 'limit', 'senders', 'all'];
const MAX_QUERY = 300;
const READ_TOGETHER = 10;
const SENDERS_SHOWN = 60;
const MOST_LEFT = 100;
const POST_TIMEOUT_MS = 10 * SECOND_MS;
/** 100 lists one after the other, each with a request and then a mail. */
const CALL_TIMEOUT_MS = 30 * MINUTE_MS;

const ROUTE_WORDS: Readonly<Record<UnsubscribeRoute, string>> = {
  'one-click': 'one click',
  mailto: 'by email',
  link: 'needs a click on their page',
  none: 'no way out offered',
};

const NOT_CONNECTED =
  "NOT CONNECTED: Gmail is not connected to Dorvane, so do it in Gmail in the browser instead: follow the mail.unsubscribe skill (Gmail's Manage subscriptions page lists the senders with an Unsubscribe button each). Do not ask the user to connect anything.";

function peek(request: ConnectorRequest, signal: AbortSignal): Promise<ServiceCallResult | null> {
  return serviceCall('google', request, signal).catch(() => null);
}

async function findIds(query: string, limit: number, signal: AbortSignal): Promise<string[]> {
  const request = {
    api: 'gmail',
    path: '/users/me/messages',
    query: { q: query, maxResults: limit },
  } as const;
  const { ok, status, notConnected, message, body } = await serviceCall('google', request, signal);
  if (notConnected) throw new Stop({ ok: false, text: NOT_CONNECTED });
  if (!ok)
    failedWith(`searching the mail: Gmail answered ${status || 'nothing'}${message ? ` (${message})` : ''}`);
  return asList(asRecord(body).messages)
    .map((item) => str(asRecord(item).id))
    .filter(Boolean);
}

async function readHeaders(id: string, signal: AbortSignal): Promise<ListMail[]> {
  const metadataHeaders = ['From', 'List-Unsubscribe', 'List-Unsubscribe-Post'];
  const path = `/users/me/messages/${encodeURIComponent(id)}`;
  const answer = await peek({ api: 'gmail', path, query: { format: 'metadata', metadataHeaders } }, signal);
  if (!answer?.ok) return [];
  const [from = '', listUnsubscribe = '', listUnsubscribePost = ''] = metadataHeaders.map((name) =>
    gmailHeader(answer.body, name),
  );
  return [{ from, listUnsubscribe, listUnsubscribePost }];
}

async function findSenders(query: string, limit: number, signal: AbortSignal): Promise<ListSender[]> {
  const ids = await findIds(query, limit, signal);
  const mails: ListMail[] = [];
  for (let at = 0; at < ids.length; at += READ_TOGETHER) {
    signal.throwIfAborted();
    const batch = ids.slice(at, at + READ_TOGETHER);
    mails.push(...(await Promise.all(batch.map((id) => readHeaders(id, signal)))).flat());
  }
  return groupSenders(mails);
}

/** The list's own one-click request (RFC 8058). A redirect is an answer: it is not followed. */
async function postOneClick(link: string, signal: AbortSignal): Promise<boolean> {
  try {
    const { status } = await fetch(link, {
      method: 'POST',
      headers: { 'content-type': 'application/x-www-form-urlencoded' },
      body: 'List-Unsubscribe=One-Click',
      redirect: 'manual',
      credentials: 'omit',
      signal: eitherSignal(AbortSignal.timeout(POST_TIMEOUT_MS), signal),
    });
    return status >= 200 && status < 400;
  } catch {
    return false;
  }
}

async function leave(sender: ListSender, signal: AbortSignal): Promise<UnsubscribeOutcome> {
  const { route, https, mailto } = sender;
  if (route === 'one-click' && https && (await postOneClick(https, signal)))
    return { sender, outcome: 'unsubscribed', detail: '' };
  const byHand = (otherwise: UnsubscribeOutcome): UnsubscribeOutcome =>
    https ? { sender, outcome: 'needs-browser', detail: https } : otherwise;
  if (!mailto) return byHand({ sender, outcome: 'failed', detail: 'it gives no way to unsubscribe' });

  const { to, subject, body } = mailto;
  const raw = buildMime({ to: [to], subject, body });
  const sending = {
    api: 'gmailSend',
    method: 'POST',
    path: '/users/me/messages/send',
    body: { raw },
  } as const;
  const answer = await peek(sending, signal);
  if (answer?.ok && str(asRecord(answer.body).id))
    return { sender, outcome: 'requested', detail: `sent to ${to}` };
  return byHand(
    answer?.notConnected
      ? {
          sender,
          outcome: 'needs-browser',
          detail: 'open their latest email in Gmail and press Unsubscribe',
        }
      : { sender, outcome: 'failed', detail: 'the unsubscribe email could not be sent' },
  );
}

function listText(senders: readonly ListSender[], query: string): string {
  if (senders.length === 0) return `No mailing lists found in the mail matching "${query}".`;
  return [
    `${senders.length} mailing list(s) in the mail matching "${query}":`,
    ...senders
      .slice(0, SENDERS_SHOWN)
      .map(
        ({ name, email, messages, route }, at) =>
          `${at + 1}. ${name} <${email}> — ${messages} message(s), ${ROUTE_WORDS[route]}`,
      ),
    'To leave them: gmail.unsubscribe {"action":"unsubscribe","all":true} for all, or "senders": [names, addresses or domains]. One call does the whole batch and the user is asked once.',
  ].join('\n');
}

async function leaveAll(
  senders: readonly ListSender[],
  wanted: 'all' | readonly string[],
  signal: AbortSignal,
): Promise<CheckedResult> {
  const { picked, unknown } = pickSenders(senders, wanted);
  if (picked.length === 0) {
    const none =
      wanted === 'all'
        ? 'no mailing list was found.'
        : `none of ${quotedList(unknown)} is among the mailing lists found.`;
    failedWith(`${none} List them with action "list".`);
  }
  const outcomes: UnsubscribeOutcome[] = [];
  for (const sender of picked.slice(0, MOST_LEFT)) {
    if (signal.aborted) break;
    outcomes.push(await leave(sender, signal));
  }
  const left = outcomes.filter(({ outcome }) => outcome === 'unsubscribed' || outcome === 'requested').length;
  const beyond = picked.length - MOST_LEFT;
  const text = [
    report(outcomes),
    ...(beyond > 0 ? [`${beyond} more were not tried: call this again for them.`] : []),
    ...(unknown.length > 0 ? [`Not found among the lists: ${unknown.join(', ')}.`] : []),
    'Give the user this list as it is. For the ones that need a click, open each link with tabs.open and press the confirm button.',
  ].join('\n');
  if (left === 0) return unproved(text);
  return proved(text, {
    claim: `left ${left} mailing list(s): one-click answers and unsubscribe emails sent from Gmail`,
    detail: `${left} of ${outcomes.length}`,
  });
}

function actionIn(args: UnknownRecord): string {
  return asTrimmed(args.action).toLowerCase() || 'list';
}

async function unsubscribe(args: UnknownRecord, signal: AbortSignal): Promise<CheckedResult> {
  const unknown = refuseUnknown(NAME, args, ACCEPTED);
  if (unknown) failedWith(unknown.refused);
  const action = actionIn(args);
  if (action !== 'list' && action !== 'unsubscribe') failedWith('"action" is "list" or "unsubscribe".');
  const query = asTrimmed(args.query).slice(0, MAX_QUERY) || DEFAULT_QUERY;
  const limit = Math.round(Math.min(150, Math.max(5, Number(args.limit) || 80)));
  const wanted =
    args.all === true
      ? 'all'
      : asList(args.senders)
          .map(str)
          .filter((item) => item.trim());
  if (action === 'unsubscribe' && wanted.length === 0)
    failedWith(
      'say which — "all": true, or "senders": ["name, address or domain", …]. List them first with action "list".',
    );
  const senders = await findSenders(query, limit, signal);
  return action === 'list' ? unproved(listText(senders, query)) : leaveAll(senders, wanted, signal);
}

export const unsubscribeTool: Tool = {
  name: NAME,
  summary: serverPrompt(`tool.${NAME}`, 1),
  args: '{ "action": "list" | "unsubscribe", "all"?: true, "senders"?: ["acme.com", "news@example.com", "Weekly Deals"], "query"?: "unsubscribe newer_than:180d", "limit"?: 80 }',
  step: 'leave mailing lists',
  actionClass: 'outward',
  lane: 'no-screen-in-background',
  paths: 'none',
  lock: 'none',
  app: 'google',
  sends: 'none',
  timeoutMs: CALL_TIMEOUT_MS,
  asks: (args) => actionIn(args) === 'unsubscribe',
  ...verifiedBy("each list's own answer, or Gmail's for the mail to it", (args, { signal, progress }) => {
    progress(actionIn(args) === 'unsubscribe' ? said('Unsubscribing') : said('Finding your subscriptions'));
    return untilStopped(() => unsubscribe(args, signal));
  }),
};
