// The addresses of the product's web pages. The site's origin is a setting of the main process.
import { useEffect, useState } from 'react';
import { fetchPlatformCapabilities } from './use-platform-capabilities.ts';

/** Each is undefined until the origin is known. */
export function useSitePages() {
  const [site, setSite] = useState<string>();
  useEffect(() => void fetchPlatformCapabilities().then((facts) => setSite(facts.site)), []);
  return {
    termsPageUrl: site && `${site}/terms`,
    privacyPageUrl: site && `${site}/privacy`,
    downloadPageUrl: site && `${site}/download`,
  };
}
