// Sets up the main process's HTTP client: certificates, remembered addresses, the pool and the proxy.
import { platform } from '../../../platform/current.ts';
import { within } from '../../../shared/basics/time.ts';
import { logger } from '../log/logger.ts';
import { dataPath } from '../store/data-folder.ts';
import { confirmDate } from '../store/sure-date.ts';
import { apiOrigin, outsideAddress, usesLocalApi } from './addresses.ts';
import { trustSystemCertificates } from './certificates.ts';
import { rememberAddressesIn } from './connect/address-book.ts';
import { heedNetworkDate, onDateAgreed } from './network-date.ts';
import { warmHttpClient } from './pool.ts';
import { applyProxySettings, applySystemProxy, type ProxySettings, SYSTEM_SAYS_DIRECT } from './proxy.ts';

const log = logger('net');

let proxy: Promise<ProxySettings | null> = Promise.resolve(null);

/** Longer than it ever takes, unless something on the computer keeps even loopback connections waiting. */
const WARMED_MS = 200;

/**
 * Ends when the HTTP client is warm. Does not wait for the system's answer about a proxy: until it comes, calls go
 * direct.
 */
export async function startNetwork(): Promise<void> {
  const added = trustSystemCertificates()?.added;
  if (added) logger('tls').info(`trusting ${added} extra root certificate(s) from the system store`);
  rememberAddressesIn(dataPath('net-addresses.json'));
  const warmed = warmHttpClient();
  heedNetworkDate();
  onDateAgreed(confirmDate);
  proxy = chooseProxy();
  await within(WARMED_MS, warmed, undefined);
}

/** Settles once the proxy has been chosen; null for a direct connection. */
export function proxyInForce(): Promise<ProxySettings | null> {
  return proxy;
}

async function chooseProxy(): Promise<ProxySettings | null> {
  // Every system says "direct" for a loopback address, which tells nothing about the calls that do leave.
  const url = usesLocalApi() ? outsideAddress('anyOutsideHost') : apiOrigin();
  let applied: ProxySettings | null = null;
  const decision = await applySystemProxy(
    (address) => platform().network.resolveProxy(address),
    url,
    process.env,
    (settings) => applyProxySettings((applied = settings)),
  );
  if (!decision.proxy) {
    if (decision.why !== SYSTEM_SAYS_DIRECT) log.info(`proxy: ${decision.why}`);
    return null;
  }
  log.info(`going through the ${decision.why}`);
  return applied;
}
