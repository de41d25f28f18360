// Reads something from the main process and keeps it fresh.
import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { useWindowEvent } from './use-window-event.ts';

export interface BridgeData<T> {
  /** Undefined until the first answer. A later failure leaves it as it was. */
  data: T | undefined;
  /** Why the latest read failed. */
  error: string | undefined;
  reload: () => void;
  /** Takes a value learned another way, such as the answer of a write. */
  set: (data: T) => void;
}

interface BridgeDataOptions<T> {
  /** What the read depends on. When it changes, the old data stays until the new read answers or fails. */
  key?: string | number | boolean | null;
  /** A subscription whose messages carry the new value. */
  follow?: (listener: (data: T) => void) => Unsubscribe;
  /** A subscription whose messages only say that something changed. */
  reloadOn?: (listener: () => void) => Unsubscribe;
  onFocus?: boolean;
  everyMs?: number;
  /** With it, a failed read is logged behind this tag. */
  area?: string;
}

/** An answer never replaces anything newer: a push, a `set`, or the answer of a later read. */
export function useBridgeData<T>(read: () => Promise<T>, options: BridgeDataOptions<T> = {}): BridgeData<T> {
  const { key, everyMs } = options;
  const [state, setState] = useState<{ data?: T; error?: string }>({});
  const [reloads, setReloads] = useState(0);
  const order = useRef({ asked: 0, applied: 0, keyChanged: 0 });

  const set = useCallback((data: T) => {
    order.current.applied = ++order.current.asked;
    setState({ data });
  }, []);
  const reload = useCallback(() => setReloads((count) => count + 1), []);

  const ask = useEffectEvent(() => {
    const turn = ++order.current.asked;
    const onAnswer = (data: T) => {
      if (turn < order.current.applied) return;
      order.current.applied = turn;
      setState({ data });
    };
    const onFailure = (error: unknown) => {
      if (turn < order.current.applied) return;
      if (options.area) console.warn(`[${options.area}] could not read its data:`, error);
      const isForOldKey = order.current.applied === order.current.keyChanged;
      setState(({ data }) => ({ data: isForOldKey ? undefined : data, error: errorMessage(error) }));
    };
    read().then(onAnswer, onFailure);
  });

  const subscribe = useEffectEvent(() => [options.follow?.(set), options.reloadOn?.(reload)]);

  useEffect(() => {
    const counters = order.current;
    const subscriptions = subscribe();
    return () => {
      // Answers still on their way are for the old key.
      counters.applied = counters.keyChanged = ++counters.asked;
      for (const unsubscribe of subscriptions) unsubscribe?.();
    };
  }, [key]);

  useEffect(() => ask(), [key, reloads]);

  useEffect(() => {
    if (!everyMs) return;
    const timer = setInterval(reload, everyMs);
    return () => clearInterval(timer);
  }, [everyMs, reload]);

  useWindowEvent('focus', () => {
    if (options.onFocus) reload();
  });

  return { data: state.data, error: state.error, reload, set };
}
