// Replaces members of a page's bridge, for states that the real main process cannot be brought into on this machine.
import type { Page } from '@playwright/test';

/** Runs `script` on every load: after the host has published `dorvane`, and before the page's own code. */
export async function scriptBridge(page: Page, script: string): Promise<void> {
  await page.addInitScript(
    `document.addEventListener('readystatechange', () => { ${script} }, { once: true })`,
  );
  await page.reload();
}

/** A script that takes a subscription over. The test then pushes with `page.evaluate("<push>(value)")`. */
export function takeOver(member: string, push: string): string {
  return `{
    const listeners = new Set();
    dorvane.${member} = (listener) => (listeners.add(listener), () => listeners.delete(listener));
    window.${push} = (value) => listeners.forEach((listener) => listener(value));
  }`;
}
