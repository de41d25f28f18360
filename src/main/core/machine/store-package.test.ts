import { expect, it } from 'vitest';
import {
  isStorePackage,
  packageFamilyName,
  redirectedAppDataPath,
  type StoreProbe,
} from './store-package.ts';

it.each<[Partial<StoreProbe>, boolean]>([
  [{}, false],
  [{ exe: 'C:/Program Files/windowsapps/Dorvane_1/Dorvane.exe' }, true],
  [{ windowsStore: true }, true],
  [{ windowsStore: true, storeMode: '0' }, false],
  [{ storeMode: '1' }, true],
  [{ storeMode: '1', os: 'linux' }, false],
])('%j is a Store package: %s', (given, expected) => {
  const probe = {
    os: 'win32',
    windowsStore: false,
    exe: 'C:\\WindowsApps\\Dorvane.exe',
    storeMode: undefined,
  };
  expect(isStorePackage({ ...probe, ...given })).toBe(expected);
});

it('finds a family name only in a whole package name', () => {
  expect(['Name_1.2.3.0_x64__abc123', 'Name_1.2.3.0', '_1_x64__abc'].map(packageFamilyName)).toEqual([
    'Name_abc123',
    null,
    null,
  ]);
});

it.each([
  ['c:/u/roaming/Dorvane\\a.log', 'C:\\U\\Local\\Packages\\F\\LocalCache\\Roaming\\Dorvane\\a.log'],
  ['C:\\U\\Roaming', 'C:\\U\\Local\\Packages\\F\\LocalCache\\Roaming'],
  ['C:\\U\\Local\\Temp', 'C:\\U\\Local\\Packages\\F\\LocalCache\\Local\\Temp'],
  ['C:\\U\\Local\\Packages\\F', null],
  ['C:\\U\\RoamingElse\\a', null],
])('finds %s at %s', (path, redirected) => {
  expect(
    redirectedAppDataPath(path, {
      appData: 'C:\\U\\Roaming',
      localAppData: 'C:\\U\\Local\\',
      familyName: 'F',
    }),
  ).toBe(redirected);
});
