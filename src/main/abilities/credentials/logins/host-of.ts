// The site that a saved login belongs to: the registrable domain of an address.
import { isIP } from 'node:net';
import { wordSet } from '../../../../shared/text/word-sets.ts';

/** Under a country's domain these are not sites themselves: example.co.uk. */
const SECOND_LEVELS = ['co', 'com', 'org', 'net', 'gov', 'ac', 'edu'];
const COUNTRY_CODE_LENGTH = 2;
/** Anybody can have a name under these, so a login for one name must never reach the next. */
const OPEN_TO_ANYBODY = wordSet(`
  ne.jp or.jp gr.jp me.uk ltd.uk plc.uk or.kr re.kr in.th or.th web.id my.id or.id nom.br art.br
  github.io gitlab.io vercel.app netlify.app pages.dev workers.dev deno.dev web.app firebaseapp.com appspot.com
  herokuapp.com onrender.com fly.dev azurewebsites.net amplifyapp.com cloudfront.net glitch.me replit.app replit.dev
  repl.co surge.sh lovable.app bubbleapps.io webflow.io framer.app framer.website notion.site wixsite.com blogspot.com
  myshopify.com ngrok.io ngrok.app ngrok-free.app trycloudflare.com duckdns.org ddns.net hopto.org`);

/** Empty when there is none. An IP address stays whole, because no part of it names a site. */
export function hostOf(site: string | null | undefined): string {
  const text = site?.trim().toLowerCase() ?? '';
  const url = URL.parse(text.includes('://') ? text : `https://${text}`);
  const host = url?.hostname ?? text.replace(/^[a-z]+:\/\//, '').replace(/\/.*/, '');
  if (isIP(host)) return host;
  const labels = host.split('.').filter(Boolean);
  const isUnderCountry =
    SECOND_LEVELS.includes(labels.at(-2) ?? '') && labels.at(-1)?.length === COUNTRY_CODE_LENGTH;
  const isOpen = OPEN_TO_ANYBODY.has(labels.slice(-2).join('.'));
  return labels.slice(isUnderCountry || isOpen ? -3 : -2).join('.');
}
