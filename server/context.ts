// What the routes of one running server share.
import path from 'node:path';
import { LOCAL_API_FOLDER } from '../src/main/core/account/local-api/files.ts';
import {
  type Providers,
  readProviders,
  readVariables,
} from '../src/main/core/account/local-api/providers.ts';
import { saveVariables } from '../src/main/core/account/local-api/save-variables.ts';
import { AccountStore } from './account/account-store.ts';
import { Approvals } from './account/approvals.ts';
import { AccessKeys } from './assistants/access-keys.ts';
import { JobDesk } from './assistants/job-desk.ts';
import { GoogleGrants } from './connections/google/grants.ts';
import { RefusedCredentials } from './connections/refused-credentials.ts';
import { SealedRecord } from './connections/sealed-record.ts';
import { TelegramDoor } from './connections/telegram/door.ts';
import type { PromptLibrary } from './models/prompt-library.ts';
import type { SkillLibrary } from './skills/skill-library.ts';

export interface ServerOptions {
  /** The program's data folder. */
  dataFolder: string;
  /** The only device that may sign in. */
  deviceId: string;
  /** What the program proves its sign-ins with. */
  signInKey: string;
  /** The provider variables of the environment. They win over `server.env`. */
  environment: Record<string, string>;
  prompts: PromptLibrary;
  skills: SkillLibrary;
  /** Seals the grants of connected services, in base64. Without it they last until the server ends. */
  grantsKey?: string | null;
  /** The built browser helper, which is offered for download. */
  extensionFolder?: string;
  /** Something came from outside that the program should fetch. */
  onArrival?: () => void;
  /** The keys of outside assistants were ended, as another program has the address that they are for. */
  onKeysEnded?: () => void;
}

export interface ServerContext {
  deviceId: string;
  signInKey: string;
  accounts: AccountStore;
  approvals: Approvals;
  prompts: PromptLibrary;
  skills: SkillLibrary;
  /** Read afresh, so that an edit of `server.env` needs no restart. */
  providers(): Providers;
  /** The same for any variable of `server.env`. Gives the empty text for one that is not set. */
  variables(): (name: string) => string;
  /** Writes `server.env`. What the environment sets stays as it is. */
  saveVariables(changes: Readonly<Record<string, string>>): void;
  google: GoogleGrants;
  telegram: TelegramDoor;
  refusedCredentials: RefusedCredentials;
  accessKeys: AccessKeys;
  jobDesk: JobDesk;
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
  signInKey,
  environment,
  prompts,
  skills,
  extensionFolder,
  grantsKey,
  onArrival = () => {},
}: ServerOptions): ServerContext {
  const variables = () => readVariables(dataFolder, environment);
  const sealingKey = grantsKey ? Buffer.from(grantsKey, 'base64') : null;
  const sealed = (name: string) => path.join(dataFolder, LOCAL_API_FOLDER, name);
  return {
    variables,
    saveVariables: (changes) => saveVariables(dataFolder, changes),
    google: new GoogleGrants(sealed('google.sealed'), sealingKey, variables),
    telegram: new TelegramDoor(
      new SealedRecord(sealed('telegram.sealed'), sealingKey, 'messages from Telegram'),
      variables,
      onArrival,
    ),
    refusedCredentials: new RefusedCredentials(),
    accessKeys: new AccessKeys(dataFolder),
    jobDesk: new JobDesk(onArrival),
    extensionFolder,
    deviceId,
    signInKey,
    accounts: new AccountStore(dataFolder),
    approvals: new Approvals(),
    prompts,
    skills,
    providers: () => readProviders(dataFolder, environment),
    recordsFolder: path.join(dataFolder, LOCAL_API_FOLDER, 'records'),
  };
}
