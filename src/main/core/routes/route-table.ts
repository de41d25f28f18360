// Which model ids each route is asked for, in order: built in, from the environment, or served.
import { asStrings, isRecord, parseJson } from '../../../shared/basics/records.ts';
import { logger } from '../log/logger.ts';

const log = logger('routing');

const MODEL_ID = /^[a-z0-9][a-z0-9._/-]{1,79}$/i;
const MAX_MODELS = 4;

export interface RouteTable {
  /** 0 is the built-in table. */
  readonly version: number;
  readonly dictationCleanup: readonly string[];
  readonly editCleanup: readonly string[];
  /** The agent's executing model, which is also given screenshots. */
  readonly agentDeepseek: string;
  readonly agentPlanner: string;
}

export const DEFAULT_ROUTES: RouteTable = {
  version: 0,
  dictationCleanup: ['qwen/qwen3.8-27b', 'openai/gpt-oss-120b'],
  editCleanup: ['qwen/qwen3.8-27b', 'openai/gpt-oss-120b'],
  agentDeepseek: 'deepseek-flash',
  agentPlanner: 'deepseek-v4-pro',
};

let current = DEFAULT_ROUTES;

export function routes(): RouteTable {
  return current;
}

/** @public Tests begin anew with it */
export function resetRoutes(): void {
  current = DEFAULT_ROUTES;
}

function modelList(value: unknown, builtIn: readonly string[]): readonly string[] {
  const models = asStrings(value).filter((id) => MODEL_ID.test(id));
  return models.length > 0 ? models.slice(0, MAX_MODELS) : builtIn;
}

function model(value: unknown, builtIn: string): string {
  return typeof value === 'string' && MODEL_ID.test(value) ? value : builtIn;
}

/** Any other version is adopted, a lower one too: that is how the server takes a table back. */
export function applyRouteConfig(value: unknown): { applied: boolean; version: number } {
  const refused = { applied: false, version: current.version };
  if (!isRecord(value)) return refused;
  const version = Number(value.version);
  if (!Number.isInteger(version) || version < 1 || version === current.version) return refused;
  current = {
    version,
    dictationCleanup: modelList(value.dictationCleanup, DEFAULT_ROUTES.dictationCleanup),
    editCleanup: modelList(value.editCleanup, DEFAULT_ROUTES.editCleanup),
    agentDeepseek: model(value.agentDeepseek, DEFAULT_ROUTES.agentDeepseek),
    agentPlanner: model(value.agentPlanner, DEFAULT_ROUTES.agentPlanner),
  };
  return { applied: true, version };
}

export function applyRoutesFromEnvironment(text = process.env.DORVANE_ROUTES): void {
  if (!text) return;
  const config = parseJson(text);
  if (config === undefined) return log.warn('DORVANE_ROUTES is not valid JSON; the built-in order applies');
  const { applied, version } = applyRouteConfig(config);
  if (applied) log.info(`using DORVANE_ROUTES v${version} from the environment`);
}
