// Whether the agent starts a task that is said, or keeps it until a browser is connected.
import { dorvane } from '../bridge.ts';
import { useBridgeData } from './use-bridge-data.ts';

export function useTakesSpoken(isOff = false): boolean {
  const { data } = useBridgeData(async () => (await dorvane.browser.status()).takesSpoken, {
    // Turning the agent off changes the answer.
    key: isOff,
    reloadOn: (reload) => dorvane.browser.onStatus(() => reload()),
  });
  return data !== false;
}
