// What a row of the connectors' table is, and the answer that one of its calls gives.
import { type OutsideName, outsideAddress } from '../../src/main/core/net/addresses.ts';
import type { UnknownRecord } from '../../src/shared/basics/records.ts';
import type { ServerContext } from '../context.ts';
import { Refused } from '../http/route.ts';

export interface ServiceAnswer {
  /** The service's own. */
  status: number;
  ok: boolean;
  body: unknown;
  headers: Record<string, string>;
  /** The answer was too large: `body` is the beginning of its text. */
  truncated?: boolean;
}

/** What an operation may send to its service. */
export interface ServiceRequest {
  method?: string;
  path: string;
  query?: unknown;
  body?: unknown;
}

/** A call on its way, as a row sees it. */
export interface ConnectorCall {
  /** The request as the program made it. */
  request: UnknownRecord;
  context: ServerContext;
  /** Aborts when the program no longer waits. */
  signal: AbortSignal;
  /** Gives a variable of `server.env`, or the empty text. */
  read(name: string): string;
}

export interface ConnectorState {
  connected: boolean;
  account: string | null;
}

export interface Connector {
  /** All must be set before the service is available. The guide says how to get each. */
  variables: readonly string[];
  /** What a request's path is appended to. */
  base(call: ConnectorCall): string;
  /** The headers that let the call in, and those that the service wants of every call. */
  headers(call: ConnectorCall): Promise<Record<string, string>> | Record<string, string>;
  /** Gives fresh headers after a 401. Left out where the credential is the user's own. */
  renew?(call: ConnectorCall): Promise<Record<string, string>>;
  /** What the program may ask for by name, without knowing the service's own calls. */
  operations?: Readonly<
    Record<
      string,
      (
        variables: UnknownRecord,
        send: (request: ServiceRequest) => Promise<ServiceAnswer>,
        call: ConnectorCall,
      ) => Promise<ServiceAnswer>
    >
  >;
  /** These three are for a service that is connected by more than its variables. */
  status?(call: Pick<ConnectorCall, 'context' | 'read'>): ConnectorState | Promise<ConnectorState>;
  start?(call: Omit<ConnectorCall, 'signal'>): Promise<{ url: string }> | { url: string };
  disconnect?(
    call: Pick<ConnectorCall, 'context' | 'read'>,
  ): Promise<{ message: string }> | { message: string };
}

export function notConnected(message: string): Refused {
  return new Refused(409, message, 'not_connected');
}

/** The variable that holds a service's own token. */
function keyVariable(id: string): string {
  return `DORVANE_${id.toUpperCase()}_KEY`;
}

/** A service whose REST API takes one token, as a bearer. */
export function tokenConnector(
  id: string,
  address: OutsideName,
  headers: Record<string, string> = {},
): Connector {
  const variable = keyVariable(id);
  return {
    variables: [variable],
    base: () => outsideAddress(address),
    headers: ({ read }) => ({ authorization: `Bearer ${read(variable)}`, ...headers }),
  };
}
