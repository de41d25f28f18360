// The Wrap that is open in the main process. Another meeting that becomes the open one takes its place.
import { useCallback, useEffect, useRef } from 'react';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { useBridgeData } from '../../../kit/data/use-bridge-data.ts';
import { useMeetView } from '../use-meet-view.ts';

export interface OpenWrap {
  /** Undefined until the first answer. */
  wrap: Wrap | null | undefined;
  failed: boolean;
  reload: () => void;
  /** Changes what is shown, while it is still that meeting. */
  change: (meetingId: string, update: (wrap: Wrap) => Wrap) => void;
}

export function useOpenWrap(): OpenWrap {
  const view = useMeetView();
  const { data, error, reload, set } = useBridgeData(() => dorvane.meet.wrap(), {
    key: view && `${view.meetingId} ${view.phase}`,
    // The user's own notes on it can also be dictated.
    reloadOn: (again) => dorvane.notes.onChange(() => again()),
    area: 'meet',
  });
  const shown = useRef(data);
  useEffect(() => {
    shown.current = data;
  }, [data]);
  const change = useCallback(
    (meetingId: string, update: (wrap: Wrap) => Wrap) => {
      const { current } = shown;
      if (current?.meetingId !== meetingId) return;
      shown.current = update(current);
      set(shown.current);
    },
    [set],
  );
  return { wrap: data, failed: data === undefined && error !== undefined, reload, change };
}
