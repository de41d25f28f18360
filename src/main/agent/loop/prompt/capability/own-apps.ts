// The services that a request names and that are not connected, and where the work is done: in the person's own app or
// site, where they are signed in already.
import { wholeWords } from '../../../../../shared/text/phrases.ts';
import { escapeRegExp } from '../../../../../shared/text/strings.ts';
import { installedMatching } from './installed.ts';
import { withoutNames } from '../../../reasoning/goal/names.ts';
import { isUsable } from './services.ts';
import { SITES } from '../../../../../shared/connections/sites.ts';

interface OwnApp {
  label: string;
  named: RegExp;
  site: string | null;
  /** Matches the name or process of its desktop application. */
  app?: RegExp;
  service?: string;
}

function row(
  label: string,
  names: string,
  site: string | null,
  more: Pick<OwnApp, 'app' | 'service'> = {},
): OwnApp {
  return { label, named: wholeWords(names), site, ...more };
}

const OWN_APPS: readonly OwnApp[] = [
  row('WhatsApp', 'whatsapp|whats app', SITES.whatsapp, { app: /whatsapp/i }),
  row('Discord', 'discord', SITES.discord, { app: /discord/i, service: 'discord' }),
  row('Slack', 'slack', SITES.slack, { app: /\bslack\b/i, service: 'slack' }),
  row('Telegram', 'telegram', SITES.telegram, { app: /telegram/i, service: 'telegram' }),
  row('Signal', 'signal (?:app|message|chat)|on signal', null, { app: /\bsignal\b/i }),
  row('Messenger', 'messenger', SITES.messenger, { app: /messenger/i }),
  row('Instagram', 'instagram|insta', SITES.instagram, { app: /instagram/i }),
  row('Facebook', 'facebook', SITES.facebook),
  row('X', `twitter|tweet|${escapeRegExp(SITES.x)}|on x|to x`, SITES.x, { service: 'x' }),
  row('LinkedIn', 'linkedin|linked in', SITES.linkedin, { service: 'linkedin' }),
  row('Gmail', 'g-?mail', SITES.gmail, { service: 'gmail' }),
  row('Google Calendar', 'calendar', SITES.calendar, { service: 'calendar' }),
  row('Google Docs', 'google docs?', SITES.docs, { service: 'docs' }),
  row('Google Sheets', 'google sheets?', SITES.sheets, { service: 'sheets' }),
  row('Google Drive', 'google drive', SITES.drive, { service: 'drive' }),
  row('Notion', 'notion', SITES.notion, { app: /\bnotion\b/i, service: 'notion' }),
  row('Todoist', 'todoist', SITES.todoist, { app: /todoist/i, service: 'todoist' }),
  row('Trello', 'trello', SITES.trello, { app: /trello/i, service: 'trello' }),
  row('Asana', 'asana', SITES.asana, { app: /asana/i, service: 'asana' }),
  row('Linear', '(?:in|on|to) linear|linear (?:issue|ticket|task)s?', SITES.linear, {
    app: /\blinear\b/i,
    service: 'linear',
  }),
  row('Jira', 'jira', `their Jira site (…${SITES.jira})`, { service: 'jira' }),
  row('ClickUp', 'clickup|click up', SITES.clickup, { app: /clickup/i, service: 'clickup' }),
  row('Figma', 'figma', SITES.figma, { app: /figma/i, service: 'figma' }),
  row('Zoom', 'zoom (?:meeting|call|link)s?|(?:on|in) zoom', SITES.zoom, {
    app: /\bzoom\b/i,
    service: 'zoom',
  }),
  row('Dropbox', 'dropbox', SITES.dropbox, { app: /dropbox/i, service: 'dropbox' }),
  row('HubSpot', 'hubspot|hub spot', SITES.hubspot, { service: 'hubspot' }),
  row('Airtable', 'airtable', SITES.airtable, { service: 'airtable' }),
  row('Shopify', 'shopify', SITES.shopify, { service: 'shopify' }),
  row('Stripe', 'stripe', SITES.stripe, { service: 'stripe' }),
];

function servicesNamedIn(task: string): OwnApp[] {
  const said = withoutNames(task);
  return OWN_APPS.filter(({ named }) => named.test(said));
}

function placeOf({ label, site }: OwnApp, installed: boolean): string {
  if (installed) {
    const otherwise = site
      ? ` (or ${site} in their Chrome if the app will not cooperate — pick one and stay on it)`
      : '';
    return `the ${label} app is installed and signed in: app.open it and do it there${otherwise}`;
  }
  return site
    ? `${site} in their Chrome (tabs.open, then the page tools) — they are already signed in there`
    : `the ${label} app, with app.open`;
}

const isInstalled = ({ app }: OwnApp) => app !== undefined && installedMatching(app).length > 0;

/** The block on connected accounts tells how those are used. */
export function ownAppsBlock(task: string): string {
  const routes = servicesNamedIn(task)
    .filter(({ service }) => service === undefined || !isUsable(service))
    .map(
      (own) =>
        `- ${own.label}: nothing to connect. Do it in their own ${own.label} — ${placeOf(own, isInstalled(own))}.`,
    );
  if (routes.length === 0) return '';
  return [
    'The task names these. The user is already signed in to each in their own browser and apps, and that is where you do the',
    'work. Never tell the user to connect, integrate, authorise or set up anything first — there is nothing to set up.',
    'Only where connecting one to Dorvane is itself the task, dorvane.open {"page":"integrations"} shows where they do it.',
    ...routes,
    'Sending, posting or replying still needs the confirm block first, with the exact text and who it goes to.',
  ].join('\n');
}
