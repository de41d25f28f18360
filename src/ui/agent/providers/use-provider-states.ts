// Whether the providers that are set answer, asked again whenever the user comes back.
import type { ProviderKind, ProviderState } from '../../../shared/account/model-settings.ts';
import { dorvane } from '../../kit/bridge.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';

/** Undefined until they have answered, or had the time to. */
export function useProviderStates(): Record<ProviderKind, ProviderState | null> | undefined {
  return useBridgeData(() => dorvane.models.states(), { onFocus: true, reloadOn: dorvane.models.onChanged })
    .data;
}
