// What was fixed when the pages were built.
import { version } from '../../../package.json';
import { isBeta } from '../../shared/settings/version-labels.ts';

export const buildVersion = version;
export const runningBeta = isBeta(buildVersion);
