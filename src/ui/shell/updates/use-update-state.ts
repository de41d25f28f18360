// The state of the program's self-update, as the main process announces it.
import type { UpdateState } from '../../../shared/updates/update-state.ts';
import { dorvane } from '../../kit/bridge.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';

/** A new record with every message. */
export function useUpdateState(): UpdateState | undefined {
  return useBridgeData(() => dorvane.update.state(), { follow: dorvane.update.onState }).data;
}

/** The state while the update must be installed before the program can be used. */
export function useUpdateGate(): UpdateState | null {
  const state = useUpdateState();
  return state?.mandatory ? state : null;
}
