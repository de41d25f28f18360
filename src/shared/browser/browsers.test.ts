import { expect, test } from 'vitest';
import { browserToGuide, extensionsPageUrl } from './browsers.ts';
import { extensionNeedsReload } from './extension-version.ts';
import { chromeInstallLink } from './helper-guide.ts';
import { browserFromExePath, browserFromHeaders, browserFromProgId, installedBrowsers } from './recognise.ts';

test('tells browsers apart that share a name', () => {
  const programIds = [
    'ChromeHTML.ABC',
    'ChromeOther',
    'ChromiumHTM',
    'MSEdgeHTM',
    'OperaGXStable',
    'FirefoxURL',
  ];
  expect(programIds.map(browserFromProgId)).toEqual(['chrome', null, 'chromium', 'msedge', 'opera', null]);
  const programs = [
    'C:/Chromium/Application/chrome.exe',
    'D:\\x\\Chrome.exe',
    '/usr/lib/chromium/chromium',
    '/snap/chromium/3/usr/lib/chromium-browser/chrome',
    '/opt/google/chrome/chrome',
    '/opt/microsoft/msedge/msedge',
    '/usr/bin/node',
    '',
  ];
  expect(programs.map(browserFromExePath)).toEqual([
    'chromium',
    'chrome',
    'chromium',
    'chromium',
    'chrome',
    'msedge',
    null,
    null,
  ]);
  expect(browserFromHeaders('Chrome/140 Edg/140', '"Google Chrome";v="140"')).toBe('msedge');
  expect(browserFromHeaders('Chrome/140', '"Chromium";v="140"')).toBeNull();
});

test('lists each installed browser once, whatever cannot be looked at', () => {
  const exists = (path: string) => {
    if (path.includes('Edge')) throw new Error('denied');
    return /^[PL]:\\Google|^L:\\Programs\\Opera GX/.test(path);
  };
  expect(installedBrowsers({ programs: 'P:\\', local: 'L:' }, exists)).toEqual(['chrome', 'opera']);
});

test('guides to a known browser, with its own addresses', () => {
  expect(browserToGuide({ chosen: 'firefox', defaultBrowser: 'msedge', installed: ['opera'] })).toBe(
    'msedge',
  );
  expect(extensionsPageUrl('msedge', 'not an id')).toBe('edge://extensions');
  expect(chromeInstallLink({ page: 'p', language: 'ar', browser: 'brave' })).toBe(
    'p?from=app&lang=ar&browser=brave',
  );
  expect(chromeInstallLink({ page: 'p', browser: 'chrome', storeUrl: 'https://example.com/' })).toBe(
    'p?from=app&lang=en',
  );
});

test('compares versions by number', () => {
  const versions = ['0.9.0', '0.9.0.1', '0.10.0', '0.8.12', '1.0', ''];
  expect(versions.filter((version) => extensionNeedsReload(version))).toEqual(['0.8.12', '1.0', '']);
});
