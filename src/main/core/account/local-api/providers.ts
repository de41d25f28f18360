// What the user set up behind the local API, from the environment or from `server.env`: the speech and language
// providers, and the credentials of connected services.
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { parseEnv } from 'node:util';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { errorCode } from '../../../../shared/basics/errors.ts';
import { CONNECTOR_SERVICES } from '../../../../shared/connections/catalogue.ts';
import { routes } from '../../routes/route-table.ts';
import { SERVER_ENV_FILE } from './files.ts';

const OWNERS = ['ASR', 'LLM', 'GOOGLE', 'GITHUB', ...CONNECTOR_SERVICES.map((id) => id.toUpperCase())];
const SERVER_VARIABLE = new RegExp(`^DORVANE_(?:${OWNERS.join('|')})_[A-Z_]+$`);

export function isServerVariable(name: string): boolean {
  return SERVER_VARIABLE.test(name);
}

export interface Provider {
  url: string;
  /** Empty for a provider that needs none. */
  key: string;
  /** Empty to pass on the model that the program asked for. */
  model: string;
}

/** The two routes of chat calls. */
export type ChatRoute = 'cleanup' | 'agent';

export interface Providers {
  speech: Provider | null;
  language: Provider | null;
  /** Empty where the language provider's own model serves. */
  modelByRole: Record<ChatRoute | 'planner', string>;
}

export function serverVariables(env: NodeJS.ProcessEnv): Record<string, string> {
  return Object.fromEntries(
    Object.entries(env).flatMap(([name, value]) => (value && isServerVariable(name) ? [[name, value]] : [])),
  );
}

export function isSecretVariable(name: string): boolean {
  return /_(?:KEY|SECRET|TOKEN)$/.test(name);
}

/**
 * Windows PowerShell's ">" writes UTF-16. The decoder drops either kind of byte-order mark. Its ">>" writes that even
 * behind lines in UTF-8, which leaves a zero after each letter.
 */
export function decodeSettings(bytes?: Uint8Array): string {
  return new TextDecoder(bytes?.[0] === 0xff ? 'utf-16le' : 'utf-8').decode(bytes).replaceAll('\0', '');
}

function readServerEnv(dataFolder: string): NodeJS.Dict<string> {
  try {
    return parseEnv(decodeSettings(readFileSync(path.join(dataFolder, SERVER_ENV_FILE))));
  } catch (error) {
    if (errorCode(error) === 'ENOENT') return {};
    throw error;
  }
}

/** The keys among the variables. A file that cannot be read has none to give away. */
export function secretValues(dataFolder: string, environment: Record<string, string>): string[] {
  const variables = Object.entries({ ...orElse(() => readServerEnv(dataFolder), {}), ...environment });
  return variables.flatMap(([name, value]) => (isSecretVariable(name) && value?.trim()) || []);
}

/** Gives a variable's value, or the empty text. Each call reads `server.env` afresh. */
export function readVariables(
  dataFolder: string,
  environment: Record<string, string>,
): (name: string) => string {
  const variables = { ...readServerEnv(dataFolder), ...environment };
  return (name) => variables[name]?.trim() ?? '';
}

export function readProviders(dataFolder: string, environment: Record<string, string>): Providers {
  const read = readVariables(dataFolder, environment);
  const provider = (prefix: string): Provider | null => {
    const url = read(`${prefix}_URL`);
    return url ? { url, key: read(`${prefix}_KEY`), model: read(`${prefix}_MODEL`) } : null;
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

export interface AnsweringModel {
  model: string;
  /** The user chose it, whatever the program asks for. */
  isSet: boolean;
}

/** Which model answers when `asked` is asked for over that route. */
export function answeringModel(
  providers: Providers | null,
  via: 'asr' | ChatRoute,
  asked: string,
): AnsweringModel {
  const role = via === 'agent' && asked === routes().agentPlanner ? 'planner' : via;
  const set =
    role === 'asr' ? providers?.speech?.model : providers?.modelByRole[role] || providers?.language?.model;
  return { model: set || asked, isSet: Boolean(set) };
}
