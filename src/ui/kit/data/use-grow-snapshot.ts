// The growth snapshot, kept fresh for as long as a view lives.
import { useRef } from 'react';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import type { GrowSnapshot } from '../../../shared/grow/snapshot.ts';
import { dorvane } from '../bridge.ts';
import { useBridgeData } from './use-bridge-data.ts';
import { useWindowEvent } from './use-window-event.ts';

export type SetSnapshot = (snapshot: GrowSnapshot) => void;

export interface SnapshotProps {
  snapshot: GrowSnapshot;
  onChange: SetSnapshot;
}

/** The snapshot is undefined until the first answer. The setter takes the one that a change was answered with. */
export function useGrowSnapshot(): [GrowSnapshot | undefined, SetSnapshot] {
  // Someone has just come to look, which lets the main process ask the server again.
  const hasNewFocus = useRef(true);
  useWindowEvent('focus', () => (hasNewFocus.current = true));

  function read() {
    const refresh = hasNewFocus.current;
    hasNewFocus.current = false;
    return dorvane.grow.get(refresh);
  }

  const { data, set } = useBridgeData(read, {
    reloadOn: dorvane.grow.onChanged,
    onFocus: true,
    everyMs: MINUTE_MS,
  });
  return [data, set];
}
