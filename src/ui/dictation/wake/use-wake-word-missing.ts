// Whether the wake word lacks its models, so that no page invites the user to say it in vain.
import { dorvane } from '../../kit/bridge.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';

export function useWakeWordMissing(): boolean {
  return useBridgeData(() => dorvane.wake.status()).data?.installed === false;
}
