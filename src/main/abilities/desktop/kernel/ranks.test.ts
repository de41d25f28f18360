import { expect, test } from 'vitest';
import { fingerprintDiff, transitionHappened } from './action-proof.ts';
import { rankAdapters, unsupportedReason, type ActionKind, type AdapterContext } from './adapter-ranks.ts';

test.each<[ActionKind, AdapterContext, string, RegExp]>([
  [
    'activate',
    { inBrowser: true, hasUiaTree: true },
    'chrome windows-uia keyboard vision-desktop pixels',
    /^$/,
  ],
  ['navigate', { hasUiaTree: true, canSeePixels: false }, 'windows-uia', /^$/],
  ['activate', {}, 'vision-desktop pixels', /^$/],
  ['launch', {}, 'windows-uia shell', /^$/],
  ['read', { onDisk: true, inBrowser: true }, 'shell', /^$/],
  ['activate', { canSeePixels: false }, '', /^Nothing on this machine can reach that/],
  ['domain', { app: 'Figma', inBrowser: true }, '', /^Figma does not expose/],
])('%s with %j', (kind, context, adapters, warning) => {
  const fits = rankAdapters(kind, context);
  expect(fits.map((fit) => fit.adapter).join(' ')).toBe(adapters);
  expect(unsupportedReason(kind, context) ?? '').toMatch(warning);
});

test('only what both fingerprints hold is compared', () => {
  const before = { window: 'A', process: 'P', app: { page: '1', zoom: '1' } };
  const after = { window: 'B', app: { page: '2' } };
  expect(fingerprintDiff(before, after)).toEqual(['window', 'app.page']);
  expect(transitionHappened('activate', before, after)).toBe('yes');
  expect(transitionHappened('activate', before, before)).toBe('no');
  expect(transitionHappened('enter-text', before, after)).toBe('unverifiable');
});
