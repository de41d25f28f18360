// The addresses of the product's web pages. The site's origin is a setting of the main process.
import { useEffect, useState } from 'react';
import { fetchPlatformCapabilities } from './use-platform-capabilities.ts';

const THIS_COMPUTER = new Set(['127.0.0.1', 'localhost', '[::1]']);

/** Each is undefined or empty until the origin is known. */
export function useSitePages() {
  const [{ site, contactEmail }, setFacts] = useState<{ site?: string; contactEmail?: string }>({});
  useEffect(() => void fetchPlatformCapabilities().then(setFacts), []);
  const siteHost = URL.parse(site ?? '')?.hostname ?? '';
  return {
    siteHost,
    /** For handing to other people, so it is empty while the site is this computer's own. */
    productSiteUrl: site && !THIS_COMPUTER.has(siteHost) ? site : '',
    contactEmail,
    termsPageUrl: site && `${site}/terms`,
    privacyPageUrl: site && `${site}/privacy`,
    trustPageUrl: site && `${site}/trust`,
    downloadPageUrl: site && `${site}/download`,
  };
}
