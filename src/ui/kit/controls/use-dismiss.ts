// Closing a menu, a sheet or a popover the way users expect.
import { useEffect, useEffectEvent, type RefObject } from 'react';

/** While `active`, calls `onDismiss` on Escape and on a pointer press outside all of the `inside` elements. */
export function useDismiss(
  active: boolean,
  inside: readonly RefObject<HTMLElement | null>[],
  onDismiss: (by: 'escape' | 'pointer') => void,
): void {
  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.key === 'Escape') onDismiss('escape');
  });
  const onPointerDown = useEffectEvent((event: PointerEvent) => {
    const path = event.composedPath();
    if (!inside.some(({ current }) => current && path.includes(current))) onDismiss('pointer');
  });

  useEffect(() => {
    if (!active) return;
    const listening = new AbortController();
    document.addEventListener('keydown', (event) => onKeyDown(event), { signal: listening.signal });
    document.addEventListener('pointerdown', (event) => onPointerDown(event), { signal: listening.signal });
    return () => listening.abort();
  }, [active]);
}
