// Which sections the Settings page lists, and which of them a route names.
import { phrase } from '../../kit/language/phrase.ts';
import { shellViews } from '../views.ts';
import { SECTION_PLACES, type BlockPlace, type SettingsSection } from './block-places.ts';

/** Only the titles that differ from their section's name. */
export const sectionTitles: Partial<Record<SettingsSection, string>> = { Keys: phrase('Keyboard shortcuts') };

/** The section's blocks that are built, in order. */
export function blocksOf(name: SettingsSection) {
  const places: readonly BlockPlace[] = SECTION_PLACES.find(({ section }) => section === name)?.places ?? [];
  return places.flatMap((place) => {
    const loader = shellViews().settingsBlocks[place.block];
    return loader ? [{ ...place, loader }] : [];
  });
}

/** A section with nothing in it is not listed. */
export function settingsSections(): SettingsSection[] {
  return SECTION_PLACES.map(({ section }) => section).filter((section) => blocksOf(section).length > 0);
}

export function sectionSlug(name: string): string {
  return name
    .toLowerCase()
    .replaceAll('&', 'and')
    .replace(/[^a-z0-9]+/g, '-')
    .replace(/^-|-$/g, '');
}

/** The section that the route's second word names, else the first. */
export function sectionForRoute(route: string): SettingsSection {
  const [, slug] = route.split('/');
  const sections = settingsSections();
  return sections.find((section) => sectionSlug(section) === slug) ?? sections[0] ?? 'Keys';
}
