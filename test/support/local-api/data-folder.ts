// Prepares a data folder as if its user had set up a provider and signed in.
import { randomUUID } from 'node:crypto';
import { appendFileSync, mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { AccountStore } from '../../../server/account/account-store.ts';
import { CREDENTIALS_FILE, type SignInCredentials } from '../../../src/main/core/account/credentials.ts';
import { DEVICE_FILE } from '../../../src/main/core/account/device.ts';
import { SERVER_ENV_FILE } from '../../../src/main/core/account/local-api/files.ts';
import type { Encryption } from '../../../src/platform/encryption.ts';
import type { Account } from '../../../src/shared/account/account.ts';
import { PROVIDER_KEY, type ScriptedProvider } from './scripted-provider.ts';

export interface ProviderChoice {
  /** False leaves the server without a speech provider. */
  speech?: boolean;
  /** False leaves the server without a language model. */
  language?: boolean;
}

/** Sets no model, so that the provider's record shows which one the program asked for. */
export function seedProviders(
  dataFolder: string,
  { url }: Pick<ScriptedProvider, 'url'>,
  { speech = true, language = true }: ProviderChoice = {},
): void {
  const lines = (prefix: string) => `${prefix}_URL=${url}\n${prefix}_KEY=${PROVIDER_KEY}\n`;
  mkdirSync(dataFolder, { recursive: true });
  writeFileSync(
    path.join(dataFolder, SERVER_ENV_FILE),
    (speech ? lines('DORVANE_ASR') : '') + (language ? lines('DORVANE_LLM') : ''),
  );
}

/** Adds to `server.env`, as the user would to connect a service. */
export function setServerVariables(dataFolder: string, variables: Record<string, string>): void {
  const lines = Object.entries(variables).map(([name, value]) => `${name}=${value}\n`);
  appendFileSync(path.join(dataFolder, SERVER_ENV_FILE), lines.join(''));
}

/** Call it before the server starts. `account` is laid over a user who has agreed to the data policy. */
export function seedSignIn(dataFolder: string, encryption: Encryption, account: Partial<Account> = {}): void {
  const device = { id: randomUUID() };
  const accounts = new AccountStore(dataFolder);
  const { token } = accounts.signIn(device);
  const user = accounts.update({
    name: 'Nora',
    email: 'nora@localhost',
    policyAcknowledged: true,
    ...account,
  })!;
  const record: SignInCredentials = { token, expiresAt: null, account: user };
  writeFileSync(path.join(dataFolder, DEVICE_FILE), JSON.stringify(device));
  writeFileSync(path.join(dataFolder, CREDENTIALS_FILE), encryption.encrypt(JSON.stringify(record)));
}
