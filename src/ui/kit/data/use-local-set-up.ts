// Which providers the local API has. They can also be named in a file, so it is asked again when the user comes back.
import type { LocalSetUp } from '../../../shared/account/account.ts';
import { dorvane } from '../bridge.ts';
import { useBridgeData } from './use-bridge-data.ts';

/** Kept between mounts, so that no page first speaks of a service that is not there. */
const known: { answer?: LocalSetUp | null } = {};

async function ask(): Promise<LocalSetUp | null> {
  known.answer = await dorvane.account.localSetUp();
  return known.answer;
}

/** Null with a hosted service, and undefined until it is known. */
function useAnswer(): LocalSetUp | null | undefined {
  const { data } = useBridgeData(ask, { onFocus: true, reloadOn: dorvane.models.onChanged });
  return data === undefined ? known.answer : data;
}

/** Undefined until it is known, and with a hosted service. */
export const useLocalSetUp = (): LocalSetUp | undefined => useAnswer() ?? undefined;

/** Whether a service is known to stand behind this copy, so that its pages have something to show. */
export const useIsHosted = () => useAnswer() === null;

/** Whether no service stands behind this copy, so that nothing may speak of one. */
export const useIsLocal = () => useLocalSetUp() !== undefined;
