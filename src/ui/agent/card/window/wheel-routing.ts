// Gives the wheel to a long answer, wherever on the card the pointer is.
import type { WheelEvent } from 'react';

const LINE_PX = 18;

function hasRoomToScroll(element: Element, distance: number): boolean {
  const { scrollTop, scrollHeight, clientHeight } = element;
  if (!['auto', 'scroll'].includes(getComputedStyle(element).overflowY)) return false;
  return distance < 0 ? scrollTop > 0 : Math.ceil(scrollTop + clientHeight) < scrollHeight;
}

export function routeWheelToAnswer({ currentTarget: shell, target, deltaY, deltaMode }: WheelEvent): void {
  const answer = shell.querySelector('.receipt-answer');
  if (!answer || !(target instanceof Element) || answer.contains(target)) return;
  if (answer.scrollHeight <= answer.clientHeight) return;
  const pixelsPerUnit = [1, LINE_PX, answer.clientHeight][deltaMode] ?? 1;
  const distance = deltaY * pixelsPerUnit;
  for (let under: Element | null = target; under && under !== shell; under = under.parentElement) {
    if (hasRoomToScroll(under, distance)) return;
  }
  answer.scrollBy({ top: distance, behavior: 'instant' });
}
