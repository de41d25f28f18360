// Finds texts that leave the frame or lie on one another, on a stage that is shown in its true size.
import type { Page } from '@playwright/test';

/** Run in the page: the ink of every text that can be seen, as boxes. */
function textFaults(): string[] {
  interface Ink {
    text: string;
    slot: Element | null;
    left: number;
    top: number;
    right: number;
    bottom: number;
  }
  const stage = document.querySelector('.vs-stage')?.getBoundingClientRect();
  if (!stage) return ['no stage'];
  const layers = Array.from(document.querySelectorAll<HTMLElement>('.vs-scene'));
  const shown = layers.find(({ style }) => style.visibility !== 'hidden') ?? document.body;
  const texts = document.createTreeWalker(shown, NodeFilter.SHOW_TEXT);
  const inks: Ink[] = [];
  for (let node = texts.nextNode(); node; node = texts.nextNode()) {
    const { parentElement } = node;
    const words = (node.textContent ?? '').trim();
    if (!words || /^[“”]$/.test(words)) continue;
    if (!parentElement || parentElement.closest('.wm, style, script')) continue;
    let opacity = 1;
    for (let each: Element | null = parentElement; each; each = each.parentElement) {
      opacity *= Number(getComputedStyle(each).opacity);
    }
    if (opacity < 0.3 || getComputedStyle(parentElement).visibility === 'hidden') continue;
    const range = document.createRange();
    range.selectNodeContents(node);
    for (const { left, top, right, bottom, height } of range.getClientRects()) {
      // A line's box is taller than its letters.
      const spare = 0.24 * height;
      inks.push({
        text: words,
        slot: parentElement.closest('[data-slot], .k, .numblk, .t-num, .el'),
        left,
        top: top + spare,
        right,
        bottom: bottom - spare,
      });
    }
  }
  const faults = new Set<string>();
  for (const [index, ink] of inks.entries()) {
    const isOut =
      ink.left < stage.left - 1 ||
      ink.right > stage.right + 1 ||
      ink.top < stage.top - 1 ||
      ink.bottom > stage.bottom + 1;
    if (isOut) faults.add(`"${ink.text}" leaves the frame`);
    for (const other of inks.slice(index + 1)) {
      if (other.slot === ink.slot) continue;
      const across = Math.min(ink.right, other.right) - Math.max(ink.left, other.left);
      const down = Math.min(ink.bottom, other.bottom) - Math.max(ink.top, other.top);
      if (across > 2 && down > 2) faults.add(`"${ink.text}" lies on "${other.text}"`);
    }
  }
  return [...faults];
}

export async function findTextFaults(page: Page): Promise<string[]> {
  return page.evaluate(textFaults);
}
