// The incognito switch, as the pages see it.
import { platform } from '../../../platform/current.ts';
import { handle } from '../bridge/handle.ts';
import { push } from '../bridge/push.ts';
import { incognitoOn, onIncognito, setIncognito } from './incognito.ts';

export function registerStorage(): void {
  handle('incognito:get', incognitoOn);
  handle('incognito:set', (on: unknown) => setIncognito(on === true));
  onIncognito((on) => {
    // A window that is still loading is told too: it may have asked for the state already.
    for (const target of platform().windows.all()) push(target, 'incognito:state', on);
  });
}
