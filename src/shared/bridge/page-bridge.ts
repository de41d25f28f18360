// Builds the page's `dorvane` object from the channel table, over a host's transport.
import type { Unsubscribe } from '../basics/emitter.ts';
import { CHANNELS, type PageBridge } from './contract.ts';
import type { Adapter } from './member.ts';

export interface PageTransport {
  call(channel: string, args: unknown[]): Promise<unknown>;
  send(channel: string, args: unknown[]): void;
  subscribe(channel: string, listener: (payload: unknown[]) => void): Unsubscribe;
}

interface Member {
  kind: 'call' | 'send' | 'subscription';
  channel: string;
  params?: readonly string[];
  adapt?: Adapter;
}

interface Namespace {
  [name: string]: Member | Namespace;
}

function isMember(entry: Member | Namespace): entry is Member {
  return typeof entry.channel === 'string';
}

function bindMember({ kind, channel, params = [], adapt }: Member, transport: PageTransport) {
  if (kind === 'subscription') {
    return (callback: (...values: unknown[]) => void) =>
      transport.subscribe(channel, (payload) =>
        callback(...(adapt ? Reflect.apply(adapt, undefined, payload) : payload)),
      );
  }
  return (...given: unknown[]) =>
    transport[kind](
      channel,
      adapt ? Reflect.apply(adapt, undefined, given) : params.map((_, index) => given[index]),
    );
}

function bindNamespace(namespace: Namespace, transport: PageTransport): object {
  const bound = Object.entries(namespace).map(([name, entry]) => [
    name,
    isMember(entry) ? bindMember(entry, transport) : bindNamespace(entry, transport),
  ]);
  return Object.fromEntries(bound);
}

export function buildPageBridge(transport: PageTransport): PageBridge {
  // The object and its type are both derived from the one table, which the compiler cannot follow.
  return bindNamespace(CHANNELS, transport) as PageBridge;
}
