import { expect, test } from 'vitest';
import { betaLine, displayVersion, isBeta } from './version-labels.ts';

test.for([
  ['1.4.0-beta.2', '1.4.0 Beta 2', '1.4', true],
  ['v2.0.0-rc.1', '2.0.0 Rc 1', '2.0', false],
  ['1.2.3-2', '1.2.3 2', '1.2', false],
  [' v1.2.3 ', 'v1.2.3', 'v1.2', false],
] as const)('%j', ([version, ...expected]) => {
  expect([displayVersion(version), betaLine(version), isBeta(version)]).toEqual(expected);
});
