import { expect, test } from 'vitest';
import { fingerprintDiff, mustNotClaimComplete, transitionHappened } from './action-proof.ts';
import {
  capabilityPreview,
  rankAdapters,
  unsupportedReason,
  type ActionKind,
  type AdapterContext,
} from './adapters.ts';
import { nameOfUid, parsePages } from './background-pages.ts';
import { chooseSurface, type SurfaceAction } from './surface-choice.ts';

test.each<[ActionKind, AdapterContext, string, RegExp]>([
  [
    'activate',
    { inBrowser: true, hasUiaTree: true },
    'chrome windows-uia keyboard vision-desktop pixels',
    /^$/,
  ],
  ['navigate', { hasUiaTree: true, canSeePixels: false }, 'windows-uia', /^$/],
  ['activate', {}, 'vision-desktop pixels', /^I can try this by reading .* not be able to prove it worked/],
  ['launch', {}, 'windows-uia shell', /^$/],
  ['read', { onDisk: true, inBrowser: true }, 'shell', /^$/],
  ['activate', { canSeePixels: false }, '', /^Nothing on this machine can reach that/],
  ['domain', { app: 'Figma', inBrowser: true }, '', /^Figma does not expose/],
])('%s with %j', (kind, context, adapters, warning) => {
  const fits = rankAdapters(kind, context);
  expect(fits.map((fit) => fit.adapter).join(' ')).toBe(adapters);
  expect(unsupportedReason(kind, context) ?? capabilityPreview(fits)).toMatch(warning);
});

test.each<[SurfaceAction, string]>([
  [{ kind: 'write-file', api: 'Drive' }, 'api: go'],
  [{ kind: 'activate', web: true }, 'background-browser focus-free foreground: go'],
  [{ kind: 'activate', web: true, needsUserSession: true }, 'focus-free foreground: go'],
  [{ kind: 'activate', app: 'Word', appReadsFocusFree: true }, 'foreground: ask'],
  [{ kind: 'domain' }, ': defer'],
])('%j is routed to %s', (action, route) => {
  const environment = { backgroundBrowser: true, userBrowserExtension: true };
  const { fits, decision } = chooseSurface(action, environment, { canAsk: true });
  expect(`${fits.map((fit) => fit.surface).join(' ')}: ${decision}`).toBe(route);
});

test('only what both fingerprints hold is compared, and only proof lets an action be called done', () => {
  const before = { window: 'A', process: 'P', app: { page: '1', zoom: '1' } };
  const after = { window: 'B', app: { page: '2' } };
  expect(fingerprintDiff(before, after)).toEqual(['window', 'app.page']);
  expect(transitionHappened('activate', before, after)).toBe('yes');
  expect(transitionHappened('activate', before, before)).toBe('no');
  expect(transitionHappened('enter-text', before, after)).toBe('unverifiable');

  const evidence = [
    { level: 'changed', how: '' },
    { level: 'proved', how: '' },
  ] as const;
  expect(mustNotClaimComplete({ execution: 'accepted', evidence })).toBeNull();
  expect(mustNotClaimComplete({ execution: 'accepted', evidence: [evidence[0]] })).toContain(
    'something changed',
  );
  expect(mustNotClaimComplete({ execution: 'failed', evidence })).toBe('that failed');
});

test("the background browser's texts are read", () => {
  expect(
    parsePages('## Pages\r\n2: Inbox (3) (https://a.example/x_(y)) [selected]\r\n4: about:blank'),
  ).toEqual([
    { serverId: 2, title: 'Inbox (3)', url: 'https://a.example/x_(y)', selected: true },
    { serverId: 4, title: '', url: 'about:blank', selected: false },
  ]);
  expect(nameOfUid('uid=1_10 link "Home"\n  uid=1_1 button "Send" focusable', '1_1')).toBe('Send');
});
