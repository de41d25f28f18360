// Every address that the program reaches out to, in one table, so that any client can be pointed elsewhere.
//
//   DORVANE_ADDRESS_<NAME>   replaces one row: DORVANE_ADDRESS_DNS_CLOUDFLARE for `dnsCloudflare`.
//   DORVANE_OUTSIDE_ORIGIN   catches all the others: https://host/path becomes <that origin>/host/path.
import { liesAt } from '../../../shared/browser/lies-at.ts';

const OUTSIDE_ADDRESSES = {
  // Public resolvers go by number: they are asked exactly when names do not resolve.
  dnsGoogle: 'https://8.8.8.8/resolve',
  dnsGoogleSecondary: 'https://8.8.4.4/resolve',
  dnsCloudflare: 'https://1.1.1.1/dns-query',
  modelHub: 'https://huggingface.co',
  /** The model that fills in Arabic vowel marks is part of a project's source. */
  tashkeelModel: 'https://raw.githubusercontent.com/mush42/libtashkeel',
  /** Named to the person, who installs it. */
  visualCppRuntime: 'https://aka.ms/vs/17/release/vc_redist.x64.exe',
  bookCatalogue: 'https://gutendex.com',
  /** Openly licensed music and sound effects. */
  soundCatalogue: 'https://api.openverse.org',
  webSearchPage: 'https://html.duckduckgo.com',
  githubSite: 'https://github.com',
  githubApi: 'https://api.github.com',
  // Programs that run language models on the person's own computer.
  ollama: 'http://127.0.0.1:11434/v1',
  lmStudio: 'http://127.0.0.1:1234/v1',
  // The connected services. Google has one address for each of its APIs.
  googleAccounts: 'https://accounts.google.com',
  googleOauth: 'https://oauth2.googleapis.com',
  googleCalendar: 'https://www.googleapis.com/calendar/v3',
  googleDocs: 'https://docs.googleapis.com/v1',
  googleDrive: 'https://www.googleapis.com/drive/v3',
  googleMail: 'https://gmail.googleapis.com/gmail/v1',
  googleMeet: 'https://meet.googleapis.com/v2',
  googleSheets: 'https://sheets.googleapis.com/v4',
  airtableApi: 'https://api.airtable.com/v0',
  asanaApi: 'https://app.asana.com/api/1.0',
  clickupApi: 'https://api.clickup.com/api/v2',
  discordApi: 'https://discord.com/api/v10',
  dropboxApi: 'https://api.dropboxapi.com/2',
  dropboxContent: 'https://content.dropboxapi.com/2',
  dropboxOauth: 'https://api.dropboxapi.com/oauth2',
  figmaApi: 'https://api.figma.com/v1',
  hubspotApi: 'https://api.hubapi.com',
  linearApi: 'https://api.linear.app',
  linkedinApi: 'https://api.linkedin.com',
  notionApi: 'https://api.notion.com/v1',
  stripeApi: 'https://api.stripe.com/v1',
  todoistApi: 'https://api.todoist.com/api/v1',
  trelloApi: 'https://api.trello.com/1',
  xApi: 'https://api.x.com/2',
  zoomApi: 'https://api.zoom.us/v2',
  zoomOauth: 'https://zoom.us/oauth',
  slackApi: 'https://slack.com/api',
  /** Each address below it holds the bot's token. */
  telegramApi: 'https://api.telegram.org',
  // Opened in the person's browser.
  claudeConnectors: 'https://claude.ai/settings/connectors',
  gmailSite: 'https://mail.google.com',
  slackSite: 'https://app.slack.com',
  whatsappSite: 'https://web.whatsapp.com/',
  messengerSite: 'https://www.facebook.com/messages/',
  facebookSite: 'https://www.facebook.com/',
  instagramSite: 'https://www.instagram.com/direct/inbox/',
  adobeExpress: 'https://express.adobe.com',
  // Opened in the person's browser, and read there.
  chatgptSite: 'https://chatgpt.com',
  claudeSite: 'https://claude.ai',
  geminiSite: 'https://gemini.google.com',
  googleSearch: 'https://www.google.com/search',
  webSearch: 'https://duckduckgo.com/',
  /** Names a song from a fingerprint of its sound. It is not a published interface. */
  shazamTags: 'https://amp.shazam.com/discovery/v5',
  shazamSite: 'https://www.shazam.com',
  // Where songs are played.
  spotifyPlayer: 'https://open.spotify.com',
  appleMusic: 'https://music.apple.com',
  youtubeMusic: 'https://music.youtube.com',
  youtubeSite: 'https://www.youtube.com',
  anghamiPlayer: 'https://play.anghami.com',
  deezerSite: 'https://www.deezer.com',
  soundcloudSite: 'https://soundcloud.com',
  // The history of pages and domains.
  webArchive: 'https://web.archive.org',
  archiveAvailable: 'https://archive.org/wayback/available',
  domainRecords: 'https://rdap.org/domain',
  certificates: 'https://crt.sh',
  // Never fetched. It stands for "the internet" when the system is asked which proxy to use.
  anyOutsideHost: 'https://example.com',
} satisfies Record<string, string>;

export type OutsideName = keyof typeof OUTSIDE_ADDRESSES;

function isOutsideName(name: string): name is OutsideName {
  return Object.hasOwn(OUTSIDE_ADDRESSES, name);
}

/** A port that fetch refuses: until the local API has its own, no token can reach a stranger's server. */
const LOCAL_API_NOT_STARTED = 'http://127.0.0.1:9';

let localApiOrigin = LOCAL_API_NOT_STARTED;

function fromEnvironment(name: string): string {
  return (process.env[name] ?? '').trim().replace(/\/+$/, '');
}

export function outsideAddress(name: OutsideName): string {
  const variable = `DORVANE_ADDRESS_${name.replace(/[A-Z]/g, '_$&').toUpperCase()}`;
  return fromEnvironment(variable) || outsideUrl(OUTSIDE_ADDRESSES[name]);
}

/** For an outside address that is only known at run time, such as a profile picture's. */
export function outsideUrl(url: string): string {
  const catchAll = fromEnvironment('DORVANE_OUTSIDE_ORIGIN');
  return catchAll ? url.replace(/^https?:\/\//, () => `${catchAll}/`) : url;
}

/** Where to open a page whose real address was checked: an override of its row holds for it too. */
export function openableUrl(url: string): string {
  const row = Object.keys(OUTSIDE_ADDRESSES)
    .filter(isOutsideName)
    .find((name) => url.startsWith(`${OUTSIDE_ADDRESSES[name]}/`));
  return row ? outsideAddress(row) + url.slice(OUTSIDE_ADDRESSES[row].length) : outsideUrl(url);
}

/** True unless a hosted product API was named. */
export function usesLocalApi(): boolean {
  return !fromEnvironment('DORVANE_API_ORIGIN');
}

/** The product API, without a trailing slash. Ask at each use: the local API gets its port as it starts. */
export function apiOrigin(): string {
  return fromEnvironment('DORVANE_API_ORIGIN') || localApiOrigin;
}

/** Where the pages that open in the browser are: with the API, unless they were given an origin of their own. */
export function siteOrigin(): string {
  return fromEnvironment('DORVANE_SITE_ORIGIN') || apiOrigin();
}

/** Of a hosted service, for those who are told who asks; empty without one. */
export function publicSite(): string {
  return fromEnvironment('DORVANE_SITE_ORIGIN');
}

export function contactEmail(): string {
  return fromEnvironment('DORVANE_CONTACT_EMAIL');
}

/** Null while the local API is down. */
export function setLocalApiOrigin(origin: string | null): void {
  localApiOrigin = origin ?? LOCAL_API_NOT_STARTED;
}

/** True for the domain of a hosted service (`DORVANE_DOMAIN`) and every host under it. */
export function isOurHost(host: string): boolean {
  const domain = fromEnvironment('DORVANE_DOMAIN').toLowerCase();
  return liesAt(host.toLowerCase(), domain);
}
