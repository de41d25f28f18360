// The running local tool servers, and the reasons why others are not. Reading this loads nothing else.
import { type Sayable } from '../../../../shared/language/said.ts';
import type { McpServerConfig } from '../../../../shared/settings/blocks.ts';
import type { ServerProcess } from '../launch/server-process.ts';
import type { ServerLists } from '../servers/offers.ts';
import type { StdioClient } from './stdio-client.ts';

export interface McpLocalServer extends ServerLists {
  config: McpServerConfig;
  process: ServerProcess;
  client: StdioClient;
  error: Sayable | null;
  instructions: string | null;
  /** How many tools it offers to the agent. */
  offered: number;
}

export const localServers = new Map<string, McpLocalServer>();

/** By slug: why a server cannot be started. */
export const unstartable = new Map<string, Sayable>();
