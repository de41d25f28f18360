// The addresses that a browser may be started at: web pages, and a browser's own pages for extensions and settings.

const MAX_ADDRESS_LENGTH = 2048;
const WEB_PAGE = /^https?:\/\/[^/]/i;
const OWN_PAGE = /^(?:chrome|edge|brave|opera|vivaldi):\/\/(?:extensions|settings)(?:\/[\w/?=&.-]*)?$/;

/** A leading "-" could be read as a switch of the browser. */
export function launchableAddress(text: string): boolean {
  const address = text.trim();
  if (address.length > MAX_ADDRESS_LENGTH || /\s/.test(address)) return false;
  return WEB_PAGE.test(address) || OWN_PAGE.test(address);
}
