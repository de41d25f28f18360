// The signed-in user, and the records that the account pages exchange with the main process.
import type { OkResult } from '../basics/errors.ts';
import type { FailedResult } from '../basics/failures.ts';
import { asRecord, asString, type UnknownRecord } from '../basics/records.ts';
import type { Said } from '../language/said.ts';

/** The server's user record. Fields that are not named here are carried along untouched. */
export interface Account {
  [field: string]: unknown;
  id: string;
  email: string;
  name?: string | null;
  /** The address of the profile picture. */
  picture?: string | null;
  policyAcknowledged?: boolean;
  audioConsent?: boolean;
  datasetConsent?: boolean;
}

/** What a page calls the account. The address of one that was made on this computer is nobody's. */
export function accountLabel({ email, name }: Account): string {
  return (email.endsWith('@localhost') && name?.trim()) || email;
}

export function readAccount(value: unknown): Account {
  const record = asRecord(value);
  return { id: '', ...record, email: asString(record.email) };
}

export type SignInProvider = 'google' | 'apple';
export type SignInProviders = Record<SignInProvider, boolean>;

export interface SignInOutcome extends OkResult {
  message: string;
  account?: Account;
}

export interface ConsentChoice {
  policy?: boolean;
  audio?: boolean;
  dataset?: boolean;
}

export interface Refusal {
  ok: false;
  message: string;
}

export type ConsentResult = { ok: true; account: Account | null } | Refusal;

export interface DatasetResult extends OkResult {
  on: boolean;
}

/** The server's answer, whole: `org` (null without a workspace) and `members`. */
export type WorkspaceView = UnknownRecord;
export type WorkspaceResult = { ok: true; view: WorkspaceView } | Refusal;
export type WorkspaceAction = 'invite' | 'remove';

export type ExportResult = { ok: true; message: Said; folder: string; file: string } | FailedResult;

/** A dictation made in the onboarding's practice field. */
export interface PracticeLanding {
  heard: string;
  cleaned: string;
  /** False when the text was only left on the clipboard. */
  delivered: boolean;
}

/** Which providers the local API has been given. */
export interface LocalSetUp {
  speech: boolean;
  language: boolean;
}
