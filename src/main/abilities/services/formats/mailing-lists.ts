// The mailing lists behind the user's mail, and the best way out that each offers: one request (RFC 8058), a mail to
// the list, or a page to click on (RFC 2369).
import { orElse } from '../../../../shared/basics/attempt.ts';
import { searchForm } from '../../../../shared/language/search.ts';
import { plainWords } from '../../../../shared/text/letters.ts';

const ROUTE_RANK = { none: 0, link: 1, mailto: 2, 'one-click': 3 } as const;
export type UnsubscribeRoute = keyof typeof ROUTE_RANK;

export interface UnsubscribeMail {
  to: string;
  subject: string;
  body: string;
}

export interface ListHeader {
  https: string[];
  mailto: UnsubscribeMail[];
  oneClick: boolean;
}

/** One mail's headers; empty where it has none. */
export interface ListMail {
  from: string;
  listUnsubscribe: string;
  listUnsubscribePost: string;
}

export interface ListSender {
  email: string;
  name: string;
  /** Its mails, from the first that offered a way out. */
  messages: number;
  route: UnsubscribeRoute;
  https?: string;
  mailto?: UnsubscribeMail;
}

const PRIVATE_HOST =
  /^(?:localhost|.*\.(?:local|internal)|0\.0\.0\.0|(?:127|10)(?:\.\d+){3}|192\.168(?:\.\d+){2}|172\.(?:1[6-9]|2\d|3[01])(?:\.\d+){2}|169\.254(?:\.\d+){2}|\[.*)\.?$/i;

/** A stranger chose this address, and the program is to call it: it must lead to a public site. */
export function safeHttps(url: string): boolean {
  const address = URL.parse(url);
  if (address?.protocol !== 'https:' || address.username || address.password) return false;
  return address.hostname.includes('.') && !PRIVATE_HOST.test(address.hostname);
}

const NAME = String.raw`[^\s@,;<>"]`;
const MAIL_ADDRESS = new RegExp(`^${NAME}+@(?=${NAME}+\\.${NAME})${NAME}+$`);
const MAX_FIELD = 200;

export function parseMailto(uri: string): UnsubscribeMail | null {
  const [address = '', query = ''] = uri.replace(/^mailto:/i, '').split('?');
  const to = orElse(() => decodeURIComponent(address).trim(), '');
  if (!MAIL_ADDRESS.test(to)) return null;
  const fields = new URLSearchParams(query);
  const field = (name: string) =>
    (fields.get(name) ?? '')
      .replace(/[\r\n]+/g, ' ')
      .trim()
      .slice(0, MAX_FIELD) || 'unsubscribe';
  return { to, subject: field('subject'), body: field('body') };
}

export function parseListUnsubscribe(listUnsubscribe: string, listUnsubscribePost = ''): ListHeader {
  const entries = Array.from(listUnsubscribe.matchAll(/<([^<>]*)>/g), ([, entry = '']) =>
    entry.replace(/\s+/g, ''),
  );
  const https = entries.filter((entry) => /^https:\/\//i.test(entry) && safeHttps(entry));
  const mailto = entries
    .filter((entry) => /^mailto:/i.test(entry))
    .map(parseMailto)
    .filter((mail) => mail !== null);
  const oneClick = https.length > 0 && /List-Unsubscribe\s*=\s*One-Click/i.test(listUnsubscribePost);
  return { https, mailto, oneClick };
}

export function routeOf({ https, mailto, oneClick }: ListHeader): UnsubscribeRoute {
  if (oneClick) return 'one-click';
  if (mailto.length > 0) return 'mailto';
  return https.length > 0 ? 'link' : 'none';
}

/** The first run of characters around an "@". */
function bareAddress(text: string): string {
  const beyond = /[\s<>"]|$/g;
  for (let at = text.indexOf('@'); at >= 0; at = text.indexOf('@', beyond.lastIndex)) {
    let start = at;
    while (start > 0 && !/[\s<>"]/.test(text.charAt(start - 1))) start--;
    beyond.lastIndex = at;
    const end = beyond.exec(text)?.index ?? text.length;
    const run = text.slice(start, end);
    if (run.slice(1, -1).includes('@')) return run;
    beyond.lastIndex = end;
  }
  return '';
}

/** Reads `"Sara Adel" <sara@example.com>`, or an address alone. */
export function parseFrom(from: string): { name: string; email: string } {
  const text = from.trim();
  const open = text.endsWith('>') ? text.lastIndexOf('<') : -1;
  const bracketed = open < 0 ? '' : text.slice(open + 1, -1).trim();
  if (bracketed.includes('@') && !/[\s>]/.test(bracketed)) {
    const name = text.slice(0, open).trim().replace(/^"/, '').replace(/"$/, '').trim();
    return { name, email: bracketed.toLowerCase() };
  }
  return { name: '', email: bareAddress(text).toLowerCase() };
}

/** One entry for each address, those who write most first. A later mail can offer a better way out. */
export function groupSenders(mails: readonly ListMail[]): ListSender[] {
  const senders = new Map<string, ListSender>();
  for (const mail of mails) {
    const { name, email } = parseFrom(mail.from);
    if (!email) continue;
    const header = parseListUnsubscribe(mail.listUnsubscribe, mail.listUnsubscribePost);
    const route = routeOf(header);
    const ways = {
      route,
      ...(header.https[0] && { https: header.https[0] }),
      ...(header.mailto[0] && { mailto: header.mailto[0] }),
    };
    const known = senders.get(email);
    if (known) {
      known.messages++;
      if (ROUTE_RANK[route] > ROUTE_RANK[known.route]) Object.assign(known, ways);
    } else if (route !== 'none') {
      senders.set(email, { email, name: name || email, messages: 1, ...ways });
    }
  }
  return [...senders.values()].sort(
    (one, other) => other.messages - one.messages || one.name.localeCompare(other.name),
  );
}

/** From the start of a word: "Gap" does not name "Singapore Airlines". */
function isNamed(name: string, wanted: string): boolean {
  const words = plainWords(searchForm(wanted));
  return words !== '' && ` ${plainWords(searchForm(name))}`.includes(` ${words}`);
}

/** `wanted` holds names, addresses and domains. */
export function pickSenders(
  senders: readonly ListSender[],
  wanted: 'all' | readonly string[],
): { picked: ListSender[]; unknown: string[] } {
  if (wanted === 'all') return { picked: [...senders], unknown: [] };
  const picked = new Set<ListSender>();
  const unknown: string[] = [];
  for (const item of wanted) {
    const text = item.trim().toLowerCase();
    if (!text) continue;
    const matches = senders.filter(
      ({ email, name }) =>
        email === text || email.endsWith(`@${text}`) || email.endsWith(`.${text}`) || isNamed(name, text),
    );
    for (const sender of matches) picked.add(sender);
    if (matches.length === 0) unknown.push(item);
  }
  return { picked: [...picked], unknown };
}

export interface UnsubscribeOutcome {
  sender: ListSender;
  outcome: 'unsubscribed' | 'requested' | 'needs-browser' | 'failed';
  /** May be empty. */
  detail: string;
}

const HEADINGS: readonly [outcome: UnsubscribeOutcome['outcome'], heading: (count: number) => string][] = [
  ['unsubscribed', (count) => `Unsubscribed (${count}):`],
  [
    'requested',
    (count) =>
      `Unsubscribe email sent (${count}) — the list removes you when it reads it, usually within a few days:`,
  ],
  [
    'needs-browser',
    (count) => `Needs a click on their page (${count}) — open each link in the browser and confirm:`,
  ],
  ['failed', (count) => `Could not be done (${count}):`],
];

export function report(outcomes: readonly UnsubscribeOutcome[]): string {
  if (outcomes.length === 0) return 'Nothing was unsubscribed.';
  return HEADINGS.flatMap(([kind, heading]) => {
    const lines = outcomes
      .filter(({ outcome }) => outcome === kind)
      .map(({ sender, detail }) => `- ${sender.name} <${sender.email}>${detail && ` — ${detail}`}`);
    return lines.length > 0 ? [heading(lines.length), ...lines] : [];
  }).join('\n');
}
