// Which sections the Settings page lists, and which of them a route names.
import { SETTINGS_PANES } from '../../../shared/settings/panes.ts';
import { phrase } from '../../kit/language/phrase.ts';
import { shellViews } from '../views.ts';
import { SECTION_PLACES, type BlockPlace, type SettingsSection } from './block-places.ts';

/** Only the titles that differ from their section's name. */
export const sectionTitles: Partial<Record<SettingsSection, string>> = { Keys: phrase('Keyboard shortcuts') };

/** The section's blocks, in order. */
export function blocksOf(name: SettingsSection) {
  const places: readonly BlockPlace[] = SECTION_PLACES[name];
  return places.map((place) => ({ ...place, loader: shellViews().settingsBlocks[place.block] }));
}

export const SETTINGS_SECTIONS: readonly SettingsSection[] = SETTINGS_PANES.map(({ title }) => title);

export function sectionSlug(name: SettingsSection): string {
  return SETTINGS_PANES.find(({ title }) => title === name)?.key ?? '';
}

/** The section that the route's second word names, else the first. */
export function sectionForRoute(route: string): SettingsSection {
  const [, slug] = route.split('/');
  return SETTINGS_SECTIONS.find((section) => sectionSlug(section) === slug) ?? 'Keys';
}
