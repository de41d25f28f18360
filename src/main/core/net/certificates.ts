// Trusts the root certificates of the operating system's store, such as a company's inspection certificate.
import tls from 'node:tls';
import { logger } from '../log/logger.ts';

const log = logger('tls');

type TrustStore = Partial<Pick<typeof tls, 'getCACertificates' | 'setDefaultCACertificates'>>;

/** How many certificates were added, or null when nothing could be done. */
export function trustSystemCertificates(store: TrustStore = tls): { added: number } | null {
  if (!store.getCACertificates || !store.setDefaultCACertificates) return null;
  try {
    const trusted = store.getCACertificates('default');
    const known = new Set(trusted);
    const extra = store.getCACertificates('system').filter((certificate) => !known.has(certificate));
    if (extra.length > 0) store.setDefaultCACertificates([...trusted, ...extra]);
    return { added: extra.length };
  } catch (error) {
    log.warn('could not add the Windows certificate store:', error);
    return null;
  }
}
