// The numbers that name elements. An element keeps its number for as long as its page lives.
import { nameOf } from './naming.ts';
import { isSecret } from './secrets.ts';

const numbers = new WeakMap<Element, number>();
const described = new Map<number, { element: WeakRef<Element>; name: string }>();
let highest = 0;

/** Numbers are unique in a tab, so a frame starts above those of all the others. */
export function numberAbove(floor: number): void {
  highest = Math.max(highest, floor);
}

export function highestRef(): number {
  return highest;
}

export function refFor(element: Element): number {
  const ref = numbers.get(element) ?? ++highest;
  numbers.set(element, ref);
  described.set(ref, { element: new WeakRef(element), name: nameOf(element) });
  isSecret(element);
  return ref;
}

export function elementOf(ref: number): Element | undefined {
  const element = described.get(ref)?.element.deref();
  return element?.isConnected ? element : undefined;
}

/** A long list reuses its rows as it scrolls: the same element, showing something else. */
export function checkUnchanged(ref: number, element: Element): void {
  const [then, now] = [described.get(ref)?.name, nameOf(element)];
  if (then === now) return;
  throw new Error(
    `ref ${ref} was "${then}" when the page was described, and is now "${now}" — call page.state again`,
  );
}
