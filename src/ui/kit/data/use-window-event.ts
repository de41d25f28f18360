// Listening to the window for as long as a component lives.
import { useEffect, useEffectEvent } from 'react';

export function useWindowEvent(type: string, listener: (event: Event) => void): void {
  const onEvent = useEffectEvent(listener);
  useEffect(() => {
    const forward = (event: Event) => onEvent(event);
    window.addEventListener(type, forward);
    return () => window.removeEventListener(type, forward);
  }, [type]);
}
