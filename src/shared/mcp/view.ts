// Tool servers as the pages see them.
import { type Sayable } from '../language/said.ts';
import type { ConnectorAuth } from './directory.ts';

/** One row for each server that was started, or that could not be. */
export interface McpServerStatus {
  /** Its short name. */
  name: string;
  running: boolean;
  tools: number;
  error: Sayable | null;
}

type ConnectorState = 'off' | 'connecting' | 'connected' | 'needs_sign_in' | 'error';

export interface ConnectorTool {
  name: string;
  title: string;
  description: string;
  /** It can change things. */
  write: boolean;
  enabled: boolean;
  ask: boolean;
}

export interface ConnectorView {
  id: string;
  name: string;
  transport: 'http' | 'stdio';
  url: string | null;
  command: string | null;
  auth: ConnectorAuth;
  enabled: boolean;
  state: ConnectorState;
  error: Sayable | null;
  /** A data address. */
  logo: string | null;
  mark: string | null;
  description: string;
  version: string | null;
  tools: ConnectorTool[];
  resources: { name: string; description: string; uri: string }[];
  prompts: { name: string; description: string }[];
  signedIn: boolean;
  /** Whether its sign-in can be kept on this computer. */
  sealed: boolean;
  /** When its card was made and from what; null without one. */
  explored: { at: number; tools: number; resources: number; prompts: number; docs: boolean } | null;
}

export interface ConnectorAnswer {
  ok: boolean;
  message?: Sayable;
  /** The server knows only programs that its own settings list. */
  asksClientId?: true;
  id?: string;
  connectors: ConnectorView[];
}

export interface NewConnector {
  url: string;
  auth?: ConnectorAuth;
  name?: string;
  authHeader?: string;
  apiKey?: string;
}

export type DirectoryAction = 'add' | 'added' | 'sign_in' | 'retry' | 'connecting' | 'enable';

/** What the button beside a server of the directory does, given the connector that is the same server. */
export function directoryConnectorAction(view: ConnectorView | null | undefined): DirectoryAction {
  switch (view?.state) {
    case undefined:
      return 'add';
    case 'connected':
      return 'added';
    case 'needs_sign_in':
      return view?.auth === 'oauth' ? 'sign_in' : 'retry';
    case 'connecting':
      return 'connecting';
    case 'off':
      return 'enable';
    case 'error':
      return 'retry';
  }
}
