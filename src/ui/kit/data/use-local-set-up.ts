// Which providers the local API has. They can also be named in a file, so it is asked again when the user comes back.
import type { LocalSetUp } from '../../../shared/account/account.ts';
import { dorvane } from '../bridge.ts';
import { useBridgeData } from './use-bridge-data.ts';

/** Undefined until it is known, and with a hosted service. */
export function useLocalSetUp(): LocalSetUp | undefined {
  return (
    useBridgeData(() => dorvane.account.localSetUp(), {
      onFocus: true,
      reloadOn: dorvane.models.onChanged,
    }).data ?? undefined
  );
}

/** Whether no service stands behind this copy, so that nothing may speak of one. */
export const useIsLocal = () => useLocalSetUp() !== undefined;
