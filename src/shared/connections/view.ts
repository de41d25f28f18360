// What the Integrations page is shown.
import type { OkResult } from '../basics/errors.ts';
import type { GoogleProduct, ServiceHow, ServiceId } from './catalogue.ts';

export interface GoogleAccountEntry {
  id: string;
  account: string | null;
  /** Used unless another is named. */
  primary: boolean;
  products: string[];
  /** Google ended the grant. */
  reconnect: boolean;
}

/** @public The Integrations page */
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
  error: string | null;
}

/** @public The Integrations page */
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

/** @public The Integrations page */
export interface ConnectOptions {
  chooseAccount?: boolean;
  addAccount?: boolean;
  shop?: string;
}

/** @public The Integrations page */
export interface IntegrationAnswer extends OkResult {
  view: IntegrationsView;
  /** Telegram's link, to open or to scan. */
  url?: string;
}

/** @public The Integrations page */
export interface GoogleCheckAccount {
  id: string;
  account: string | null;
  products: Partial<Record<GoogleProduct, { state: string; message?: string }>>;
}

/** @public The Integrations page */
export interface GoogleCheck extends OkResult {
  checkedAt: string | null;
  accounts: GoogleCheckAccount[];
}
