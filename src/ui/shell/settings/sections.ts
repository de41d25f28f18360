// Which sections the Settings page lists, and which of them a route names.
import { SETTINGS_PANES } from '../../../shared/settings/panes.ts';
import { phrase } from '../../kit/language/phrase.ts';
import { shellViews } from '../views.ts';
import { SECTION_PLACES, type BlockPlace, type SettingsSection } from './block-places.ts';

/** Only the titles that differ from their section's name. */
export const sectionTitles: Partial<Record<SettingsSection, string>> = { Keys: phrase('Keyboard shortcuts') };

/** The section's blocks that are built, in order. */
export function blocksOf(name: SettingsSection) {
  const places: readonly BlockPlace[] = SECTION_PLACES[name];
  return places.flatMap((place) => {
    const loader = shellViews().settingsBlocks[place.block];
    return loader ? [{ ...place, loader }] : [];
  });
}

/** A section with nothing in it is not listed. */
export function settingsSections(): SettingsSection[] {
  return SETTINGS_PANES.map(({ title }) => title).filter((section) => blocksOf(section).length > 0);
}

export function sectionSlug(name: SettingsSection): string {
  return SETTINGS_PANES.find(({ title }) => title === name)?.key ?? '';
}

/** The section that the route's second word names, else the first. */
export function sectionForRoute(route: string): SettingsSection {
  const [, slug] = route.split('/');
  const sections = settingsSections();
  return sections.find((section) => sectionSlug(section) === slug) ?? sections[0] ?? 'Keys';
}
