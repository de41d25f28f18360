// Builds the page's `dorvane` object from the channel table, over a host's transport.
import type { Unsubscribe } from '../basics/emitter.ts';
import { PUBLIC_FORM, type PageBridge } from './contract.ts';
import type { Incoming, Outgoing, PageLocal } from './member.ts';

/** A host publishes the one object under each of these names. Our pages use the first. */
export const BRIDGE_GLOBALS = ['dorvane', 'quenmark'] as const;

export interface PageTransport {
  call(channel: string, args: unknown[]): Promise<unknown>;
  send(channel: string, args: unknown[]): void;
  subscribe(channel: string, listener: (payload: unknown[]) => void): Unsubscribe;
  /** Absent where the runtime keeps the paths of dropped files from its pages. */
  pathForFile?(file: object): string;
}

type Member =
  | { kind: 'call' | 'send'; channel: string; outgoing: Outgoing }
  | { kind: 'subscription'; channel: string; incoming?: Incoming }
  | { kind: 'local'; channel: string };

interface Namespace {
  [name: string]: Member | Namespace;
}

function isMember(entry: Member | Namespace): entry is Member {
  return typeof entry.channel === 'string';
}

function pathOf(file: object, transport: PageTransport): string {
  try {
    return transport.pathForFile?.(file) ?? '';
  } catch {
    // The runtime throws for anything that is not a file.
    return '';
  }
}

function bindMember(member: Member, transport: PageTransport) {
  const page: PageLocal = { pathForFile: (file) => pathOf(file, transport) };
  if (member.kind === 'local') return (file: object) => page.pathForFile(file);
  if (member.kind === 'subscription') {
    return (callback: (...values: unknown[]) => void) =>
      transport.subscribe(member.channel, (payload) =>
        callback(...(member.incoming?.(...payload) ?? payload)),
      );
  }
  return (...given: unknown[]) =>
    transport[member.kind](member.channel, Reflect.apply(member.outgoing, undefined, [page, ...given]));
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
  return bindNamespace(PUBLIC_FORM, transport) as PageBridge;
}
