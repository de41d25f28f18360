// The dictionary as the main process holds it. Every change is answered with the whole new state.
import type { LexiconState } from '../../../shared/data/lexicon.ts';
import { dorvane } from '../../kit/bridge.ts';
import { useAction } from '../../kit/data/use-action.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';

/** Sends one change. After a failure the page stays as it was, and `onSaved` is not called. */
export type ChangeLexicon = (call: () => Promise<LexiconState>, onSaved?: () => void) => void;

export function useLexicon() {
  const loaded = useBridgeData(() => dorvane.lexicon.snapshot(), {
    reloadOn: dorvane.lexicon.onChanged,
    area: 'dictionary',
  });
  const { run, busy } = useAction<Parameters<ChangeLexicon>>(async (call, onSaved) => {
    loaded.set(await call());
    onSaved?.();
  });
  return { loaded, change: run, busy };
}
