// What the main process asks of the local API's worker (`server/local-api.worker.ts`).
import type { Account } from '../../../../shared/account/account.ts';
import type { ProxySettings } from '../../net/proxy.ts';
import type { Unsaved } from '../../store/file-troubles.ts';

/** Something waits for the next poll; or what happened in the worker that only the main process can tell the user. */
export type LocalApiNotice =
  | 'arrival'
  | 'keys ended'
  | 'date agreed'
  | { unsaved: Unsaved }
  | { setAside: string };

export interface LocalApiWorker {
  /** Gives the origin that it listens on, and a sign-in for this run where one is needed. */
  start(options: {
    dataFolder: string;
    promptsFolder: string;
    skillsFolder: string;
    deviceId: string;
    signInKey: string;
    environment: Record<string, string>;
    /** Seals what connected services granted, in base64. Null where the system protects no keys. */
    grantsKey: string | null;
    /** The user is signed in, and what tells so is locked. */
    needsSignIn: boolean;
  }): Promise<{ origin: string; lent: { token: string; user: Account } | null }>;
  /** Sends the calls to providers through a proxy. */
  useProxy(settings: ProxySettings): Promise<boolean>;
}
