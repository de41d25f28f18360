/** Whether a host is a site's own or one below it: both "example.com" and "mail.example.com" lie at "example.com". */
export function liesAt(host: string, site: string): boolean {
  return host !== '' && site !== '' && (host === site || host.endsWith(`.${site}`));
}
