import { expect, it } from 'vitest';
import { isLaunchable, matchApp, normalise, titleMatches, type AppEntry } from './names.ts';
import { bareName, planOpen } from './open-plan.ts';
import { WEB_VERSIONS } from './web-versions.ts';

const installed = (...names: string[]) => names.map((name): AppEntry => ({ name, source: 'start-menu' }));

it.each([
  ['Notepad++', 'notepad++'],
  ['Microsoft Teams (work or school)', 'microsoft teams work or school'],
  ['App 3.2.1', 'app'],
  ['المفكرة (الجديدة)', 'المفكره الجديده'],
  ['微信', '微信'],
])('normalises %s', (name, normal) => expect(normalise(name)).toBe(normal));

it.each([
  ['code', 'Visual Studio Code', 2.5],
  ['note pad', 'Notepad', 3],
  ['notpead', 'Notepad', 1],
  ['word', 'Word 2021', 3],
  ['vs code', undefined, undefined],
])('matches "%s"', (name, found, score) => {
  const match = matchApp(
    name,
    installed('Code Writer', 'Visual Studio Code', 'Notepad', 'WordPad', 'Word 2021'),
  );
  expect([match?.entry.name, match?.score]).toEqual([found, score]);
});

it.each([
  ['the Spotify desktop application', ['Spotify'], { route: 'desktop' }],
  ['spotify in the browser', ['Spotify'], { route: 'web', reason: 'asked-for-web' }],
  ['spotify web', ['Spotify Web'], { route: 'desktop' }],
  ['slack', ['Stack'], { route: 'web', reason: 'not-installed' }],
  ['slack desktop', ['Stack'], { route: 'missing', suggestions: ['Stack'] }],
  ['paint', [], { route: 'unknown' }],
])('plans "%s" with %j installed', (request, names, plan) => {
  expect(planOpen(request, installed(...names))).toMatchObject(plan);
});

it('knows a Store app by its English name on a Windows in another language', () => {
  const apps: AppEntry[] = [{ name: 'الحاسبة', packageName: 'Calculator', source: 'store' }];
  for (const asked of ['calculator', 'الحاسبة']) {
    expect(planOpen(asked, apps)).toMatchObject({ route: 'desktop', entry: apps[0] });
  }
});

it('leaves out what is not an app', () => {
  const launchable = (target: string, source: AppEntry['source']) =>
    isLaunchable({ name: 'A', target, source });
  expect([
    launchable('C:\\a.LNK', 'start-menu'),
    launchable('steam://run/1', 'start-menu'),
    launchable('C:\\readme.txt', 'start-menu'),
    launchable('C:\\WindowsApps\\a.exe', 'app-paths'),
  ]).toEqual([true, true, false, false]);
  expect([titleMatches('Inbox - Outlook', 'outlook'), titleMatches('Outlooks', 'outlook')]).toEqual([
    true,
    false,
  ]);
});

it('keeps the names of web versions in the form that they are looked up by', () => {
  const names = WEB_VERSIONS.flatMap((row) => row.names);
  expect(names.map(normalise)).toEqual([...new Set(names)]);
  expect(bareName('my WhatsApp web app on Chrome')).toBe('whatsapp');
});
