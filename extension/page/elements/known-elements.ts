// Finding an element of a site that the extension knows, by what does not change with every release of that site.
import { isShown } from './dom.ts';
import { nameOf } from './naming.ts';

export interface KnownElement {
  selector: string;
  /** Of its accessible name. */
  name?: RegExp;
}

export function findAll({ selector, name }: KnownElement, root: ParentNode = document): HTMLElement[] {
  return Array.from(root.querySelectorAll<HTMLElement>(selector)).filter(
    (element) => !name || name.test(nameOf(element)),
  );
}

/** One that can be seen. */
export function findShown(what: KnownElement): HTMLElement | undefined {
  return findAll(what).find(isShown);
}
