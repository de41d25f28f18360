// The Chromium that plays a browser in unit tests. Windows keeps its browsers where nothing looks for them, so there
// `DORVANE_CHROMIUM` has to name one.
import { findChromium } from '../../../src/platform/installed-chromium.ts';
import { skipTest } from '../processes/skip-test.ts';

export const lacksChromium = process.platform === 'win32' && !process.env.DORVANE_CHROMIUM;

/** Skips the test that runs now where there is none. */
export function chromiumAtHand(): string {
  if (lacksChromium) skipTest('DORVANE_CHROMIUM names no browser');
  return findChromium();
}
