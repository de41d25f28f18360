// The browsers that the helper extension can run in, by their processes.
import { BROWSER_IDS } from '../../../../shared/browser/browsers.ts';

/** Arc passes for Chrome. */
export const HELPER_BROWSERS: readonly string[] = [...BROWSER_IDS, 'arc'];
