import { expect, test } from 'vitest';
import { knownPages } from './pages.ts';
import { normalizeSidebar, pinnedPages, railPages, togglePage, withMode } from './sidebar.ts';

const MAIN_RAIL = ['home', 'ask', 'agent', 'team-chat', 'notes', 'integrations', 'leaderboard'];

test('any stored value is cleaned, and the rail keeps the order of the table', () => {
  expect(
    normalizeSidebar({ mode: 'compact', pages: ['jobs', 'gone', 7, 'home', 'workspace'] }, knownPages(false)),
  ).toEqual({ mode: 'main', pages: ['home', 'team-chat', 'leaderboard', 'jobs'] });
  expect(railPages(undefined, 'jobs')).toEqual({ pinned: MAIN_RAIL, visiting: 'jobs', hidden: 15 });
  expect(railPages({ mode: 'all' }, 'workspace', knownPages(false))).toMatchObject({
    visiting: null,
    hidden: 0,
  });
});

test("toggling starts the user's own list, which outlives a change of mode", () => {
  expect(togglePage(undefined, 'home').mode).toBe('main');
  const own = togglePage(togglePage(undefined, 'jobs'), 'ask');
  expect(pinnedPages(own)).toEqual([
    'home',
    'agent',
    'team-chat',
    'notes',
    'jobs',
    'integrations',
    'leaderboard',
  ]);
  expect(pinnedPages(withMode(own, 'main'))).toEqual(MAIN_RAIL);
  expect(withMode(withMode(own, 'all'), 'custom')).toEqual(own);
});
