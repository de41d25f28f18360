// Whether the agent starts a task that is said: it waits where no browser was ever connected, and while it is off.
import { dorvane } from '../bridge.ts';
import { useBridgeData } from './use-bridge-data.ts';

export function useTakesSpoken(isOff = false): boolean {
  const { data } = useBridgeData(() => dorvane.browser.status(), {
    reloadOn: (reload) => dorvane.browser.onStatus(() => reload()),
  });
  return !isOff && (!data || data.connected || data.paired);
}
