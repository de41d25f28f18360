// The host that this process runs on. An entry file sets it before anything else runs.
import type { Platform } from './platform.ts';

let current: Platform | undefined;

export function setPlatform(host: Platform): void {
  current = host;
}

export function platform(): Platform {
  if (!current) throw new Error('No desktop host has been set for this process.');
  return current;
}
