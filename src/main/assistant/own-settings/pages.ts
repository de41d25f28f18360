// The pages that the agent can open, by what they are called.
import { lazy } from '../../../shared/basics/lazy.ts';
import { type PageId, pageInfo } from '../../../shared/settings/pages.ts';
import { SETTINGS_PANES, type SettingsPane } from '../../../shared/settings/panes.ts';
import { either, wholeText } from '../../../shared/text/phrases.ts';
import type { PageRoute } from '../../core/windows/main-window.ts';
import { settingById } from './catalogue/catalogue.ts';
import { sameName, words } from './catalogue/names.ts';

interface AppPage {
  id: string;
  label: string;
  /** Inside the main window. */
  route: PageRoute;
  /** Whether it matches the whole of a normalised name. */
  words(name: string): boolean;
}

function page(id: string, label: string, names: string, route: PageRoute = `/${id}`): AppPage {
  const pattern = lazy(() => wholeText(names));
  return { id, label, route, words: (name) => pattern().test(name) };
}

const listed = (id: PageId, names: string) => page(id, pageInfo(id)?.label ?? id, names);

export const MAIN_PAGES: readonly AppPage[] = [
  listed('home', 'home(?: page)?|main page|dashboard|start'),
  listed('notes', 'notes?|reminders?|my notes'),
  listed('reader', 'read aloud|reader|reading|library|books?'),
  listed('jobs', '(?:background )?jobs?'),
  listed('scheduled', 'scheduled|routines?|schedules?|automations?'),
  listed('meetings', 'meetings?|meeting notes|calls?|wraps?'),
  listed('ask', 'ask(?: (?:tab|page|my meetings|dorvane))?'),
  page('people', 'Meetings → People', 'people|contacts', '/meetings/people'),
  listed('integrations', 'integrations?|connections?|(?:connected )?accounts|connect'),
  listed('dictionary', 'dictionary|vocabulary|(?:my )?words'),
  listed('snippets', '(?:snippet|text shortcut)s?'),
  listed('voice-shortcuts', '(?:voice )?shortcuts?|voice commands'),
  listed('styles', 'styles?|(?:style|tone) presets?'),
  page('changelog', "What's new", 'changelog|whats new|release notes'),
  page('settings', 'Settings', 'settings|preferences|options'),
];

/** What the Settings page calls a pane, where that is not its title. */
const SHOWN_AS: Partial<Record<SettingsPane['key'], string>> = { keys: 'Keyboard shortcuts' };

const spoken = (name: string) => name.toLowerCase().replace('&', '(?:&|and)').replaceAll(' ', '(?: )?');

const PANE_PAGES = SETTINGS_PANES.map(({ key, title }) => {
  const name = either(spoken(title), spoken(SHOWN_AS[key] ?? title));
  return page(
    `settings/${key}`,
    `Settings → ${title}`,
    `(?:settings(?: )?(?:→|>|/|-)?(?: )?)?${name}(?: (?:settings|pane|tab))?`,
  );
});

export const DORVANE_PAGES: readonly AppPage[] = [...MAIN_PAGES, ...PANE_PAGES];

export function resolvePage(given: unknown): AppPage | undefined {
  const name = words(given)
    .replace(/^(?:the|my|dorvanes?) /, '')
    .replace(/ (?:page|screen|tab|section)$/, '');
  if (!name) return undefined;
  const pane = settingById(name)?.pane;
  return (
    DORVANE_PAGES.find(({ id, label, route }) =>
      [id, route, route.slice(1), label].some((own) => sameName(own, name)),
    ) ??
    DORVANE_PAGES.find((candidate) => candidate.words(name)) ??
    DORVANE_PAGES.find(({ id }) => id === `settings/${pane}` || id === pane)
  );
}
