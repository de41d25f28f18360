// Keeps the newest of a conversation in view, for as long as the reader has not scrolled away from it.
import { type RefObject, useEffect, useRef, useState } from 'react';

const NEAR_END = 80;

export interface StickToEnd {
  scroller: RefObject<HTMLDivElement | null>;
  content: RefObject<HTMLDivElement | null>;
  isAtEnd: boolean;
  onScroll: () => void;
  /** Scrolls there, and stays. */
  toEnd: (behavior?: ScrollBehavior) => void;
}

export function useStickToEnd(): StickToEnd {
  const scroller = useRef<HTMLDivElement>(null);
  const content = useRef<HTMLDivElement>(null);
  /** Not before there is a conversation: what invites to one is read from its beginning. */
  const sticks = useRef(false);
  const [isAtEnd, setAtEnd] = useState(true);

  function toEnd(behavior: ScrollBehavior = 'instant'): void {
    sticks.current = true;
    scroller.current?.scrollTo({ top: scroller.current.scrollHeight, behavior });
  }

  useEffect(() => {
    const { current: held } = content;
    if (!held) return;
    const observer = new ResizeObserver(() => {
      if (sticks.current) scroller.current?.scrollTo({ top: scroller.current.scrollHeight });
    });
    observer.observe(held);
    return () => observer.disconnect();
  }, []);

  function onScroll(): void {
    const box = scroller.current;
    if (!box) return;
    const isNear = box.scrollHeight - box.scrollTop - box.clientHeight < NEAR_END;
    sticks.current = isNear;
    setAtEnd(isNear);
  }

  return { scroller, content, isAtEnd, onScroll, toEnd };
}
