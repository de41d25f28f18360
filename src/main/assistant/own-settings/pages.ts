// The pages that Dorvane can be asked to open, by what they are called.
import { lazy } from '../../../shared/basics/lazy.ts';
import { anySpelling } from '../../../shared/language/arabic.ts';
import { ARABIC_PAGE_NAMES } from '../../../shared/settings/page-names.ts';
import { knownPages, type PageId, pageInfo } from '../../../shared/settings/pages.ts';
import { SETTINGS_PANES, type SettingsPane } from '../../../shared/settings/panes.ts';
import { either, wholeText } from '../../../shared/text/phrases.ts';
import type { PageRoute } from '../../core/windows/main-window.ts';
import { settingById } from './catalogue/catalogue.ts';
import { sameName, words } from './catalogue/names.ts';

interface AppPage {
  id: string;
  label: string;
  /** What stands on the page itself. */
  title: string;
  /** Inside the main window. */
  route: PageRoute;
  /** Whether it matches the whole of a normalised name. */
  words(name: string): boolean;
}

const IN_ARABIC: Readonly<Record<string, string>> = ARABIC_PAGE_NAMES;

/** «الملاحظات» also as «ملاحظات» and «ملاحظاتي». */
function inAnyForm(...names: readonly (string | undefined)[]): string {
  return anySpelling(
    names
      .filter(Boolean)
      .join('|')
      .replace(/(?:ال)?([\u0621-\u064A]{2,})/g, '(?:ال)?$1ي?'),
  );
}

interface Names extends Pick<AppPage, 'id' | 'title'> {
  names: string;
  /** What else it is called there. */
  arabic?: string;
  within?: string;
  route?: PageRoute;
}

function page({ id, title, names, arabic, within, route = `/${id}` }: Names): AppPage {
  const pattern = lazy(() => wholeText(names, inAnyForm(IN_ARABIC[title], arabic)));
  const label = within ? `${within} → ${title}` : title;
  return { id, label, title, route, words: (name) => pattern().test(name) };
}

const shownAs = (id: PageId) => pageInfo(id)?.label ?? id;

const listed = (id: PageId, names: string, arabic?: string) =>
  page({ id, title: shownAs(id), names, arabic });

export const MAIN_PAGES: readonly AppPage[] = [
  listed('home', 'home(?: page)?|main page|dashboard|start'),
  listed('notes', 'notes?|reminders?|my notes', 'التذكيرات'),
  listed('reader', 'read aloud|reader|reading|library|books?', 'القراءة|الكتب'),
  listed('jobs', '(?:background )?jobs?'),
  listed('scheduled', 'scheduled|routines?|schedules?|automations?', 'المهام المجدولة|الروتينات'),
  listed('meetings', 'meetings?|meeting notes|calls?|wraps?'),
  listed('ask', 'ask(?: (?:tab|page|my meetings|dorvane))?'),
  page({
    id: 'people',
    title: 'People',
    names: 'people|contacts',
    arabic: 'جهات الاتصال',
    within: 'Meetings',
    route: '/meetings/people',
  }),
  listed('integrations', 'integrations?|connections?|(?:connected )?accounts|connect'),
  listed('dictionary', 'dictionary|vocabulary|(?:my )?words', 'الكلمات|المفردات'),
  listed('snippets', '(?:snippet|text shortcut)s?'),
  listed('voice-shortcuts', '(?:voice )?shortcuts?|voice commands', 'الاختصارات|الأوامر الصوتية'),
  listed('styles', 'styles?|(?:style|tone) presets?', 'الأنماط'),
  page({ id: 'changelog', title: "What's new", names: 'changelog|whats new|release notes' }),
  page({ id: 'settings', title: 'Settings', names: 'settings|preferences|options', arabic: 'التفضيلات' }),
];

/** What the Settings page calls a pane, where that is not its title. */
const SHOWN_AS: Partial<Record<SettingsPane['key'], string>> = { keys: 'Keyboard shortcuts' };

const spoken = (name: string) => name.toLowerCase().replace('&', '(?:&|and)').replaceAll(' ', '(?: )?');

const PANE_PAGES = SETTINGS_PANES.map(({ key, title }) => {
  const heading = SHOWN_AS[key] ?? title;
  const name = either(spoken(title), spoken(heading));
  return page({
    id: `settings/${key}`,
    title,
    names: `(?:settings(?: )?(?:→|>|/|-)?(?: )?)?${name}(?: (?:settings|pane|tab))?`,
    arabic: `إعدادات ${IN_ARABIC[title]}|${IN_ARABIC[heading]}`,
    within: 'Settings',
  });
});

/** The list that the agent is given. */
export const DORVANE_PAGES: readonly AppPage[] = [...MAIN_PAGES, ...PANE_PAGES];

/** The rest of the sidebar goes by what stands there. */
const OTHER_PAGES = knownPages(false, false)
  .filter((id) => MAIN_PAGES.every((listedPage) => listedPage.id !== id))
  .map((id) => listed(id, spoken(shownAs(id))));

/** "The agent" is the page of that name before it is the pane of Settings. */
const EVERY_PAGE = [...MAIN_PAGES, ...OTHER_PAGES, ...PANE_PAGES];

export function resolvePage(given: unknown): AppPage | undefined {
  const name = words(given)
    .replace(/^(?:the|my|dorvanes?|صفحة|صفحه|شاشة|شاشه) /, '')
    .replace(/ (?:page|screen|tab|section|(?:في )?(?:dorvane|دورفين))$/, '');
  if (!name) return undefined;
  const pane = settingById(name)?.pane;
  return (
    EVERY_PAGE.find(({ id, label, route }) =>
      [id, route, route.slice(1), label].some((own) => sameName(own, name)),
    ) ??
    EVERY_PAGE.find((candidate) => candidate.words(name)) ??
    DORVANE_PAGES.find(({ id }) => id === `settings/${pane}` || id === pane)
  );
}
