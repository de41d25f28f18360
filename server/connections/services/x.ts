// X signs every request with the user's own keys (OAuth 1.0a), so that none of them is sent.
import { createHmac, randomBytes } from 'node:crypto';
import { outsideAddress } from '../../../src/main/core/net/addresses.ts';
import { SECOND_MS } from '../../../src/shared/basics/time.ts';
import type { Connector } from '../connector.ts';

const VARIABLES = [
  'DORVANE_X_API_KEY',
  'DORVANE_X_API_SECRET',
  'DORVANE_X_ACCESS_TOKEN',
  'DORVANE_X_ACCESS_SECRET',
] as const;

function encoded(text: string): string {
  return encodeURIComponent(text).replace(
    /[!'()*]/g,
    (character) => `%${character.charCodeAt(0).toString(16).toUpperCase()}`,
  );
}

export const xConnector: Connector = {
  variables: VARIABLES,
  base: () => outsideAddress('xApi'),
  headers({ read }, { method, address }) {
    const [key = '', secret = '', token = '', tokenSecret = ''] = VARIABLES.map(read);
    const fields = {
      oauth_consumer_key: key,
      oauth_nonce: randomBytes(16).toString('hex'),
      oauth_signature_method: 'HMAC-SHA1',
      oauth_timestamp: String(Math.floor(Date.now() / SECOND_MS)),
      oauth_token: token,
      oauth_version: '1.0',
    };
    const parameters = [...address.searchParams, ...Object.entries(fields)]
      .map(([name, value]) => `${encoded(name)}=${encoded(value)}`)
      .sort()
      .join('&');
    const signed = [method, address.origin + address.pathname, parameters].map(encoded).join('&');
    const signature = createHmac('sha1', `${encoded(secret)}&${encoded(tokenSecret)}`)
      .update(signed)
      .digest('base64');
    const parts = Object.entries({ ...fields, oauth_signature: signature });
    return {
      authorization: `OAuth ${parts.map(([name, value]) => `${name}="${encoded(value)}"`).join(', ')}`,
    };
  },
};
