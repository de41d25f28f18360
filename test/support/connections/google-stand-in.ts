// Stands in for Google's sign-in: a real OAuth server, which checks PKCE, and whose user is whoever the test says.
import { text } from 'node:stream/consumers';
import { OAuth2Server } from 'oauth2-mock-server';
import { asRecord, asString, parseJson } from '../../../src/shared/basics/records.ts';

export interface GoogleStandIn {
  /** What points the program at it. */
  environment: Record<string, string>;
  /** Who is signed in at Google in the browser. */
  user: string;
  /** Scopes whose box the user unticks. */
  unticked: string[];
  /** How often a token was renewed. */
  renewals: number;
  revoked: string[];
  /** Every token that it gave out. */
  tokens: string[];
  /** Ends an account's grant, as the user can on Google's own page. */
  end(email: string): void;
  stop(): Promise<void>;
}

/** Whose access token a request carries. */
export function googleAccountOf(authorization: unknown): string {
  const claims = asString(authorization).split('.')[1] ?? '';
  return asString(asRecord(parseJson(Buffer.from(claims, 'base64url').toString())).email);
}

export async function startGoogleStandIn(): Promise<GoogleStandIn> {
  const server = new OAuth2Server(undefined, undefined, { endpoints: { authorize: '/o/oauth2/v2/auth' } });
  await server.issuer.keys.generate('RS256');
  await server.start(0, '127.0.0.1');
  const origin = `http://127.0.0.1:${server.address().port}`;

  /** What each code and refresh token stands for. */
  const grants = new Map<string, { email: string; scope: string }>();
  const ended = new Set<string>();
  const grantOf = (request: unknown) => {
    const { code, refresh_token: refresh } = asRecord(asRecord(request).body);
    return grants.get(asString(code) || asString(refresh));
  };

  const google: GoogleStandIn = {
    environment: { DORVANE_ADDRESS_GOOGLE_ACCOUNTS: origin, DORVANE_ADDRESS_GOOGLE_OAUTH: origin },
    user: 'nora@home.test',
    unticked: [],
    renewals: 0,
    revoked: [],
    tokens: [],
    end: (email) => void ended.add(email),
    stop: () => server.stop(),
  };

  server.service.on('beforeAuthorizeRedirect', ({ url }: { url: URL }, request: { query: unknown }) => {
    const asked = asString(asRecord(request.query).scope).split(' ');
    const scope = asked.filter((name) => !google.unticked.includes(name)).join(' ');
    grants.set(url.searchParams.get('code') ?? '', { email: google.user, scope });
    ended.delete(google.user);
  });
  server.service.on('beforeTokenSigning', (token: { payload: object }, request: unknown) => {
    const email = grantOf(request)?.email;
    Object.assign(token.payload, { email, sub: `id-of-${email}` });
  });
  server.service.on(
    'beforeResponse',
    (response: { statusCode: number; body: unknown }, request: { body: unknown }) => {
      const grant = grantOf(request);
      const isRenewal = asRecord(request.body).grant_type === 'refresh_token';
      if (isRenewal) google.renewals++;
      if (!grant || ended.has(grant.email)) {
        Object.assign(response, { statusCode: 400, body: { error: 'invalid_grant' } });
        return;
      }
      const answer = asRecord(response.body);
      google.tokens.push(asString(answer.access_token), asString(answer.refresh_token));
      answer.scope = grant.scope;
      // Google gives a refresh token once, and goes on taking it.
      if (isRenewal) delete answer.refresh_token;
      else grants.set(asString(answer.refresh_token), grant);
    },
  );
  server.service.on('beforeRevoke', (_response: unknown, request: NodeJS.ReadableStream) => {
    void text(request).then((form) => {
      const email = grants.get(new URLSearchParams(form).get('token') ?? '')?.email;
      if (!email) return;
      google.revoked.push(email);
      ended.add(email);
    });
  });
  return google;
}
