// Routes the program's requests through the proxy that the environment or the system names.
import { errorMessage } from '../../../shared/basics/errors.ts';
import { splitWords } from '../../../shared/text/strings.ts';
import { httpClient, routeThroughProxy } from './pool.ts';

export const ALWAYS_DIRECT = 'localhost,127.0.0.1,::1';
export const SYSTEM_SAYS_DIRECT = 'the system says direct';

export interface ProxyDecision {
  proxy: string | null;
  /** For the log: where the proxy came from, or why the connection goes direct. */
  why: string;
}

export interface ProxySettings {
  HTTP_PROXY: string;
  HTTPS_PROXY: string;
  NO_PROXY: string;
}

/** Gives nothing when the runtime cannot route through a proxy. */
export type ProxyApplier = (settings: ProxySettings) => unknown;

function direct(why: string): ProxyDecision {
  return { proxy: null, why };
}

/** Reads a proxy auto-configuration answer such as "PROXY host:8080; DIRECT". The first usable entry wins. */
export function proxyFromPac(answer: string): ProxyDecision {
  const entries = answer.split(';').map(splitWords);
  for (const [word = '', address] of entries) {
    const keyword = word.toUpperCase();
    if (keyword === 'DIRECT') return direct(SYSTEM_SAYS_DIRECT);
    if (!address) continue;
    if (keyword === 'PROXY' || keyword === 'HTTP') {
      return { proxy: `http://${address}`, why: `system proxy ${address}` };
    }
    if (keyword === 'HTTPS') return { proxy: `https://${address}`, why: `system proxy ${address} (https)` };
  }
  if (entries.some(([word = '']) => /^socks/i.test(word))) {
    return direct('a SOCKS proxy, which this cannot use; going direct');
  }
  const text = answer.trim();
  return direct(
    text ? `unrecognised proxy answer "${text.slice(0, 60)}"; going direct` : 'no answer; going direct',
  );
}

export async function applyProxySettings(settings: ProxySettings): Promise<boolean> {
  const { EnvHttpProxyAgent } = await httpClient();
  await routeThroughProxy(
    new EnvHttpProxyAgent({
      httpProxy: settings.HTTP_PROXY,
      httpsProxy: settings.HTTPS_PROXY,
      noProxy: settings.NO_PROXY,
    }),
  );
  return true;
}

/** Never rejects: whatever goes wrong, the connection goes direct and `why` says so. */
export async function applySystemProxy(
  resolveProxy: (url: string) => Promise<string>,
  url: string,
  env: NodeJS.ProcessEnv = process.env,
  apply: ProxyApplier = applyProxySettings,
): Promise<ProxyDecision> {
  try {
    const named = env.HTTPS_PROXY || env.https_proxy || env.HTTP_PROXY || env.http_proxy;
    const decision = named
      ? { proxy: named, why: 'HTTPS_PROXY/HTTP_PROXY from the environment' }
      : proxyFromPac(await resolveProxy(url));
    const { proxy } = decision;
    if (!proxy) return decision;
    if (!URL.canParse(proxy)) return direct(`proxy "${withoutLogin(proxy)}" is not a URL; going direct`);

    const exceptions = [env.NO_PROXY || env.no_proxy, ALWAYS_DIRECT].filter(Boolean).join(',');
    const applied = await apply({ HTTP_PROXY: proxy, HTTPS_PROXY: proxy, NO_PROXY: exceptions });
    return applied ? decision : direct('this runtime cannot route fetch through a proxy; going direct');
  } catch (error) {
    return direct(`could not apply the system proxy (${errorMessage(error)}); going direct`);
  }
}

/** The reason is logged, and a proxy's address may hold a password. */
function withoutLogin(proxy: string): string {
  return proxy.replace(/^(\w+:\/\/)?.*@/, '$1');
}
