// The well-known apps that also run in a browser, and whether a tab already shows one.
import { liesAt } from '../../../../shared/browser/lies-at.ts';

export interface WebVersion {
  label: string;
  url: string;
}

const MESSENGER_URL = 'https://www.facebook.com/messages/';

const row = (label: string, url: string, ...names: string[]) => ({ label, url, names });

/** The names are in normal form, without a leading "the" or "my". */
export const WEB_VERSIONS: readonly (WebVersion & { names: readonly string[] })[] = [
  row('WhatsApp Web', 'https://web.whatsapp.com/', 'whatsapp', 'whats app', 'واتساب', 'واتس اب', 'واتس'),
  row('Telegram Web', 'https://web.telegram.org/', 'telegram', 'تيليجرام', 'تليجرام'),
  row('Messenger on Facebook', MESSENGER_URL, 'messenger', 'facebook messenger', 'ماسنجر'),
  row('Facebook on the web', 'https://www.facebook.com/', 'facebook', 'فيسبوك', 'فيس بوك'),
  row('Instagram on the web', 'https://www.instagram.com/', 'instagram', 'انستجرام', 'انستغرام'),
  row('X on the web', 'https://x.com/', 'x', 'twitter', 'تويتر'),
  row('LinkedIn on the web', 'https://www.linkedin.com/', 'linkedin'),
  row('TikTok on the web', 'https://www.tiktok.com/', 'tiktok', 'tik tok', 'تيك توك'),
  row('Discord on the web', 'https://discord.com/app', 'discord'),
  row('Slack on the web', 'https://app.slack.com/client', 'slack'),
  row('Teams on the web', 'https://teams.microsoft.com/', 'teams', 'microsoft teams'),
  row('Zoom on the web', 'https://app.zoom.us/wc', 'zoom'),
  row('Google Meet', 'https://meet.google.com/', 'google meet', 'meet'),
  row('Gmail', 'https://mail.google.com/', 'gmail', 'google mail', 'جيميل'),
  row('Outlook on the web', 'https://outlook.live.com/mail/', 'outlook', 'microsoft outlook', 'hotmail'),
  row('Google Calendar', 'https://calendar.google.com/', 'google calendar'),
  row('Google Drive', 'https://drive.google.com/', 'google drive', 'drive'),
  row('Google Docs', 'https://docs.google.com/document/', 'google docs'),
  row('Google Sheets', 'https://docs.google.com/spreadsheets/', 'google sheets'),
  row('Word on the web', 'https://word.cloud.microsoft/', 'word', 'microsoft word'),
  row('Excel on the web', 'https://excel.cloud.microsoft/', 'excel', 'microsoft excel'),
  row('PowerPoint on the web', 'https://powerpoint.cloud.microsoft/', 'powerpoint', 'microsoft powerpoint'),
  row('Notion on the web', 'https://www.notion.so/', 'notion'),
  row('Trello on the web', 'https://trello.com/', 'trello'),
  row('Figma on the web', 'https://www.figma.com/', 'figma'),
  row('Canva on the web', 'https://www.canva.com/', 'canva'),
  row('ChatGPT on the web', 'https://chatgpt.com/', 'chatgpt', 'chat gpt'),
  row('Claude on the web', 'https://claude.ai/', 'claude'),
  row("Spotify's web player", 'https://open.spotify.com/', 'spotify', 'سبوتيفاي'),
  row('YouTube Music', 'https://music.youtube.com/', 'youtube music'),
  row('YouTube', 'https://www.youtube.com/', 'youtube', 'يوتيوب'),
  row('Apple Music on the web', 'https://music.apple.com/', 'apple music'),
  row('Anghami on the web', 'https://play.anghami.com/', 'anghami', 'انغامي'),
  row('Netflix on the web', 'https://www.netflix.com/', 'netflix', 'نتفليكس'),
];

/** With its port and without "www."; empty when the text is no address. */
function webHost(address: string): string {
  return URL.parse(address)?.host.replace(/^www\./, '') ?? '';
}

export function tabShowsWebVersion(tabAddress: string, web: Pick<WebVersion, 'url'>): boolean {
  const [shown, wanted] = [webHost(tabAddress), webHost(web.url)];
  if (!shown || !wanted) return false;
  const isOn = (host: string) => liesAt(shown, host);
  if (web.url !== MESSENGER_URL) return isOn(wanted);
  // Any other page of Facebook is not Messenger.
  return isOn('messenger.com') || (isOn(wanted) && /^\/messages\b/i.test(new URL(tabAddress).pathname));
}
