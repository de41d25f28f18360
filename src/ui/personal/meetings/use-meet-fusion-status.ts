// Whether what names and links meetings is there: the browser helper and the calendar.
import { SECOND_MS } from '../../../shared/basics/time.ts';
import type { MeetFusionStatus } from '../../../shared/meetings/view.ts';
import { dorvane } from '../../kit/bridge.ts';
import { useBridgeData } from '../../kit/data/use-bridge-data.ts';

/** Undefined until the first answer. */
export function useMeetFusionStatus(): MeetFusionStatus | undefined {
  return useBridgeData(() => dorvane.meet.fusionStatus(), { everyMs: 10 * SECOND_MS }).data;
}
