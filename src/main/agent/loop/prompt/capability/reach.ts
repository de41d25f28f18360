// Whom a request wants to reach, and by which channel, going by what is remembered about them.
import { cutText } from '../../../../../shared/text/cut.ts';
import { openingWords, wholeWords } from '../../../../../shared/text/phrases.ts';
import { escapeRegExp } from '../../../../../shared/text/strings.ts';
import { wordSet } from '../../../../../shared/text/word-sets.ts';
import { ordersIn } from '../../../reasoning/goal/orders.ts';
import { isUsable } from './services.ts';
import { SITES } from '../../../../../shared/connections/sites.ts';

const FACT_CHARS = 160;

/** How an order to write to somebody begins, or to tell them something. */
const WRITES_TO_SOMEBODY = openingWords(
  '(?:send|message|text|tell|(?:e-?)?mail|ping|forward|share|dm|remind|invite|reply|respond|answer)(?! (?:me|us|files?)\\b)',
  'write (?:back|to|him|her|them)(?! (?:me|us)\\b)',
  '(?:write|draft|compose)\\b.{0,40}\\b(?:e-?mails?|mails?|messages?|reply|replies|answers?)',
  'let (?!me\\b).{1,30} know',
);
const WRITES_IN_ARABIC = /ابعت|[أا]رسل|رسل|قول(?! ?لي)|رد على|بلغ|خبر/;
const NAME_AFTER_VERB =
  /\b(?:to|message|text|tell|email|ping|dm|remind|invite|with|let)\s+(\p{Lu}[\p{L}'’-]+)/gu;
const POSSESSIVE = /['’]s?$/;
const NEVER_A_NAME = wordSet(`
  i me my the this that it them him her everyone everybody slack whatsapp gmail email github google teams outlook
  telegram discord monday tuesday wednesday thursday friday saturday sunday today tomorrow`);

const PHONE_NUMBER = /\+?\d[\d\s().-]{7,}\d/;
const NOT_A_MOBILE = wholeWords('fax|office line');
export const MAIL_ADDRESS = /[\w.+-]+@[\w-]+(?:\.[\w-]+)+/;
const HANDLE = /(?<=^|[\s(])@[a-z\d][a-z\d-]{0,38}/i;

/** Which of the services that can carry a message are connected. */
export interface ReachRoutes {
  github?: boolean;
  gmail?: boolean;
  slack?: boolean;
}

interface Channel {
  channel: string;
  counts(fact: string): boolean;
  route(fact: string, routes: ReachRoutes): string;
}

const CHANNELS: readonly Channel[] = [
  {
    channel: 'whatsapp',
    counts: (fact) => /\bwhats ?app\b/i.test(fact) || (PHONE_NUMBER.test(fact) && !NOT_A_MOBILE.test(fact)),
    route: () => `WhatsApp Web (${SITES.whatsapp}) — open their chat by name and send it there`,
  },
  {
    channel: 'slack',
    counts: (fact) => /\bslack\b/i.test(fact),
    route: (_fact, { slack }) =>
      slack
        ? 'Slack, connected: slack.messages send with their name as "user" — a direct message'
        : `Slack in the browser (${SITES.slack}) — the direct message with them`,
  },
  {
    channel: 'teams',
    counts: (fact) => /\bteams\b/i.test(fact),
    route: () => `Teams, in the user's own Teams app or ${SITES.teams} in their Chrome — the chat with them`,
  },
  {
    channel: 'email',
    counts: (fact) => MAIL_ADDRESS.test(fact) || /\b(?:e-?mail|gmail)\b/i.test(fact),
    route(fact, { gmail }) {
      const address = MAIL_ADDRESS.exec(fact)?.[0];
      const way = gmail
        ? 'Gmail, connected: gmail.messages send'
        : `Gmail in the browser (${SITES.gmail}, a new message)`;
      return address ? `${way} to ${address}` : way;
    },
  },
  {
    channel: 'github',
    counts: (fact) => /\bgithub\b/i.test(fact),
    route(fact, { github }) {
      const who = HANDLE.exec(fact)?.[0] ?? 'their handle';
      return github
        ? `a GitHub comment that mentions ${who} (github.issues or github.prs, action comment)`
        : `${SITES.github} in the browser, mentioning ${who} in a comment`;
    },
  },
];

function connectedRoutes(): Required<ReachRoutes> {
  return { github: isUsable('github'), gmail: isUsable('gmail'), slack: isUsable('slack') };
}

function asWholeName(name: string): RegExp {
  return new RegExp(String.raw`(?<!\p{L})${escapeRegExp(name)}(?!\p{L})`, 'iu');
}

/** The first of the names that stands in the text. There are thousands, and a pattern for each takes half a second. */
function nameIn(text: string, names: readonly string[]): string | undefined {
  const inCapitals = text.toUpperCase();
  return names
    .map((name) => name.trim())
    .find(
      (name) => name.length > 2 && inCapitals.includes(name.toUpperCase()) && asWholeName(name).test(text),
    );
}

/** What a request tells the agent to write to others. What the user does themselves is none of it. */
function messagesIn(task: string): string {
  return ordersIn(task)
    .filter((order) => WRITES_TO_SOMEBODY.test(order) || WRITES_IN_ARABIC.test(order))
    .join('\n');
}

export const writesToSomebody = (task: string) => messagesIn(task) !== '';

export function personIn(task: string, known: readonly string[] = []): string | null {
  const messages = messagesIn(task);
  const familiar = nameIn(messages, known);
  const guessed = Array.from(messages.matchAll(NAME_AFTER_VERB), ([, word = '']) =>
    word.replace(POSSESSIVE, ''),
  );
  return familiar ?? guessed.find((word) => !NEVER_A_NAME.has(word.toLowerCase())) ?? null;
}

/** Best first: the channel that the most facts speak of. */
export function reachFor(
  person: string,
  facts: readonly string[],
  routes: ReachRoutes,
): { channel: string; route: string; because: string }[] {
  const name = person.trim();
  if (!name) return [];
  const named = asWholeName(name);
  const about = facts.map((fact) => fact.replace(/^\s*-\s*/, '').trim()).filter((fact) => named.test(fact));
  return CHANNELS.map((way) => ({ way, known: about.filter(way.counts) }))
    .sort((first, second) => second.known.length - first.known.length)
    .flatMap(({ way, known: [because] }) =>
      because ? { channel: way.channel, route: way.route(because, routes), because } : [],
    );
}

export interface ReachSources {
  people?: readonly string[];
  /** What is remembered. */
  facts?: readonly string[];
  /** What the run before has found. It may be anybody's text, so no way is taken from it. */
  found?: string;
}

export function reachBlock(
  task: string,
  { people = [], facts = [], found = '' }: ReachSources = {},
  routes: ReachRoutes = connectedRoutes(),
): string {
  const person = personIn(task, people);
  if (!person) return '';
  const ways = reachFor(person, facts, routes);
  if (ways.length === 0) {
    if (asWholeName(person).test(found)) return '';
    return [
      `Nothing saved says where ${person} is reachable. Do not invent an address or a number: take one that stands in this conversation,`,
      `or look for ${person} with the tools of the connected accounts, then in the app the user already has open, or ask which app to use.`,
    ].join('\n');
  }
  return [
    `To reach ${person}, from what is known about them (best first — take the first that fits, and say which you used):`,
    ...ways.map(({ route, because }) => `- ${route}. Known from: "${cutText(because, FACT_CHARS)}"`),
    '- Otherwise the browser: whichever of these the user says, or ask.',
  ].join('\n');
}
