// The apps and sites that can be opened by name, with the other ways they are said or misheard.
import { lazy } from '../../../../shared/basics/lazy.ts';
import { type AppSlot, WEB_APPS } from '../../../../shared/commands/default-apps.ts';
import { searchForm } from '../../../../shared/language/search.ts';

export interface Destination {
  label: string;
  /** Further spoken names, in lower case. */
  aliases?: readonly string[];
  /** The desktop app's name. */
  app?: string;
  /** A launch address that is no web page, or the page where there is no app. */
  url?: string;
  /** The web version of a desktop app. */
  web?: string;
  /** Whichever app the user has chosen for it. */
  slot?: AppSlot;
}

function site(label: string, url: string, ...aliases: string[]): Destination {
  return { label, url, aliases };
}

function app(label: string, name: string, ...aliases: string[]): Destination {
  return { label, app: name, aliases };
}

function appOrSite(label: string, web: string, ...aliases: string[]): Destination {
  return { label, app: label, web, aliases };
}

/** By main spoken name. */
const KNOWN: Record<string, Destination> = {
  email: {
    label: 'Email',
    slot: '@mail',
    aliases: ['mail', 'e-mail', 'inbox', 'الايميل', 'ايميلي', 'البريد', 'بريدي'],
  },
  calendar: { label: 'Calendar', slot: '@calendar', aliases: ['التقويم', 'تقويمي'] },

  youtube: site('YouTube', 'https://www.youtube.com/', 'يوتيوب', 'اليوتيوب'),
  'youtube music': site('YouTube Music', 'https://music.youtube.com/'),
  google: site('Google', 'https://www.google.com/', 'جوجل', 'غوغل'),
  gmail: site('Gmail', WEB_APPS.gmail, 'google mail', 'جيميل', 'الجيميل'),
  'google calendar': site('Google Calendar', WEB_APPS.googleCalendar),
  'google drive': site('Google Drive', 'https://drive.google.com/', 'drive', 'درايف'),
  'google docs': site('Google Docs', 'https://docs.google.com/document/', 'docs'),
  'google sheets': site('Google Sheets', 'https://docs.google.com/spreadsheets/', 'sheets'),
  'google maps': site('Google Maps', 'https://www.google.com/maps', 'maps', 'الخرائط'),
  'google meet': site('Google Meet', 'https://meet.google.com/', 'meet'),
  'google translate': site('Google Translate', 'https://translate.google.com/', 'translate', 'المترجم'),
  gemini: site('Gemini', 'https://gemini.google.com/', 'جيميناي'),
  perplexity: site('Perplexity', 'https://www.perplexity.ai/'),
  github: site('GitHub', 'https://github.com/', 'get hub', 'جيت هاب'),
  'stack overflow': site('Stack Overflow', 'https://stackoverflow.com/'),
  reddit: site('Reddit', 'https://www.reddit.com/', 'ريديت'),
  x: site('X', 'https://x.com/', 'twitter', 'تويتر'),
  facebook: site('Facebook', 'https://www.facebook.com/', 'فيسبوك', 'الفيسبوك', 'الفيس'),
  instagram: site('Instagram', 'https://www.instagram.com/', 'insta', 'انستجرام', 'انستغرام', 'انستا'),
  linkedin: site('LinkedIn', 'https://www.linkedin.com/', 'لينكد ان'),
  tiktok: site('TikTok', 'https://www.tiktok.com/', 'tick tock', 'تيك توك'),
  netflix: site('Netflix', 'https://www.netflix.com/', 'نتفليكس'),
  amazon: site('Amazon', 'https://www.amazon.com/', 'أمازون', 'امازون'),
  wikipedia: site('Wikipedia', 'https://www.wikipedia.org/', 'ويكيبيديا'),
  canva: site('Canva', 'https://www.canva.com/', 'كانفا'),
  trello: site('Trello', 'https://trello.com/'),

  chatgpt: appOrSite('ChatGPT', 'https://chatgpt.com/', 'chat gbt', 'شات جي بي تي'),
  claude: appOrSite('Claude', 'https://claude.ai/', 'clod', 'كلود'),
  spotify: appOrSite('Spotify', 'https://open.spotify.com/', 'سبوتيفاي'),
  whatsapp: appOrSite('WhatsApp', WEB_APPS.whatsapp, 'واتساب', 'الواتساب', 'واتس', 'الواتس'),
  telegram: appOrSite('Telegram', 'https://web.telegram.org/', 'تليجرام', 'تيليجرام'),
  slack: appOrSite('Slack', WEB_APPS.slack, 'سلاك'),
  teams: appOrSite('Microsoft Teams', WEB_APPS.teams, 'microsoft teams', 'تيمز'),
  discord: appOrSite('Discord', 'https://discord.com/app', 'ديسكورد'),
  zoom: appOrSite('Zoom', 'https://app.zoom.us/', 'زووم'),
  outlook: appOrSite('Outlook', WEB_APPS.outlookMail, 'اوتلوك'),
  notion: appOrSite('Notion', 'https://www.notion.so/', 'نوشن'),
  figma: appOrSite('Figma', 'https://www.figma.com/', 'فيجما'),

  chrome: app('Chrome', 'chrome', 'google chrome', 'كروم', 'الكروم', 'جوجل كروم'),
  edge: app('Edge', 'msedge', 'microsoft edge', 'ايدج'),
  firefox: app('Firefox', 'firefox', 'فايرفوكس'),
  brave: app('Brave', 'brave'),
  'vs code': app('VS Code', 'code', 'visual studio code', 'في اس كود'),
  cursor: app('Cursor', 'Cursor'),
  obsidian: app('Obsidian', 'Obsidian'),
  word: app('Word', 'winword', 'microsoft word', 'وورد', 'الوورد'),
  excel: app('Excel', 'excel', 'microsoft excel', 'اكسل', 'الاكسل'),
  powerpoint: app('PowerPoint', 'powerpnt', 'microsoft powerpoint', 'باوربوينت'),
  onenote: app('OneNote', 'onenote'),
  notepad: app('Notepad', 'notepad', 'نوت باد', 'المفكرة'),
  calculator: app('Calculator', 'Calculator', 'calc', 'الحاسبة', 'الآلة الحاسبة'),
  paint: app('Paint', 'mspaint', 'الرسام'),
  'file explorer': app('File Explorer', 'explorer', 'explorer', 'file manager', 'الملفات'),
  terminal: app('Terminal', 'Terminal', 'windows terminal'),
  powershell: app('PowerShell', 'powershell'),
  'task manager': app('Task Manager', 'taskmgr', 'مدير المهام'),
  vlc: app('VLC', 'vlc'),

  settings: site('Settings', 'ms-settings:', 'windows settings', 'الإعدادات', 'الاعدادات'),
  'microsoft store': site('Microsoft Store', 'ms-windows-store:'),
};

/** The name without what a recogniser adds or drops freely, such as the Arabic article. */
export function squeezed(name: string): string {
  return searchForm(name)
    .replace(/[\s'’-]/g, '')
    .replace(/^ال(?=.{3})/, '');
}

/** Every spoken name, longest first. */
export const ALIAS_INDEX = lazy(() =>
  Object.entries(KNOWN)
    .flatMap(([key, entry]) =>
      [key, ...(entry.aliases ?? [])].map((phrase) => ({ phrase, squeezed: squeezed(phrase), entry })),
    )
    .toSorted((first, second) => second.phrase.length - first.phrase.length),
);
