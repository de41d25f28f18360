// The network as a Linux session describes it: its interfaces, and the proxy variables.
import { networkInterfaces } from 'node:os';
import type { Network } from '../../network.ts';

function variable(name: string): string {
  return process.env[name] || process.env[name.toUpperCase()] || '';
}

function isExempt(hostname: string): boolean {
  const exempt = [
    'localhost',
    '127.0.0.1',
    '[::1]',
    ...variable('no_proxy')
      .toLowerCase()
      .split(/[\s,]+/),
  ];
  return exempt.some(
    (rule) => rule === '*' || (rule !== '' && `.${hostname}`.endsWith(rule.replace(/^\*?\.?/, '.'))),
  );
}

export const sessionNetwork: Network = {
  isOnline: () =>
    Object.values(networkInterfaces()).some((addresses) => addresses?.some(({ internal }) => !internal)),
  async resolveProxy(url) {
    const { protocol, hostname } = new URL(url);
    const named = variable(protocol === 'http:' ? 'http_proxy' : 'https_proxy') || variable('all_proxy');
    const proxy = URL.parse(named.includes('://') ? named : `http://${named}`);
    if (!proxy || isExempt(hostname)) return 'DIRECT';
    const isSecure = proxy.protocol === 'https:';
    const kind = proxy.protocol.startsWith('socks') ? 'SOCKS5' : isSecure ? 'HTTPS' : 'PROXY';
    return `${kind} ${proxy.hostname}:${proxy.port || (isSecure ? 443 : 80)}`;
  },
};
