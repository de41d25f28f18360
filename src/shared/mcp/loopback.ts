// Which addresses may go without encryption: those that never leave this computer.

/** Takes a host as `URL` writes it, with or without the brackets of an IPv6 address. */
export function isLoopbackHost(host: string): boolean {
  return /^(?:localhost|::1|\[::1\]|127(?:\.\d{1,3}){3})$/i.test(host);
}

/** https, or http on this computer. */
export function secureEndpoint(address: string): boolean {
  const url = URL.parse(address);
  return url?.protocol === 'https:' || (url?.protocol === 'http:' && isLoopbackHost(url.hostname));
}
