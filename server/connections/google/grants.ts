// The Google accounts that the user connected. Their grants lie sealed beside the account, outside of what is exported,
// and access tokens stay in memory.
import {
  asList,
  asNumber,
  asRecord,
  asString,
  asStrings,
  parseJson,
} from '../../../src/shared/basics/records.ts';
import { untilWritten } from '../../../src/main/core/store/until-written.ts';
import { DAY_MS, MINUTE_MS } from '../../../src/shared/basics/time.ts';
import type { GoogleProduct } from '../../../src/shared/connections/catalogue.ts';
import { Refused } from '../../http/route.ts';
import { notConnected } from '../connector.ts';
import { SealedRecord } from '../sealed-record.ts';
import { type GoogleClient, GrantEnded, refreshTokens, revoke, type Tokens } from './oauth.ts';
import { productsOf } from './products.ts';

export const MAX_GOOGLE_ACCOUNTS = 9;
const IDLE_LIMIT_MS = 180 * DAY_MS;
/** A token this close to its end is renewed first. */
const RENEW_BEFORE_MS = MINUTE_MS;

export const GOOGLE_CLIENT_VARIABLES = ['DORVANE_GOOGLE_CLIENT_ID', 'DORVANE_GOOGLE_CLIENT_SECRET'] as const;

interface Grant {
  /** Google's id of the account. */
  owner: string;
  email: string;
  refreshToken: string;
  scopes: string[];
  lastUsedAt: number;
  /** Google ended it, so the user must connect again. */
  ended: boolean;
}

/** A consent page that is open in the user's browser. */
export interface Consent {
  verifier: string;
  redirect: string;
  startedAt: number;
  /** The account that is chosen becomes the default one. */
  asDefault: boolean;
}

export interface GoogleAccount {
  id: string;
  account: string;
  primary: boolean;
  products: GoogleProduct[];
  reconnect: boolean;
}

function readGrants(text: string): Grant[] {
  return asList(parseJson(text))
    .map(asRecord)
    .map((stored) => ({
      owner: asString(stored.owner),
      email: asString(stored.email),
      refreshToken: asString(stored.refreshToken),
      scopes: asStrings(stored.scopes),
      lastUsedAt: asNumber(stored.lastUsedAt),
      ended: stored.ended === true,
    }));
}

export class GoogleGrants {
  /** By their states, each of which works once. */
  readonly consents = new Map<string, Consent>();
  readonly #record: SealedRecord;
  readonly #variables: () => (name: string) => string;
  // Both go with the grant itself, so none outlives one that was replaced or removed.
  readonly #access = new WeakMap<Grant, { token: string; expiresAt: number }>();
  readonly #renewing = new WeakMap<Grant, Promise<string>>();
  /** The first is the default account. */
  #grants: Grant[];

  constructor(file: string, key: Buffer | null, variables: () => (name: string) => string) {
    this.#record = new SealedRecord(file, key, 'Google grants');
    this.#variables = variables;
    this.#grants = readGrants(this.#record.read());
  }

  /** Null until the user has set up a client. */
  client(): GoogleClient | null {
    const read = this.#variables();
    const [id, secret] = GOOGLE_CLIENT_VARIABLES.map(read);
    return id && secret ? { id, secret } : null;
  }

  accounts(): GoogleAccount[] {
    return this.#grants.map(({ email, scopes, ended }, index) => ({
      id: index === 0 ? 'google' : `google:${index + 1}`,
      account: email,
      primary: index === 0,
      products: productsOf(scopes),
      reconnect: ended,
    }));
  }

  holds({ id }: Tokens['owner']): boolean {
    return this.#grants.some(({ owner }) => owner === id);
  }

  /** Lays a new grant over an older one of the same account. False when there is no room for another. */
  add({ owner, refresh, scopes }: Tokens, { asDefault }: Pick<Consent, 'asDefault'>): boolean {
    const others = this.#grants.filter((held) => held.owner !== owner.id);
    if (others.length >= MAX_GOOGLE_ACCOUNTS) return false;
    const place = this.#grants.findIndex((held) => held.owner === owner.id);
    const grant: Grant = {
      owner: owner.id,
      email: owner.email,
      refreshToken: refresh,
      scopes,
      lastUsedAt: Date.now(),
      ended: false,
    };
    this.#save(others.toSpliced(asDefault ? 0 : place === -1 ? others.length : place, 0, grant));
    return true;
  }

  /** Gives a token for one product, of the named account or of the first that has it. */
  async accessToken(product: GoogleProduct, account: string, renew = false): Promise<string> {
    const grant = this.#grantFor(product, account);
    const client = this.client();
    if (!grant || !client) throw notConnected('This Google product is not connected.');
    this.#noteUse(grant);
    const held = this.#access.get(grant);
    if (held && !renew && held.expiresAt - RENEW_BEFORE_MS > Date.now()) return held.token;
    // Calls that run side by side share one refresh.
    const renewing =
      this.#renewing.get(grant) ?? this.#renew(grant, client).finally(() => this.#renewing.delete(grant));
    this.#renewing.set(grant, renewing);
    return renewing;
  }

  /** Revokes one account, or all. False when Google could not be told; the grants are deleted either way. */
  async remove(account?: string): Promise<boolean> {
    const leaving = this.#grants.filter(({ email }) => account === undefined || email === account);
    if (account !== undefined && leaving.length === 0)
      throw new Refused(400, `${account} is not a connected Google account.`);
    const revoked = await Promise.all(
      leaving.map(async (grant) => grant.ended || revoke(grant.refreshToken)),
    );
    this.#save(this.#grants.filter((grant) => !leaving.includes(grant)));
    return revoked.every(Boolean);
  }

  /** Ends what was not used for half a year. What cannot be revoked now is tried again at the next sweep. */
  async sweepIdle(now = Date.now()): Promise<void> {
    const idle = this.#grants.filter(({ lastUsedAt }) => now - lastUsedAt > IDLE_LIMIT_MS);
    if (idle.length === 0) return;
    const ended = await Promise.all(
      idle.map(async (grant) => (grant.ended || (await revoke(grant.refreshToken)) ? grant : null)),
    );
    if (ended.some(Boolean)) this.#save(this.#grants.filter((grant) => !ended.includes(grant)));
  }

  #grantFor(product: GoogleProduct, account: string): Grant | undefined {
    const covers = ({ scopes, ended }: Grant) => !ended && productsOf(scopes).includes(product);
    if (!account) return this.#grants.find(covers);
    const place = this.accounts().findIndex(({ id, account: email }) => id === account || email === account);
    const grant = this.#grants[place];
    if (!grant) throw new Refused(400, `${account} is not a connected Google account.`);
    return covers(grant) ? grant : undefined;
  }

  async #renew(grant: Grant, client: GoogleClient): Promise<string> {
    try {
      const { access, expiresAt, refresh } = await refreshTokens(client, grant.refreshToken);
      this.#access.set(grant, { token: access, expiresAt });
      if (refresh && refresh !== grant.refreshToken) this.#change(grant, { refreshToken: refresh });
      return access;
    } catch (error) {
      if (!(error instanceof GrantEnded)) throw error;
      this.#change(grant, { ended: true });
      throw notConnected("Google ended Dorvane's access. Connect it again on the Integrations page.");
    }
  }

  /** Kept to the day: a file write for every call would be for nothing. */
  #noteUse(grant: Grant): void {
    const now = Date.now();
    if (now - grant.lastUsedAt > DAY_MS) this.#change(grant, { lastUsedAt: now });
  }

  /** Does nothing to a grant that has been replaced or removed since. */
  #change(grant: Grant, change: Partial<Grant>): void {
    if (!this.#grants.includes(grant)) return;
    Object.assign(grant, change);
    this.#save(this.#grants);
  }

  #save(grants: Grant[]): void {
    this.#grants = grants;
    untilWritten('google.sealed', () => {
      const isKept = this.#record.write(this.#grants.length > 0 ? JSON.stringify(this.#grants) : null);
      if (!isKept) throw new Error('they cannot be written now');
    });
  }
}
