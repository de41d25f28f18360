// Tells the model which accounts are connected, and how their tools are best used.
import { factsOf } from '../../../../../shared/agent/tool-facts.ts';
import { wholeWords } from '../../../../../shared/text/phrases.ts';
import { escapeRegExp } from '../../../../../shared/text/strings.ts';
import { isObservation } from '../../../reasoning/goal/coverage.ts';
import { section } from '../../../reasoning/text-blocks.ts';
import { ordersToAct } from '../../../reasoning/triage/rules.ts';
import { builtInToolEntry } from '../../../tools/prompt/catalogue.ts';
import { servicesLink } from '../../links.ts';
import { writesToSomebody } from './reach.ts';
import { GITHUB_TOOLS, isUsable, servicesTaskTouches, usableServices } from './services.ts';
import { SITES } from '../../../../../shared/connections/sites.ts';

const EXAMPLES_SHOWN = 2;
const CALENDAR_TOOLS = ['calendar.list', 'calendar.create', 'calendar.update', 'calendar.delete'];

const CARRY_MESSAGES = ['gmail', 'slack'];

/** With what a first call needs, as the tools are described only to a request that names their service. */
const CONNECTED_USE: Partial<Record<string, string>> = {
  gmail:
    'gmail.messages — list with Gmail syntax ({"action":"list","query":"from:sara invoice newer_than:60d"}), which gives short mails whole: "read", with an "id", is for the longer ones; reply with "id" and "body"; draft or send with "to", "subject" and "body".',
  calendar:
    'calendar.list {"timeMin","timeMax"} (free:true for free time) / calendar.create {"summary","start","end"} / calendar.update {"eventId","start","end"} / calendar.delete {"eventId"}.',
  meet: 'google.meet — a new meeting link, past meetings, a transcript.',
  docs: 'gdocs.save (Markdown kept as headings, lists and bold; returns the link) / gdocs.read (by name or the latest; read aloud) / google.docs — read by link, create (with text), append.',
  sheets: 'google.sheets — read (every tab named, the first 200 rows), append rows, update a range, create.',
  drive: 'google.drive — search by name among the files Dorvane has opened, or share one.',
  slack:
    'slack.messages — channels, people, history (of a "channel" or "user", for "hours"), search with "query", send with "channel" or "user" and "text".',
  notion: 'notion.pages — search, read (sub-pages named with their ids), create, append.',
  obsidian: 'obsidian.notes — list, search, read, create, append.',
};

const EXAMPLES: readonly { needs: readonly string[]; line: string }[] = [
  {
    needs: ['gmail', 'sheets'],
    line: `- "find the email from Sara about the invoice and add the amount to my Budget sheet": gmail.messages list {"query":"from:sara invoice"} → gmail.messages read {"id":…} → the sheet's link (google.drive search {"query":"Budget"}, else history.search) → google.sheets read (see its columns) → google.sheets append {"rows":[[date, "Sara — invoice", amount]]} in the sheet's own column order.`,
  },
  {
    needs: ['calendar', 'slack'],
    line: `- "what's on my calendar tomorrow, and message the team about it on Slack": ONE reply with calendar.list {"timeMin":"<tomorrow>","timeMax":"<day after>"} and slack.messages channels {"query":"team"} → slack.messages send {"channel":"#team","text":…} (if they said "draft", give the text instead).`,
  },
  {
    needs: ['notion', 'docs'],
    line: '- "summarise my Notion roadmap page into a doc": notion.pages search {"query":"roadmap"} → notion.pages read {"page":…} → gdocs.save {"title":"Roadmap summary","text":"## Now\\n- …"} (Markdown, kept as real headings and bullets) → give the link.',
  },
  {
    needs: ['gmail', 'slack'],
    line: '- "has anyone messaged me?": ONE reply with gmail.messages list {"query":"is:unread newer_than:2d"} and slack.messages channels → slack.messages history of the DMs with {"hours":48} — as well as any app they named (WhatsApp, Instagram) in their browser.',
  },
  {
    needs: ['gmail'],
    line: '- "anything important in my email today?": gmail.messages list {"query":"is:unread newer_than:1d"} → read only the ones that look important.',
  },
  {
    needs: ['calendar'],
    line: '- "when am I free on Thursday?": calendar.list {"timeMin":"<Thursday>","free":true} — the free slots come back worked out.',
  },
  {
    needs: ['slack'],
    line: '- "what did I miss in #design today?": slack.messages history {"channel":"#design","hours":12}.',
  },
];

const INTRODUCTION = [
  "CONNECTED ACCOUNTS. These tools reach the user's own data directly — seconds, exact, nothing on screen. For anything in",
  'these services use the tool FIRST: do not open the website or the desktop app for it. Only when a tool answers FAILED or NOT CONNECTED do that part in their',
  'browser or app instead, and say so in one line.',
];
const ON_READING = [
  'Working with them:',
  "- Reads that do not depend on each other go in the SAME reply's steps — they run at the same time.",
  '- Search first, then read only the one or two results that fit. Never page through a whole mailbox, channel or sheet.',
  '- Carry exact values between services: ids, links, amounts, dates and names come from the results, never from a guess.',
];
const ON_FINDING_DOCS = [
  '- A doc or sheet the user names without a link: google.drive search first (it sees only files Dorvane has opened);',
  `  if it is not there, history.search for its ${SITES.docs} link; then pass that link to google.docs / google.sheets.`,
];
const ON_DRAFTS =
  '- "Draft" means write it, do not send it: gmail.messages draft; for Slack, put the text in your answer.';
const ON_SENDING = [
  "- Sends and posts go in the confirm block as usual; the app applies the user's approval setting, so never stop to ask",
  '  them yourself. The tool reads every send back.',
];

/** The examples that can be followed here, those nearest to the task first. */
export function connectedExamples(task = '', usable = isUsable): string[] {
  const touched = servicesTaskTouches(task);
  const score = (needs: readonly string[]) => needs.filter((service) => touched.includes(service)).length;
  return EXAMPLES.filter(({ needs }) => needs.every((service) => usable(service)))
    .sort(
      (first, second) => score(second.needs) - score(first.needs) || second.needs.length - first.needs.length,
    )
    .slice(0, EXAMPLES_SHOWN)
    .map(({ line }) => line);
}

function accountLines(): { id: string; label: string; line: string; tools: readonly string[] }[] {
  const calendar = {
    id: 'calendar',
    label: 'Google Calendar',
    line: `- Google Calendar is connected: ${CONNECTED_USE.calendar} Use it, not ${SITES.calendar}.`,
    tools: CALENDAR_TOOLS,
  };
  const github = {
    id: 'github',
    label: 'GitHub',
    line: `- GitHub is connected: ${GITHUB_TOOLS.join(' / ')}. Use them, not ${SITES.github}.`,
    tools: GITHUB_TOOLS,
  };
  const others = usableServices()
    .filter(({ id }) => id !== 'calendar')
    .map(({ id, label, tools, browser }) => ({
      id,
      label,
      line: `- ${label} is connected: ${CONNECTED_USE[id] ?? `${tools.join(' / ')}.`} Use it, not ${browser}.`,
      tools,
    }));
  return [...(isUsable('calendar') ? [calendar] : []), ...(isUsable('github') ? [github] : []), ...others];
}

/**
 * The accounts that a request needs. "Write them that I take it" names none: it means the one that its conversation has
 * worked in, whose calls `found` tells of, or else any that carries messages.
 */
function neededFor(task: string, found: string, accounts: ReturnType<typeof accountLines>): string[] {
  const named = accounts
    .filter(({ label }) => wholeWords(escapeRegExp(label)).test(task))
    .map(({ id }) => id);
  const used = accounts
    .filter(({ tools }) => tools.some((tool) => `\n${found}`.includes(`\n${tool} {`)))
    .map(({ id }) => id);
  const usedToWrite = used.filter((id) => CARRY_MESSAGES.includes(id));
  const carriers = usedToWrite.length > 0 ? usedToWrite : CARRY_MESSAGES;
  const needed = [...servicesTaskTouches(task), ...named, ...(writesToSomebody(task) ? carriers : [])];
  return needed.length > 0 ? needed : used;
}

/** A question needs no more of a service. */
const canRead = (tool: string) => isObservation(tool) || factsOf(tool)?.looks !== undefined;

export function connectedBlock(task = '', found = ''): string {
  const accounts = accountLines();
  if (accounts.length === 0) return '';
  const googleAccounts = servicesLink.current?.googleAccountsLine();
  const needed = neededFor(task, found, accounts);
  // Where nothing tells which one is needed, it can be any.
  const told = accounts.filter(({ id }) => needed.length === 0 || needed.includes(id));
  const others = accounts
    .filter((account) => !told.includes(account))
    .map(({ label, tools }) => `${label} (${tools.join(', ')})`);
  const lines = [
    ...INTRODUCTION,
    ...told.map(({ line }) => line),
    ...(others.length > 0 ? [`- Connected too: ${others.join('; ')}.`] : []),
    ...(googleAccounts ? [`- ${googleAccounts}`] : []),
  ];
  const entries = accounts
    .filter(({ id }) => needed.includes(id))
    .flatMap(({ tools }) => tools)
    .filter((tool) => ordersToAct(task) > 0 || writesToSomebody(task) || canRead(tool))
    .flatMap((tool) => builtInToolEntry(tool) ?? []);
  if (entries.length === 0) return lines.join('\n');
  return [
    ...lines,
    ...ON_READING,
    ...(isUsable('docs') || isUsable('sheets') ? ON_FINDING_DOCS : []),
    ...(CARRY_MESSAGES.some((id) => needed.includes(id)) ? [ON_DRAFTS] : []),
    ...ON_SENDING,
    ...section(
      'For example:',
      connectedExamples(task, (service) => needed.includes(service) && isUsable(service)),
    ),
    ...section('The tools that this request may need; tools.describe has the others:', entries),
  ].join('\n');
}
