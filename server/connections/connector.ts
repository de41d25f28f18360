// What a row of the connectors' table is, and the answer that one of its calls gives.
import { type OutsideName, outsideAddress } from '../../src/main/core/net/addresses.ts';
import type { UnknownRecord } from '../../src/shared/basics/records.ts';
import { said, type Said, type Sayable } from '../../src/shared/language/said.ts';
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

export type Send = (request: ServiceRequest) => Promise<ServiceAnswer>;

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
  /** The headers that let the call in, and those that the service wants of every call. A signature covers `sent`. */
  headers(
    call: ConnectorCall,
    sent: { method: string; address: URL },
  ): Promise<Record<string, string>> | Record<string, string>;
  /** What the program may do besides its operations. Left out, everything that the credential allows. */
  relays?: 'reads' | 'nothing';
  /** Puts in what only this side knows. */
  prepare?(request: ServiceRequest, call: ConnectorCall, send: Send): Promise<ServiceRequest>;
  /** Gives fresh headers after a 401. Left out where the credential is the user's own. */
  renew?(call: ConnectorCall): Promise<Record<string, string>>;
  /** What the program may ask for by name, without knowing the service's own calls. */
  operations?: Readonly<
    Record<string, (variables: UnknownRecord, send: Send, call: ConnectorCall) => Promise<ServiceAnswer>>
  >;
  /** These three are for a service that is connected by more than its variables. */
  status?(call: Pick<ConnectorCall, 'context' | 'read'>): ConnectorState | Promise<ConnectorState>;
  start?(call: Omit<ConnectorCall, 'signal'>): Promise<{ url: string }> | { url: string };
  /** Ends in a sentence for the user. */
  disconnect?(call: Pick<ConnectorCall, 'context' | 'read'>): Promise<Sayable> | Sayable;
}

/** For a service without its credentials. The page has a form for them. */
export function setUpFirst(label: string): Said {
  return said('{label} has to be set up first, on the Integrations page.', { label });
}

export function unreachable(place: string, reason: string): Refused {
  return new Refused(502, said('{place} could not be reached ({reason}).', { place, reason }));
}

export function notConnected(message: Sayable): Refused {
  return new Refused(409, message, 'not_connected');
}

export function bearer(token: string): Record<string, string> {
  return { authorization: `Bearer ${token}` };
}

/** A service that takes one token of the user's own. */
export function tokenConnector(
  id: string,
  address: OutsideName,
  headers: (token: string) => Record<string, string> = bearer,
): Connector {
  const variable = `DORVANE_${id.toUpperCase()}_KEY`;
  return {
    variables: [variable],
    base: () => outsideAddress(address),
    headers: ({ read }) => headers(read(variable)),
  };
}
