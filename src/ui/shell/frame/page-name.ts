// What the page of a route is called, and what it is a part of, in English: in the window's title, and by a screen
// reader that arrives there.
import { pageInfo } from '../../../shared/settings/pages.ts';
import { phrase } from '../../kit/language/phrase.ts';
import { firstWord } from '../route.ts';
import { sectionForRoute, sectionTitles } from '../settings/sections.ts';
import { pageFor } from '../views.ts';

/** Of the pages that the rail does not list. */
const UNLISTED: Record<string, string> = {
  changelog: phrase('What changed'),
  wrap: phrase('Meeting'),
  recording: phrase('Cut a recording by its words'),
};

export function pageNames(route: string): string[] {
  const { word } = pageFor(firstWord(route));
  if (word !== 'settings') return [pageInfo(word)?.label ?? UNLISTED[word] ?? word];
  const section = sectionForRoute(route);
  return [sectionTitles[section] ?? section, phrase('Settings')];
}
