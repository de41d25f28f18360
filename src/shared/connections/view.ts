// What the Integrations page is shown.
import type { OkResult } from '../basics/errors.ts';
import { asRecord, asString } from '../basics/records.ts';
import { type Sayable, sentenceIn } from '../language/said.ts';
import type { ServiceHow, ServiceId } from './catalogue.ts';

export interface GoogleAccountEntry {
  id: string;
  account: string | null;
  /** Used unless another is named. */
  primary: boolean;
  products: string[];
  /** Google ended the grant. */
  reconnect: boolean;
}

export interface IntegrationRow {
  id: ServiceId;
  label: string;
  how: ServiceHow;
  available: boolean;
  connected: boolean;
  /** The account, site or folder that it is connected under. */
  account: string | null;
  detail: string;
  /** Google ended the grant. */
  reconnect?: true;
  /** Variables that the local API lacks to offer it. */
  toSet?: readonly string[];
}

export interface GithubStatus {
  available: boolean;
  connected: boolean;
  login: string | null;
  /** While the user has a code to enter. */
  pending: { userCode: string; verificationUri: string } | null;
  error: Sayable | null;
}

export interface IntegrationsView {
  signedIn: boolean;
  calendar: { available: boolean; connected: boolean; account: string | null };
  github: GithubStatus;
  google: {
    available: boolean;
    account: string | null;
    products: IntegrationRow[];
    accounts: GoogleAccountEntry[];
    canAdd: boolean;
  };
  services: IntegrationRow[];
  /** The product API runs on this computer, with the user's own credentials. */
  local: boolean;
}

/** The services that can be connected, or are. A folder of notes is none. */
export function offeredServices({ calendar, services }: IntegrationsView) {
  return [calendar, ...services.filter(({ how }) => how !== 'folder')].filter(({ available }) => available);
}

export interface ConnectOptions {
  chooseAccount?: boolean;
  addAccount?: boolean;
  shop?: string;
}

export interface IntegrationAnswer extends OkResult<Sayable> {
  view: IntegrationsView;
  /** Telegram's link, to open or to scan. */
  url?: string;
}

export interface OpenedAddress {
  ok: boolean;
  error?: string;
}

export interface GoogleCheckAccount {
  id: string;
  account: string | null;
  /** By their ids. */
  products: Record<string, { state: string; message?: Sayable }>;
}

export function readCheckAccount(value: unknown): GoogleCheckAccount {
  const { id, account, products } = asRecord(value);
  const states = Object.entries(asRecord(products)).map(([product, given]) => {
    const answer = asRecord(given);
    return [product, { state: asString(answer.state), message: sentenceIn(answer) || undefined }];
  });
  return { id: asString(id), account: asString(account) || null, products: Object.fromEntries(states) };
}

export interface GoogleCheck extends OkResult<Sayable> {
  checkedAt: string | null;
  accounts: GoogleCheckAccount[];
}
