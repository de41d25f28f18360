import { expect, it } from 'vitest';
import type { UpdateState } from '../../shared/updates/update-state.ts';
import { VIEWS } from '../app/views.ts';
import { normaliseRoute } from './route.ts';
import { sectionForRoute, sectionSlug, SETTINGS_SECTIONS } from './settings/sections.ts';
import { tourCardPosition } from './tour/card-position.ts';
import { requiredStep } from './updates/update-texts.ts';
import { viewTables } from './views.ts';

it('follows moved routes and finds the settings section', () => {
  expect(['meetings/ask/7', 'folders', 'foldersx'].map(normaliseRoute)).toEqual([
    'ask',
    'team-chat/folders',
    'foldersx',
  ]);
  viewTables.fill(VIEWS);
  expect(sectionSlug('Voice & languages')).toBe('voice-and-languages');
  expect(sectionForRoute('settings/appearance')).toBe('Appearance');
  expect(sectionForRoute('settings/Appearance')).toBe(SETTINGS_SECTIONS[0]);
});

const box = (top: number, left: number) => ({ top, left, width: 100, height: 40 });

it.each([
  ['center', box(0, 0), 'ltr', 300, 330],
  ['bottom', null, 'ltr', 576, 636],
  ['bottom', null, 'rtl', 576, 24],
  ['bottom', box(100, 900), 'ltr', 160, 648],
  ['bottom', box(700, 50), 'ltr', 480, 50],
  ['top', box(100, 50), 'ltr', 160, 50],
  ['start', box(100, 450), 'ltr', 100, 90],
  ['start', box(100, 450), 'rtl', 100, 570],
  ['end', box(100, 700), 'ltr', 116, 580],
  ['start', box(100, 50), 'ltr', 160, 50, 480],
  ['bottom', { ...box(30, 50), height: 700 }, 'ltr', 588, 50, 480],
] as const)(
  'the tour card for %s of %j in %s stands at %i, %i',
  (placement, target, direction, top, left, width: number = 1000) => {
    expect(tourCardPosition(placement, target, 200, direction, { width, height: 800 })).toEqual({
      top,
      left,
    });
  },
);

const REQUIRED: UpdateState = {
  stage: 'idle',
  version: '2.0.0',
  received: 0,
  total: 0,
  error: null,
  justUpdated: null,
  lastFailure: null,
  tooOld: null,
  required: '2.0.0',
  via: 'install',
  mandatory: true,
};

it.each<[Partial<UpdateState>, boolean, string, string | null]>([
  [{}, false, 'Update now', 'now'],
  [{ stage: 'installing', via: 'store' }, false, 'Updating…', null],
  [{ stage: 'ready', via: 'store' }, false, 'Open the Microsoft Store', 'now'],
  [{ stage: 'failed', via: 'website' }, false, 'Download the new version', 'now'],
  [{ stage: 'ready' }, false, 'Update and restart', 'install'],
  [{ stage: 'ready' }, true, 'Updating…', null],
  [{ lastFailure: { text: 'It did not land.' } }, false, 'Try again', 'now'],
  [{ stage: 'available', lastFailure: { text: 'It did not land.' } }, false, 'Downloading…', null],
])('a mandatory update with %j (busy: %s) offers "%s"', (change, busy, button, operation) => {
  expect(requiredStep({ ...REQUIRED, ...change }, busy)).toMatchObject({ button, operation });
});
