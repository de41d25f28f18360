// What every page is told of the settings and of incognito, and what the program's start needs of the store.
import { platform } from '../../../platform/current.ts';
import type { Pushes } from '../../../shared/bridge/contract.ts';
import { handle } from '../bridge/handle.ts';
import { push } from '../bridge/push.ts';
import { incognitoOn, onIncognito, setIncognito } from './incognito.ts';
import { registerDeletions } from './deletions.ts';
import { giveUpShutKey } from './install-key.ts';
import { onSettingsSaved } from './settings.ts';
import { dateIsSure } from './sure-date.ts';

export { removeUnfinishedFiles } from './unfinished-files.ts';

/** A substitute takes the place of a key that never opens, such as that of another account. */
export function replaceLostKey(): void {
  if (dateIsSure()) giveUpShutKey();
}

/** A window that is still loading is told too: it may have asked for the state already. */
function tellEveryWindow<Channel extends keyof Pushes>(
  channel: Channel,
  ...payload: Pushes[Channel]['payload']
): void {
  for (const target of platform().windows.all()) push(target, channel, ...payload);
}

export function registerStorage(): void {
  registerDeletions();
  handle('incognito:get', incognitoOn);
  handle('incognito:set', (on: unknown) => setIncognito(on === true));
  onIncognito((on) => tellEveryWindow('incognito:state', on));
  // Whoever made the change: a page, a menu, the agent or the program itself.
  onSettingsSaved((settings) => tellEveryWindow('settings:changed', settings));
}
