// The outside services that Dorvane knows: what each is called, how it is connected and which tools reach it.
// GitHub is not among them: it has a sign-in of its own.
import { isOneOf } from '../basics/records.ts';
import { SITES } from './sites.ts';

export const GOOGLE_PRODUCTS = ['calendar', 'gmail', 'meet', 'docs', 'sheets', 'drive'] as const;
export type GoogleProduct = (typeof GOOGLE_PRODUCTS)[number];

/** Those that the product API calls with the user's grant. */
export const CONNECTOR_SERVICES = [
  'airtable',
  'asana',
  'clickup',
  'discord',
  'dropbox',
  'figma',
  'hubspot',
  'jira',
  'linear',
  'linkedin',
  'notion',
  'shopify',
  'slack',
  'stripe',
  'telegram',
  'todoist',
  'trello',
  'x',
  'zoom',
] as const;
export type ConnectorService = (typeof CONNECTOR_SERVICES)[number];

/** Those that need no server. */
const LOCAL_SERVICES = ['obsidian'] as const;

/** The connectors that are offered for connection. The others keep their tools. */
const LIVE_CONNECTORS = ['slack', 'notion', 'telegram'] as const;

/** The order of display, wherever several are shown. */
export const SERVICE_ORDER = [
  ...GOOGLE_PRODUCTS,
  'slack',
  'notion',
  'obsidian',
  'telegram',
  'linear',
  'jira',
  'asana',
  'clickup',
  'trello',
  'todoist',
  'dropbox',
  'figma',
  'airtable',
  'hubspot',
  'zoom',
  'discord',
  'x',
  'linkedin',
  'stripe',
  'shopify',
] as const;
export type ServiceId = (typeof SERVICE_ORDER)[number];

/** "shop" is a consent for the shop that the user names. */
export type ServiceHow = 'google' | 'browser' | 'folder' | 'telegram' | 'key' | 'shop';

export interface ServiceRecord {
  id: ServiceId;
  label: string;
  how: ServiceHow;
  tools: readonly string[];
  /** Where its consent page may lie. "*." stands for the user's own shop. */
  consentHosts: readonly string[];
  /** Where the user does the same by hand. */
  browser: string;
  /** The sentence under the service when it is connected, and when it is not. */
  connected: string;
  offer: string;
}

/** A service that is offered only where its own key is set. */
function quiet(
  id: ServiceId,
  label: string,
  tool: string,
  browser: string,
  consentHosts: string[],
  how: ServiceHow = 'browser',
): ServiceRecord {
  const connected = `The agent can use your ${label}.`;
  const offer = `Lets the agent use your ${label}.`;
  return { id, label, how, tools: [tool], consentHosts, browser, connected, offer };
}

const GOOGLE = { how: 'google', consentHosts: ['accounts.google.com'] } as const;

export const SERVICES: Readonly<Record<ServiceId, ServiceRecord>> = {
  calendar: {
    ...GOOGLE,
    id: 'calendar',
    label: 'Google Calendar',
    tools: ['calendar.list', 'calendar.create', 'calendar.update', 'calendar.delete'],
    browser: SITES.calendar,
    connected: 'The agent can read your calendar, find free time, and add or change events.',
    offer: 'Lets the agent read your calendar, find free time, and add or change events.',
  },
  gmail: {
    ...GOOGLE,
    id: 'gmail',
    label: 'Gmail',
    tools: ['gmail.messages'],
    browser: SITES.gmail,
    connected: 'The agent can search and read your mail, write drafts, and send after you agree.',
    offer: 'Lets the agent search and read your mail, write drafts, and send after you agree.',
  },
  meet: {
    ...GOOGLE,
    id: 'meet',
    label: 'Google Meet',
    tools: ['google.meet'],
    browser: SITES.meet,
    connected: 'The agent can make meeting links and read the transcripts of past meetings.',
    offer: 'Lets the agent make meeting links and read the transcripts of past meetings.',
  },
  docs: {
    ...GOOGLE,
    id: 'docs',
    label: 'Google Docs',
    tools: ['google.docs', 'gdocs.save', 'gdocs.read'],
    browser: SITES.docs,
    connected: 'The agent can read your documents, write new ones and add to them.',
    offer: 'Lets the agent read your documents, write new ones and add to them.',
  },
  sheets: {
    ...GOOGLE,
    id: 'sheets',
    label: 'Google Sheets',
    tools: ['google.sheets'],
    browser: SITES.sheets,
    connected: 'The agent can read your spreadsheets, add rows and change cells.',
    offer: 'Lets the agent read your spreadsheets, add rows and change cells.',
  },
  drive: {
    ...GOOGLE,
    id: 'drive',
    label: 'Google Drive',
    tools: ['google.drive'],
    browser: SITES.drive,
    connected: 'The agent can find and share the files that Dorvane made or opened.',
    offer: 'Lets the agent find and share the files that Dorvane makes or opens.',
  },
  slack: {
    id: 'slack',
    label: 'Slack',
    how: 'browser',
    tools: ['slack.messages'],
    consentHosts: ['slack.com'],
    browser: SITES.slack,
    connected: 'The agent can read and search your conversations, and post as you after you agree.',
    offer: 'Lets the agent read and search your conversations, and post as you after you agree.',
  },
  notion: {
    id: 'notion',
    label: 'Notion',
    how: 'browser',
    tools: ['notion.pages'],
    consentHosts: ['api.notion.com'],
    browser: SITES.notion,
    connected: 'The agent can find and read the pages that you shared with it, and write new ones.',
    offer: 'Lets the agent find and read the pages that you share with it, and write new ones.',
  },
  obsidian: {
    id: 'obsidian',
    label: 'Obsidian',
    how: 'folder',
    tools: ['obsidian.notes'],
    consentHosts: [],
    browser: 'the Obsidian app',
    connected: 'The agent can read your notes, search them and add to them.',
    offer: 'Choose the folder of your vault. Your notes stay where they are.',
  },
  telegram: {
    id: 'telegram',
    label: 'Telegram',
    how: 'telegram',
    tools: ['telegram.me'],
    consentHosts: ['t.me'],
    browser: SITES.telegram,
    connected: 'You can send the agent work from your phone, and get its answers there.',
    offer: 'Send the agent work from your phone, and get its answers there.',
  },
  linear: quiet('linear', 'Linear', 'linear.issues', SITES.linear, ['linear.app']),
  jira: quiet('jira', 'Jira', 'jira.issues', `their Jira site (…${SITES.jira})`, ['auth.atlassian.com']),
  asana: quiet('asana', 'Asana', 'asana.tasks', SITES.asana, ['app.asana.com']),
  clickup: quiet('clickup', 'ClickUp', 'clickup.tasks', SITES.clickup, ['app.clickup.com']),
  trello: quiet('trello', 'Trello', 'trello.cards', SITES.trello, ['trello.com']),
  todoist: quiet('todoist', 'Todoist', 'todoist.tasks', SITES.todoist, ['todoist.com', 'app.todoist.com']),
  dropbox: quiet('dropbox', 'Dropbox', 'dropbox.files', SITES.dropbox, ['www.dropbox.com']),
  figma: quiet('figma', 'Figma', 'figma.files', SITES.figma, ['www.figma.com']),
  airtable: quiet('airtable', 'Airtable', 'airtable.records', SITES.airtable, ['airtable.com']),
  hubspot: quiet('hubspot', 'HubSpot', 'hubspot.crm', SITES.hubspot, ['app.hubspot.com']),
  zoom: quiet('zoom', 'Zoom', 'zoom.meetings', SITES.zoom, ['zoom.us']),
  discord: quiet('discord', 'Discord', 'discord.messages', SITES.discord, ['discord.com']),
  x: quiet('x', 'X', 'x.posts', SITES.x, ['x.com', 'twitter.com']),
  linkedin: quiet('linkedin', 'LinkedIn', 'linkedin.posts', SITES.linkedin, ['www.linkedin.com']),
  stripe: quiet('stripe', 'Stripe', 'stripe.data', SITES.stripe, ['dashboard.stripe.com'], 'key'),
  shopify: quiet('shopify', 'Shopify', 'shopify.store', SITES.shopify, ['*.myshopify.com'], 'shop'),
};

export function isGoogleProduct(id: unknown): id is GoogleProduct {
  return isOneOf(id, GOOGLE_PRODUCTS);
}

export function isConnectorService(id: unknown): id is ConnectorService {
  return isOneOf(id, CONNECTOR_SERVICES);
}

export function isLocalService(id: unknown): id is (typeof LOCAL_SERVICES)[number] {
  return isOneOf(id, LOCAL_SERVICES);
}

/** Whether it can be connected from the Integrations page. */
export function isLiveService(id: unknown): id is ServiceId {
  return isGoogleProduct(id) || isOneOf(id, LIVE_CONNECTORS) || isLocalService(id);
}
