// The addresses of the product's web pages. The site's origin is a setting of the main process.
import { useEffect, useState } from 'react';
import { fetchPlatformCapabilities } from './use-platform-capabilities.ts';

/** Each is undefined or empty until the origin is known. */
export function useSitePages() {
  const [{ site, contactEmail }, setFacts] = useState<{ site?: string; contactEmail?: string }>({});
  useEffect(() => void fetchPlatformCapabilities().then(setFacts), []);
  return {
    siteHost: URL.parse(site ?? '')?.hostname ?? '',
    contactEmail,
    termsPageUrl: site && `${site}/terms`,
    privacyPageUrl: site && `${site}/privacy`,
    trustPageUrl: site && `${site}/trust`,
    downloadPageUrl: site && `${site}/download`,
  };
}
