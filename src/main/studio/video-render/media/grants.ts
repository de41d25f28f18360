// Which local files the studio's pages may read, each under an address that nobody can guess.
import path from 'node:path';
import { platform } from '../../../../platform/current.ts';

interface Grant {
  path: string;
  /** How many have asked for it and not yet given it back. */
  users: number;
}

const grants = new Map<string, Grant>();

function idIn(address: string): string {
  return address.slice(address.lastIndexOf('/') + 1);
}

/** The address under which the studio's pages read a local file, until `revokeMedia` has had it as often as this. */
export function grantMedia(file: string): string {
  const resolved = path.resolve(file);
  const [id, grant] = Array.from(grants).find(([, { path: granted }]) => granted === resolved) ?? [
    crypto.randomUUID(),
    { path: resolved, users: 0 },
  ];
  grant.users++;
  grants.set(id, grant);
  return platform().studio.mediaAddress(id);
}

export function revokeMedia(addresses: readonly string[]): void {
  for (const address of addresses) {
    const id = idIn(address);
    const grant = grants.get(id);
    if (grant && --grant.users === 0) grants.delete(id);
  }
}

export function grantedFile(id: string): string | undefined {
  return grants.get(id)?.path;
}
