// Whether a consent address that the server handed out really is the service's own.
import { SERVICES, type ServiceId } from '../../../../shared/connections/catalogue.ts';

/** The user's own shop, one label under the shops' domain. */
const SHOP_HOST = /^[a-z\d][a-z\d-]{0,60}\.myshopify\.com$/;

export function isConsentUrlFor(id: ServiceId, url: string): boolean {
  const address = URL.parse(url);
  if (address?.protocol !== 'https:') return false;
  return SERVICES[id].consentHosts.some((host) =>
    host.startsWith('*.') ? SHOP_HOST.test(address.hostname) : host === address.hostname,
  );
}
