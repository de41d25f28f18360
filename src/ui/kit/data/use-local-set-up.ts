// Which providers the local API has. The user names them in a file, so it is asked again when they come back.
import type { LocalSetUp } from '../../../shared/account/account.ts';
import { dorvane } from '../bridge.ts';
import { useBridgeData } from './use-bridge-data.ts';

/** Undefined until it is known, and with a hosted service. */
export function useLocalSetUp(): LocalSetUp | undefined {
  return useBridgeData(() => dorvane.account.localSetUp(), { onFocus: true }).data ?? undefined;
}
