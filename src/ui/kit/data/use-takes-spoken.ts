// Whether the agent starts a task that is said: it waits where no browser was ever connected.
import { dorvane } from '../bridge.ts';
import { useBridgeData } from './use-bridge-data.ts';

export function useTakesSpoken(): boolean {
  const { data } = useBridgeData(() => dorvane.browser.status(), {
    reloadOn: (reload) => dorvane.browser.onStatus(() => reload()),
  });
  return !data || data.connected || data.paired;
}
