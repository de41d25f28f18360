// Moving through the welcome, in either language.
import { expect, type Page } from '@playwright/test';

export async function expectStep(page: Page, step: string): Promise<void> {
  await expect(page.locator('[data-step]')).toHaveAttribute('data-step', step);
}

/** Looks at every step from the current one to the last, skipping each. */
export async function eachWelcomeStep(page: Page, look: (step: string) => Promise<unknown>): Promise<void> {
  const flow = page.locator('[data-step]');
  for (;;) {
    await page.waitForFunction(() => !document.querySelector('[aria-busy="true"]'));
    const step = (await flow.getAttribute('data-step')) ?? '';
    await look(step);
    if (step === 'done') return;
    // Skipping it turns the agent off, and with it the steps that need one.
    if (step === 'chrome')
      await page.evaluate(
        'dorvane.browser.status = async () => ({ connected: true, takesSpoken: true }), window.dispatchEvent(new Event("focus"))',
      );
    // A press just after a step has moved on by itself counts for that one, and is made again.
    await expect(async () => {
      // In one go, because a step that is done already may move on by itself at any moment.
      await flow.evaluate((root, looked) => {
        const skip = root.querySelector<HTMLElement>('footer > button:nth-last-of-type(2)');
        if (root.dataset.step === looked && looked !== 'chrome') skip?.click();
      }, step);
      await expect(flow).not.toHaveAttribute('data-step', step, { timeout: 1000 });
    }).toPass();
  }
}
