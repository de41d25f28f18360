// Which site a host belongs to.

/** Whether a host is a site's own or one below it: both "example.com" and "mail.example.com" lie at "example.com". */
export function liesAt(host: string, site: string): boolean {
  return host !== '' && site !== '' && (host === site || host.endsWith(`.${site}`));
}

/** What stands before a country's ending where names are registered a level lower. */
const BEFORE_COUNTRY = /^(?:com?|net|org|gov?|edu|ac|or|ne)$/;

/** The part of a host that somebody registered: "example.co.uk" of "mcp.example.co.uk". */
export function registrableDomain(host: string): string {
  const labels = host.toLowerCase().split('.').filter(Boolean);
  const [second = '', top = ''] = labels.slice(-2);
  return labels.slice(top.length === 2 && BEFORE_COUNTRY.test(second) ? -3 : -2).join('.');
}
