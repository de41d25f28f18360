// What this computer can do, asked once for the life of the page.
import { useEffect, useState } from 'react';
import { lazy } from '../../../shared/basics/lazy.ts';
import type { PlatformReport } from '../../../shared/bridge/channels/settings.ts';
import { dorvane } from '../bridge.ts';

type KnownFacts = Pick<PlatformReport, 'os' | 'capabilities'> & Partial<PlatformReport>;

const NOTHING_KNOWN: KnownFacts = { os: '', capabilities: [] };

let answered = NOTHING_KNOWN;

/** A failure is not retried, and makes every capability look present. */
export const fetchPlatformCapabilities = lazy(async () => {
  answered = await dorvane.platform.capabilities().catch(() => NOTHING_KNOWN);
  return answered;
});

/** Empty until known. */
export const knownOs = () => answered.os;

export function usePlatformCapabilities() {
  const [facts, setFacts] = useState(answered);
  useEffect(() => void fetchPlatformCapabilities().then(setFacts), []);

  const { os, capabilities, machine, data } = facts;
  return {
    /** Empty until known. */
    os,
    store: facts.store === true,
    /** Why the capability is not available here, or null when it is. */
    missing: (id: string) =>
      capabilities.find((entry) => entry.id === id && !entry.available)?.reason ?? null,
    machine,
    data,
    wayland: os === 'linux' && machine?.displayServer === 'wayland',
  };
}
