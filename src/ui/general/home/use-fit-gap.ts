// Keeps all of a sticky column reachable: one taller than the window sticks by its bottom instead of its top.
import { useLayoutEffect, useRef, useState } from 'react';

const MARGIN = 24;

export function fitGap(containerHeight: number, elementHeight: number): number {
  if (!(containerHeight > 0 && elementHeight > 0)) return MARGIN;
  return Math.round(Math.min(MARGIN, containerHeight - elementHeight - MARGIN));
}

export function useFitGap() {
  const element = useRef<HTMLDivElement>(null);
  const [top, setTop] = useState(MARGIN);

  useLayoutEffect(() => {
    const column = element.current;
    if (!column) return;
    const container = column.closest('main') ?? document.documentElement;
    const observer = new ResizeObserver(() => setTop(fitGap(container.clientHeight, column.offsetHeight)));
    observer.observe(column);
    observer.observe(container);
    return () => observer.disconnect();
  }, []);

  return [element, { top }] as const;
}
