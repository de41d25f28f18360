// Listening to the window for as long as a component lives.
import { useEffectEvent, useLayoutEffect } from 'react';

export function useWindowEvent(type: string, listener: (event: Event) => void): void {
  const onEvent = useEffectEvent(listener);
  // Before the first paint: someone may press a key the moment they see what it is for.
  useLayoutEffect(() => {
    const forward = (event: Event) => onEvent(event);
    window.addEventListener(type, forward);
    return () => window.removeEventListener(type, forward);
  }, [type]);
}
