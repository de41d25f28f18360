// The kind of site that an address belongs to. The address never leaves.
import { asTrimmed } from '../../basics/records.ts';
import { registrableDomain } from '../../browser/lies-at.ts';
import { isListed } from '../task-kind.ts';
import type { ValueOf } from './schema.ts';

/** Names between blanks; "name.*" stands for the name under any top-level domain. */
type SiteRow = readonly [ValueOf<'siteCat'>, string];

const SCHEME = /^[a-z][a-z0-9+.-]*:\/\//i;
const LOCAL_HOST = /^localhost$|^\d{1,3}(?:\.\d{1,3}){3}$|\.(?:local|internal)$/;

/** Hosts of single services, whose domain as a whole is something else. */
const SITE_TABLE: readonly SiteRow[] = [
  [
    'email',
    'mail.google.com outlook.live.com outlook.office.com outlook.office365.com mail.yahoo.com mail.proton.me',
  ],
  [
    'docs',
    'docs.google.com drive.google.com sheets.google.com slides.google.com calendar.google.com onedrive.live.com',
  ],
  ['meeting', 'meet.google.com teams.microsoft.com'],
  ['maps', 'maps.google.*'],
  ['ai_assistant', 'gemini.google.com aistudio.google.com notebooklm.google.com copilot.microsoft.com'],
  ['dev_tools', 'aws.amazon.com console.aws.amazon.com'],
];

const DOMAIN_TABLE: readonly SiteRow[] = [
  ['search', 'google.* bing.* duckduckgo.* yahoo.* yandex.* baidu.* ecosia.* brave.* startpage.* kagi.*'],
  ['email', 'gmail.com outlook.com proton.me protonmail.com hey.com zoho.com icloud.com live.com'],
  ['chat', 'slack.com discord.com whatsapp.com telegram.org t.me messenger.com signal.org chatwork.com'],
  ['meeting', 'zoom.us zoom.com webex.com whereby.com'],
  ['social', 'facebook.com instagram.com x.com twitter.com linkedin.com tiktok.com reddit.com'],
  ['social', 'threads.net threads.com pinterest.com snapchat.com quora.com medium.com substack.com'],
  ['docs', 'notion.so notion.site office.com sharepoint.com dropbox.com box.com airtable.com coda.io'],
  [
    'docs',
    'evernote.com canva.com figma.com miro.com trello.com asana.com clickup.com monday.com atlassian.net',
  ],
  ['code_host', 'github.com githubusercontent.com gitlab.com bitbucket.org codeberg.org'],
  [
    'dev_tools',
    'stackoverflow.com stackexchange.com npmjs.com pypi.org vercel.com netlify.com cloudflare.com',
  ],
  [
    'dev_tools',
    'amazonaws.com azure.com mozilla.org readthedocs.io docker.com huggingface.co replit.com codepen.io',
  ],
  [
    'video',
    'youtube.com youtu.be vimeo.com twitch.tv netflix.com dailymotion.com spotify.com soundcloud.com',
  ],
  ['shopping', 'amazon.* ebay.* jumia.* aliexpress.com noon.com etsy.com shopify.com walmart.com'],
  ['shopping', 'temu.com shein.com ikea.com'],
  ['news', 'bbc.co.uk bbc.com cnn.com nytimes.com theguardian.com reuters.com aljazeera.com aljazeera.net'],
  ['news', 'bloomberg.com wsj.com apnews.com youm7.com masrawy.com ahram.org.eg ycombinator.com'],
  ['ai_assistant', 'chatgpt.com openai.com claude.ai anthropic.com perplexity.ai deepseek.com poe.com'],
  ['ai_assistant', 'grok.com x.ai mistral.ai'],
  [
    'finance',
    'paypal.com stripe.com wise.com revolut.com binance.com coinbase.com instapay.eg cibeg.com nbe.com.eg',
  ],
];

function lookUp(table: readonly SiteRow[], name: string): ValueOf<'siteCat'> | undefined {
  return table.find(([, names]) => isListed(name, names))?.[0];
}

export function siteCategory(address: unknown): ValueOf<'siteCat'> {
  const given = asTrimmed(address);
  const host = URL.parse(SCHEME.test(given) ? given : `https://${given}`)?.hostname.toLowerCase();
  if (!host) return 'unknown';
  if (LOCAL_HOST.test(host)) return 'local';
  return lookUp(SITE_TABLE, host) ?? lookUp(DOMAIN_TABLE, registrableDomain(host)) ?? 'other';
}
