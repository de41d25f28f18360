// Takes the card's size and side from its window, and tells the window how tall the card is and where its shapes lie.
import { useEffect, useLayoutEffect, useState } from 'react';
import type { Rect } from '../../../../shared/geometry/rect.ts';
import type { CardAppearance } from '../../../../shared/panels/card.ts';
import { dorvane } from '../../../kit/bridge.ts';

/** The transparent margin that holds the shadow, above and below together. */
const MARGINS_PX = 24;

export function cardShell(): Element | null {
  return document.querySelector('.receipt-root .receipt-shell');
}

export function useCardAppearance(): Omit<CardAppearance, 'maxHeight'> & { maxHeight?: number } {
  const [appearance, setAppearance] = useState<CardAppearance>();
  // Ahead of the first request for a height, which the window answers with this.
  useLayoutEffect(() => dorvane.notch.onAppearance(setAppearance), []);
  return appearance ?? { scale: 1, side: 'top' };
}

/** A ref for the shell. The window follows its height for as long as it is drawn. */
export function requestHeightOf(shell: HTMLElement | null): (() => void) | undefined {
  if (!shell) return undefined;
  const observer = new ResizeObserver(
    () => void dorvane.notch.resize(Math.ceil(shell.getBoundingClientRect().height) + MARGINS_PX),
  );
  observer.observe(shell);
  return () => observer.disconnect();
}

function regionOf(element: Element | null | undefined): Rect | null {
  const box = element?.getBoundingClientRect();
  if (!box?.width || !box.height) return null;
  return {
    x: Math.round(box.x),
    y: Math.round(box.y),
    width: Math.round(box.width),
    height: Math.round(box.height),
  };
}

export function useCardRegions(): void {
  useEffect(() => {
    let frame = 0;
    let sent = '';
    let watched: (Element | null | undefined)[] = [];
    const sizes = new ResizeObserver(measureSoon);
    const tree = new MutationObserver(measureSoon);

    function measure(): void {
      const shell = cardShell();
      const bar = shell?.querySelector('.receipt-bar');
      if (shell !== watched[0] || bar !== watched[1]) {
        watched = [shell, bar];
        sizes.disconnect();
        for (const element of watched) if (element) sizes.observe(element);
      }
      const regions = { shell: regionOf(shell), bar: regionOf(bar) };
      if (JSON.stringify(regions) !== sent) dorvane.notch.setRegions(regions);
      sent = JSON.stringify(regions);
    }

    function measureSoon(): void {
      cancelAnimationFrame(frame);
      frame = requestAnimationFrame(measure);
    }

    tree.observe(document.body, { childList: true, subtree: true, attributeFilter: ['data-side'] });
    window.addEventListener('resize', measureSoon);
    measureSoon();
    return () => {
      cancelAnimationFrame(frame);
      sizes.disconnect();
      tree.disconnect();
      window.removeEventListener('resize', measureSoon);
    };
  }, []);
}
