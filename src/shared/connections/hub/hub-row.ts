// Nothing calls it yet: the records of the hub, which is everything that the user can connect, in titled sections.
import type { BrowserId } from '../../browser/browsers.ts';
import { wordSet } from '../../text/word-sets.ts';

/** In the order of display. */
export const SECTION_TITLES = {
  google: 'Google',
  messages: 'Messages and calls',
  work: 'Notes and work',
  business: 'Sales and payments',
  build: 'Building and data',
  ai: 'AI apps',
  yours: 'Your own connectors',
  browsers: 'Browsers',
  phone: 'Phone',
} as const;

export type SectionId = keyof typeof SECTION_TITLES;

export const SECTION_ORDER: readonly SectionId[] = [
  'google',
  'messages',
  'work',
  'business',
  'build',
  'ai',
  'yours',
  'browsers',
  'phone',
];

/** The best first. */
export const STATUS_ORDER = ['working', 'attention', 'off', 'unavailable', 'soon'] as const;

export type HubStatus = (typeof STATUS_ORDER)[number];

/** @public Nothing calls it yet */
export const STATUS_WORDS: Readonly<Record<HubStatus, string>> = {
  working: 'Working',
  off: 'Not connected',
  attention: 'Needs you',
  soon: 'Coming soon',
  unavailable: 'Not set up yet',
};

type HubLogo =
  | { kind: 'service'; id: string }
  | { kind: 'connector'; id: string; logo: string | null; mark: string | null; name: string }
  | { kind: 'browser'; id: BrowserId }
  | { kind: 'claude' | 'plus' | 'phone' };

/** A dialog that a button opens. */
type HubModal =
  | { kind: 'google' | 'telegram' | 'claude' | 'add-connector' }
  | { kind: 'service' | 'connector' | 'directory-key' | 'browser'; id: string };

export type HubAction =
  | { kind: 'modal'; modal: HubModal }
  | { kind: 'google'; product?: string }
  | { kind: 'service' | 'connector' | 'sign-in' | 'directory'; id: string }
  | { kind: 'url'; url: string }
  | { kind: 'browser'; id?: string }
  | { kind: 'status' | 'claude' };

/** A button without an action is not offered. */
export interface HubRow {
  id: string;
  section: SectionId;
  label: string;
  logo: HubLogo;
  status: HubStatus;
  account: string | null;
  detail: string;
  install: HubAction | null;
  open: HubAction | null;
  refresh: HubAction | null;
  manage: HubAction | null;
}

export interface HubSection {
  id: SectionId;
  title: string;
  rows: HubRow[];
}

/** Services and entries of the connector directory. */
const CATEGORY: readonly [SectionId, ReadonlySet<string>][] = [
  ['messages', wordSet('slack telegram discord zoom')],
  ['work', wordSet('notion obsidian linear figma jira asana trello todoist clickup airtable dropbox')],
  ['business', wordSet('stripe shopify hubspot intercom')],
  ['build', wordSet('sentry supabase vercel huggingface deepwiki context7 cloudflare-docs')],
];

export function sectionFor(id?: string | null): SectionId {
  return CATEGORY.find(([, ids]) => ids.has(id ?? ''))?.[0] ?? 'yours';
}

/** The web app of each. */
const OPEN_URLS: Readonly<Partial<Record<string, string>>> = {
  calendar: 'https://calendar.google.com/',
  gmail: 'https://mail.google.com/',
  meet: 'https://meet.google.com/',
  docs: 'https://docs.google.com/document/',
  sheets: 'https://docs.google.com/spreadsheets/',
  drive: 'https://drive.google.com/',
  slack: 'https://app.slack.com/',
  notion: 'https://www.notion.so/',
  telegram: 'https://web.telegram.org/',
  linear: 'https://linear.app/',
  figma: 'https://www.figma.com/files',
  stripe: 'https://dashboard.stripe.com/',
  sentry: 'https://sentry.io/',
  supabase: 'https://supabase.com/dashboard',
  vercel: 'https://vercel.com/dashboard',
  huggingface: 'https://huggingface.co/',
  intercom: 'https://app.intercom.com/',
  deepwiki: 'https://deepwiki.com/',
  context7: 'https://context7.com/',
  'cloudflare-docs': 'https://developers.cloudflare.com/',
};

/** Opens the web app of a service, where it has one. */
export function openUrl(id: string): HubAction | null {
  const url = OPEN_URLS[id];
  return url ? { kind: 'url', url } : null;
}
