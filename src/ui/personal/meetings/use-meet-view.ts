// Follows the live meeting. What the main process sends is cleaned before anything draws it.
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { type MeetView, normaliseMeetView } from '../../../shared/meetings/view.ts';
import { dorvane } from '../../kit/bridge.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';

function readView(value: unknown): MeetView | null {
  const view = normaliseMeetView(value);
  if (value && !view) console.error('[meet] discarded a meeting view that could not be read:', value);
  return view;
}

const readOnce = async () => readView(await dorvane.meet.view());
const follow = (take: (view: MeetView | null) => void): Unsubscribe =>
  dorvane.meet.onView((value) => take(readView(value)));

/** Null until a view has arrived that can be read. */
export function useMeetView(): MeetView | null {
  return useBridgeData(readOnce, { follow, area: 'meet' }).data ?? null;
}
