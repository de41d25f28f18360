// Leading the user to a working helper: the step that they are at, where to get it, and what to tell them.
import { isBrowserId } from './browsers.ts';

export const CHROME_STORE_ORIGIN = 'https://chromewebstore.google.com';
/** Empty while the helper is not listed in the store. */
const CHROME_STORE_URL = '';
/** The path, on the product's site, of the page that offers the helper as a folder. */
export const CHROME_HELPER_PAGE = '/chrome-helper';

export type HelperStep = 'connected' | 'connect' | 'install';

export function chromeHelperStep(state: { connected: boolean; everPaired: boolean }): HelperStep {
  if (state.connected) return 'connected';
  return state.everPaired ? 'connect' : 'install';
}

export function chromeInstallLink({
  storeUrl = CHROME_STORE_URL,
  page = CHROME_HELPER_PAGE,
  language,
  browser,
}: { storeUrl?: string; page?: string; language?: string; browser?: string } = {}): string {
  if (storeUrl.startsWith(`${CHROME_STORE_ORIGIN}/`)) return storeUrl;
  const named = isBrowserId(browser) && browser !== 'chrome' ? `&browser=${browser}` : '';
  return `${page}?from=app&lang=${language === 'ar' ? 'ar' : 'en'}${named}`;
}

export function helperReloadNotice(language: string, browser: string): { title: string; body: string } {
  return language === 'ar'
    ? {
        title: 'أعد تحميل مساعد Dorvane',
        body: `المساعد في ${browser} أقدم من هذا الإصدار من Dorvane. اضغط هنا لفتح صفحة الإضافات، ثم اضغط سهم إعادة التحميل على Dorvane.`,
      }
    : {
        title: 'Reload the Dorvane helper',
        body: `The helper in ${browser} is older than this Dorvane. Click here to open the extensions page, then press the reload arrow on Dorvane.`,
      };
}
