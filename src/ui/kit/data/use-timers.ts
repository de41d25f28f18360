// Timers that live as long as a component does.
import { useEffect, useEffectEvent, useState } from 'react';
import { localDayKey, MINUTE_MS } from '../../../shared/basics/time.ts';

/** Signals `ms` after `reason` becomes truthy. A new reason starts the wait again. */
export function useSignalAfter(reason: unknown, ms: number, signal: () => void): void {
  const onTime = useEffectEvent(signal);
  useEffect(() => {
    if (!reason) return;
    const timer = setTimeout(() => onTime(), ms);
    return () => clearTimeout(timer);
  }, [reason, ms]);
}

/** A flag that falls by itself `ms` after it was last raised. */
export function usePassingFlag(ms: number): [boolean, (raised: boolean) => void] {
  const [raisedAt, setRaisedAt] = useState(0);
  useSignalAfter(raisedAt, ms, () => setRaisedAt(0));
  return [raisedAt !== 0, (raised) => setRaisedAt(raised ? Date.now() : 0)];
}

/** Ticks every `ms` for as long as it is `running`. */
export function useEvery(ms: number, tick: () => void, running = true): void {
  const onTick = useEffectEvent(tick);
  useEffect(() => {
    if (!running) return;
    const timer = setInterval(() => onTick(), ms);
    return () => clearInterval(timer);
  }, [ms, running]);
}

/** The time, read anew every `ms`: whatever is told by it must not stand still. */
export function useNow(ms: number): number {
  const [now, setNow] = useState(Date.now);
  useEvery(ms, () => setNow(Date.now()));
  return now;
}

/** The local day. What says "today" or "tomorrow" is drawn again once midnight has passed. */
export function useToday(): string {
  const [today, setToday] = useState(() => localDayKey(new Date()));
  useEvery(MINUTE_MS, () => setToday(localDayKey(new Date())));
  return today;
}
