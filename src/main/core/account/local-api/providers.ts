// The speech and language providers behind the local API, from the environment or from `server.env`.
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { parseEnv } from 'node:util';
import { errorCode } from '../../../../shared/basics/errors.ts';
import { SERVER_ENV_FILE } from './files.ts';

const PROVIDER_VARIABLE = /^DORVANE_(?:ASR|LLM)_/;

export interface Provider {
  /** What its variables begin with, for messages that say what to set. */
  prefix: string;
  url: string;
  /** Empty for a provider that needs none. */
  key: string;
  /** Empty to pass on the model that the program asked for. */
  model: string;
}

export type ChatRole = 'cleanup' | 'agent' | 'planner';

export interface Providers {
  speech: Provider | null;
  language: Provider | null;
  /** Empty where the language provider's own model serves. */
  modelByRole: Record<ChatRole, string>;
}

export function providerVariables(env: NodeJS.ProcessEnv): Record<string, string> {
  return Object.fromEntries(
    Object.entries(env).flatMap(([name, value]) =>
      value && PROVIDER_VARIABLE.test(name) ? [[name, value]] : [],
    ),
  );
}

function readServerEnv(dataFolder: string): NodeJS.Dict<string> {
  try {
    const bytes = readFileSync(path.join(dataFolder, SERVER_ENV_FILE));
    // Windows PowerShell's ">" writes UTF-16. The decoder drops either kind of byte-order mark.
    return parseEnv(new TextDecoder(bytes[0] === 0xff ? 'utf-16le' : 'utf-8').decode(bytes));
  } catch (error) {
    if (errorCode(error) === 'ENOENT') return {};
    throw error;
  }
}

export function readProviders(dataFolder: string, environment: Record<string, string>): Providers {
  const variables = { ...readServerEnv(dataFolder), ...environment };
  const read = (name: string) => variables[name]?.trim() ?? '';
  const provider = (prefix: string): Provider | null => {
    const url = read(`${prefix}_URL`);
    return url ? { prefix, url, key: read(`${prefix}_KEY`), model: read(`${prefix}_MODEL`) } : null;
  };
  const agent = read('DORVANE_LLM_AGENT_MODEL');
  return {
    speech: provider('DORVANE_ASR'),
    language: provider('DORVANE_LLM'),
    modelByRole: {
      cleanup: read('DORVANE_LLM_CLEANUP_MODEL'),
      agent,
      planner: read('DORVANE_LLM_PLANNER_MODEL') || agent,
    },
  };
}
