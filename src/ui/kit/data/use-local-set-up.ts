// Which providers the local API has. They can also be named in a file, so it is asked again when the user comes back.
import type { LocalSetUp } from '../../../shared/account/account.ts';
import { dorvane } from '../bridge.ts';
import { useBridgeData } from './use-bridge-data.ts';

/** Null with a hosted service, and undefined until it is known. */
const useAnswer = () =>
  useBridgeData(() => dorvane.account.localSetUp(), { onFocus: true, reloadOn: dorvane.models.onChanged })
    .data;

/** Undefined until it is known, and with a hosted service. */
export const useLocalSetUp = (): LocalSetUp | undefined => useAnswer() ?? undefined;

/** Whether a service is known to stand behind this copy, so that its pages have something to show. */
export const useIsHosted = () => useAnswer() === null;

/** Whether no service stands behind this copy, so that nothing may speak of one. */
export const useIsLocal = () => useLocalSetUp() !== undefined;
