// Types a secret into a page of the program's own background browser, after checking the page and the control.
import { Slot } from '../../../../shared/basics/slot.ts';
import { liesAt } from '../../../../shared/browser/lies-at.ts';
import type { CredentialUseRequest } from '../../../../shared/credentials/records.ts';
import { isSecretField } from '../../../../shared/credentials/secret-fields.ts';
import { hostOfOrigin, hostOfUrl, pageMatchesOrigin } from '../origins.ts';
import { beginSecretInjection, endSecretInjection } from '../secrets/injection-state.ts';

export interface FillableBrowser {
  listPages(): Promise<{ id: number; url: string }[]>;
  /** Takes no snapshot of the page afterwards, as that would hold the value. */
  fill(
    target: { pageId: number; control: string; expectedName: string },
    value: string,
  ): Promise<{ ok: boolean }>;
}

export const backgroundBrowser = new Slot<FillableBrowser>('backgroundBrowser');

/** Answers whether the secret was typed. */
export type Injector = (request: CredentialUseRequest, secret: string) => Promise<boolean>;

export function createBrowserInjector(originsOf: (credentialId: string) => string[]): Injector {
  return async ({ credentialRef, targetOrigin, targetPage, targetField, targetDescription }, secret) => {
    const browser = backgroundBrowser.current;
    if (!browser || !isSecretField(targetDescription)) return false;
    const pages = await browser.listPages().catch(() => []);
    const page = targetPage === undefined ? pages[0] : pages.find(({ id }) => id === targetPage);
    if (!page || !liesAt(hostOfUrl(page.url), hostOfOrigin(targetOrigin))) return false;
    if (!originsOf(credentialRef).some((pattern) => pageMatchesOrigin(page.url, pattern))) return false;

    beginSecretInjection();
    try {
      const target = { pageId: page.id, control: targetField, expectedName: targetDescription };
      return (await browser.fill(target, secret)).ok;
    } catch {
      return false;
    } finally {
      endSecretInjection();
    }
  };
}
