// What there is to show: pages, windows, settings blocks and the layers around the pages. The features come after the
// shell, so it cannot list them itself. The entry hands it the tables of `ui/app` before it draws anything.
import { isOneOf } from '../../shared/basics/records.ts';
import { Slot } from '../../shared/basics/slot.ts';
import type { PageId } from '../../shared/settings/pages.ts';
import type { ViewLoader } from '../kit/layout/deferred.tsx';
import type { OnboardingProps, PageProps } from './page-props.ts';
import type { SettingsBlockName } from './settings/block-places.ts';

/** `language`: wrapped in `SmallWindowLanguage`. `transparent`: only its own shapes show on the desktop. */
const WINDOW_TRAITS = {
  overlay: { language: true, transparent: true },
  alarm: { language: false, transparent: false },
  learn: { language: true, transparent: true },
  'meet-live': { language: true, transparent: false },
  pill: { language: true, transparent: true },
  notch: { language: true, transparent: true },
  sessions: { language: true, transparent: true },
  clipboard: { language: true, transparent: true },
  'language-panel': { language: false, transparent: true },
  feedback: { language: false, transparent: true },
  history: { language: true, transparent: true },
  fix: { language: true, transparent: true },
  recorder: { language: false, transparent: false },
  wake: { language: false, transparent: false },
  'song-listen': { language: false, transparent: false },
  'song-circle': { language: false, transparent: true },
  watch: { language: true, transparent: false },
};

type WindowRoute = keyof typeof WINDOW_TRAITS;

/** In drawing order. Each is mounted on every page and decides for itself when to show. */
export const FRAME_LAYERS = [
  /** The exception: mounted only on the route "progress". */
  'CelebrationOverlay',
  'DailyGoalPrompt',
  'XpToast',
  'ReviewPrompt',
  /** Draws nothing: it follows the sound-cue preferences for as long as the window lives. */
  'SoundSettingsFollower',
] as const;

export interface FrameViews extends Record<(typeof FRAME_LAYERS)[number], ViewLoader<PageProps>> {
  /** Takes the whole window on the first run, and on the route "onboarding". */
  OnboardingFlow: ViewLoader<OnboardingProps>;
}

export type PageViews = Record<
  PageId | 'settings' | 'changelog' | 'wrap' | 'recording',
  ViewLoader<PageProps>
>;
export type WindowViews = Record<WindowRoute, ViewLoader>;
export type SettingsBlockViews = Record<SettingsBlockName, ViewLoader<PageProps>>;

export interface ShellViews {
  pages: PageViews;
  windows: WindowViews;
  frame: FrameViews;
  settingsBlocks: SettingsBlockViews;
}

export const viewTables = new Slot<ShellViews>('viewTables');

export function shellViews(): ShellViews {
  const views = viewTables.current;
  if (!views) throw new Error('The tables of views are read before they are filled in.');
  return views;
}

function pageView(word: string): ViewLoader<PageProps> | undefined {
  return Object.entries(shellViews().pages).find(([page]) => page === word)?.[1];
}

/** A route that came from elsewhere may name a page that this version does not have. */
export function leadsSomewhere(route: string): boolean {
  return pageView(route.split('/')[0] ?? '') !== undefined;
}

/** A word without a page shows Home. */
export function pageFor(word: string) {
  const loader = pageView(word);
  return loader ? { word, loader } : { word: 'home', loader: shellViews().pages.home };
}

function isWindowRoute(route: string): route is WindowRoute {
  return isOneOf(route, Object.keys(WINDOW_TRAITS));
}

export function smallWindowFor(route: string) {
  return isWindowRoute(route) ? { ...WINDOW_TRAITS[route], loader: shellViews().windows[route] } : undefined;
}
