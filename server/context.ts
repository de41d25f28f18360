// What the routes of one running server share.
import path from 'node:path';
import { LOCAL_API_FOLDER } from '../src/main/core/account/local-api/files.ts';
import { type Providers, readProviders } from '../src/main/core/account/local-api/providers.ts';
import { AccountStore } from './account/account-store.ts';
import { Approvals } from './account/approvals.ts';
import type { PromptLibrary } from './models/prompt-library.ts';

export interface ServerOptions {
  /** The program's data folder. */
  dataFolder: string;
  /** The only device that may sign in. */
  deviceId: string;
  /** The provider variables of the environment. They win over `server.env`. */
  environment: Record<string, string>;
  prompts: PromptLibrary;
  /** The built browser helper, which is offered for download. */
  extensionFolder?: string;
}

export interface ServerContext {
  deviceId: string;
  accounts: AccountStore;
  approvals: Approvals;
  prompts: PromptLibrary;
  /** Read afresh, so that an edit of `server.env` needs no restart. */
  providers(): Providers;
  /**
   * Where routes keep what they hold about the user. Everything in it is exported with the account and deleted
   * with it, so it holds no secret and is not cached. It may not exist yet.
   */
  recordsFolder: string;
  extensionFolder: string | undefined;
}

export function createContext({
  dataFolder,
  deviceId,
  environment,
  prompts,
  extensionFolder,
}: ServerOptions): ServerContext {
  return {
    extensionFolder,
    deviceId,
    accounts: new AccountStore(dataFolder),
    approvals: new Approvals(),
    prompts,
    providers: () => readProviders(dataFolder, environment),
    recordsFolder: path.join(dataFolder, LOCAL_API_FOLDER, 'records'),
  };
}
