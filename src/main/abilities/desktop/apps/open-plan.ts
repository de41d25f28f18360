// Chooses between the installed app and its web version for a request such as "the Spotify desktop app". Pure.
import {
  launchableApps,
  matchApp,
  normalise,
  SCORE,
  suggestApps,
  type AppEntry,
  type AppMatch,
} from './names.ts';
import { WEB_VERSIONS, type WebVersion } from './web-versions.ts';

const LEADING_ARTICLE = /^(?:the|my) /;
const IN_THE_BROWSER = / (?:in|on)(?: the)? (?:browser|chrome|google chrome)$/;
const KIND_OF_APP =
  / (?:for windows|desktop app|desktop|web app|web version|web|website|site|online|app|application)$/;
const LEFTOVER_KIND = / (?:desktop|web)$/;
const WEB_WORDS = /\b(?:web|website|site|online|in (?:the )?browser|[io]n chrome|in google chrome)\b/;
const DESKTOP_WORDS = /\b(?:desktop|for windows|windows app|the app|app version)\b/;

export type OpenPlan =
  | ({ route: 'desktop' } & AppMatch)
  | { route: 'web'; web: WebVersion; reason: 'asked-for-web' | 'not-installed' }
  /** There is no index to go by. */
  | { route: 'unknown'; web: WebVersion | null }
  | { route: 'missing'; suggestions: string[]; web: WebVersion | null };

/** The app's own name within a request. */
export function bareName(request: string): string {
  return [LEADING_ARTICLE, IN_THE_BROWSER, KIND_OF_APP, LEFTOVER_KIND]
    .reduce((name, words) => name.replace(words, ''), normalise(request))
    .trim();
}

export function webVersionFor(request: string): WebVersion | null {
  const candidates = [normalise(request).replace(LEADING_ARTICLE, ''), bareName(request)];
  const found = WEB_VERSIONS.find(({ names }) => candidates.some((name) => names.includes(name)));
  return found ? { label: found.label, url: found.url } : null;
}

function asksForWeb(request: string): boolean {
  return WEB_WORDS.test(normalise(request));
}

function asksForDesktop(request: string): boolean {
  return DESKTOP_WORDS.test(normalise(request));
}

export function planOpen(request: string, entries: readonly AppEntry[]): OpenPlan {
  const launchable = launchableApps(entries);
  const own = launchable.filter(({ source }) => source !== 'app-paths');
  const registered = launchable.filter(({ source }) => source === 'app-paths');
  const bare = bareName(request) || normalise(request);
  const web = webVersionFor(request);

  const whole = matchApp(request, own);
  if (whole?.score === SCORE.exact) return { route: 'desktop', ...whole };
  if (web && asksForWeb(request)) return { route: 'web', web, reason: 'asked-for-web' };
  if (launchable.length === 0) return { route: 'unknown', web };

  const match = matchApp(bare, own) ?? matchApp(bare, registered);
  // With a web version at hand, a name that is merely spelt alike does not count as installed.
  if (match && (!web || match.score >= SCORE.words)) return { route: 'desktop', ...match };
  if (web && !asksForDesktop(request)) return { route: 'web', web, reason: 'not-installed' };
  return { route: 'missing', suggestions: suggestApps(bare, own), web };
}
