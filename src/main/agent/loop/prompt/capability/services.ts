// Which connected services can be used, and which of them a request touches.
import { phrases } from '../../../../../shared/agent/safety/phrases.ts';
import { wholeWords } from '../../../../../shared/text/phrases.ts';
import { withoutNames, withoutPlaces } from '../../../reasoning/goal/names.ts';
import { type ServiceEntry, servicesLink } from '../../links.ts';

export const GITHUB_TOOLS: readonly string[] = ['github.repos', 'github.issues', 'github.prs', 'github.code'];

/** Whether somebody has written, whatever they are called. */
const MESSAGE_WORDS = phrases(
  [
    'messaged|texted|unread|dms?|reached out|any new messages?|anyone (?:message|write|wrote|reach|text)',
    String.raw`did(?:n't)? (?:\S+ ){1,4}(?:write|reply|answer|respond|get back)|wrote (?:to )?me`,
    String.raw`ha(?:s|ve)(?:n't)? (?:\S+ ){1,4}(?:written|replied|answered|responded|got back)|heard? (?:back )?from`,
  ],
  ['بعت ?لي|كتب ?لي|راسلني|رد علي'],
);

const TASK_WORDS: readonly [service: string, words: RegExp][] = [
  ['gmail', phrases(['g-?mail|e-?mails?|inbox|mails?|mailbox|emailed|newsletters?'], ['ايميل|إيميل|بريد'])],
  ['gmail', MESSAGE_WORDS],
  ['slack', MESSAGE_WORDS],
  [
    'calendar',
    phrases(
      [
        'calendar|meetings?|agenda|schedule|appointments?|events?|free time|availability|am i free|busy',
        "(?:what|anything) do i have|do i have (?:anything|something|plans)|what(?:'s| is) on (?:today|tomorrow)",
      ],
      ['تقويم|اجتماع|موعد|مواعيد|ميعاد|عندي [إا]يه|ماذا لدي|(?:شو|وش) عندي|فاضي'],
    ),
  ],
  ['meet', wholeWords('google meet|meet link|meeting link|transcripts?')],
  ['docs', wholeWords('google docs?|g-?docs?|docs?|documents?')],
  ['sheets', wholeWords('google sheets?|sheets?|spreadsheets?|budget|tracker')],
  ['drive', wholeWords('google drive|drive folder|in (?:my )?drive')],
  ['slack', wholeWords('slack')],
  ['notion', wholeWords('notion')],
  ['obsidian', wholeWords('obsidian|vault')],
];

const INBOXES =
  'instagram|insta|whatsapp|whats app|messenger|facebook|linkedin|linked in|twitter|telegram|discord|tiktok|tik tok|snapchat';
const NAMES_OWN_INBOX = wholeWords(
  `(?:on|in|from|at) (?:my )?(?:${INBOXES}|x|signal)`,
  `(?:${INBOXES}) (?:dms?|messages?|inbox|chats?|requests?)`,
);
const HEDGES = wholeWords(
  'maybe|or (?:whatever|anything|something|anywhere|elsewhere)|anywhere|everywhere',
  'all (?:of )?(?:my )?(?:apps|inboxes|messages)',
);

/** The services that are connected and have tools that work, in the catalogue's order. */
export function usableServices(): ServiceEntry[] {
  const services = servicesLink.current;
  return services?.catalogue().filter(({ id, live }) => live && services.isConnected(id)) ?? [];
}

export function isUsable(service: string): boolean {
  if (service === 'github') return servicesLink.current?.isConnected(service) ?? false;
  return usableServices().some(({ id }) => id === service);
}

export function servicesTaskTouches(request: string): string[] {
  const task = withoutPlaces(withoutNames(request));
  // "Any new messages on Instagram?" is no reason to read the mail.
  const elsewhere = NAMES_OWN_INBOX.test(task) && !HEDGES.test(task);
  const rows = TASK_WORDS.filter(([, words]) => !(elsewhere && words === MESSAGE_WORDS) && words.test(task));
  return [...new Set(rows.map(([service]) => service))];
}

export function connectedServicesFor(task: string): string[] {
  return servicesTaskTouches(task).filter(isUsable);
}

function connectedAccounts(): Pick<ServiceEntry, 'label' | 'tools'>[] {
  return [...usableServices(), ...(isUsable('github') ? [{ label: 'GitHub', tools: GITHUB_TOOLS }] : [])];
}

export function connectedToolNames(): string[] {
  return [...new Set(connectedAccounts().flatMap(({ tools }) => tools))];
}

export function connectedPlannerLine(): string {
  const entries = connectedAccounts().map(({ label, tools }) => `${label} (${tools.join(', ')})`);
  if (entries.length === 0) return '';
  return (
    `Connected accounts, whose own tools do anything in them, never their website or app: ${entries.join('; ')}. ` +
    'Reading with them is always allowed. List such a tool only in an action that is to write, send or change something with it.'
  );
}
