// What the person has set up for calls, hiring and paying.
import { asRecord, asStrings, asTrimmed, isFiniteNumber } from '../../basics/records.ts';
import { liesAt } from '../../browser/lies-at.ts';
import type { RealWorldSettings } from '../../settings/blocks.ts';

const MAX_ACCOUNT_CHARS = 120;
const MAX_CAP_USD = 100_000;

export const DEFAULT_REAL_WORLD: Readonly<RealWorldSettings> = {
  callAccount: '',
  marketplaces: [],
  capPerTaskUsd: 50,
  capPerMonthUsd: 200,
};

/** The marketplaces that hold the money until the work is delivered. */
export const ESCROW_PLATFORMS: readonly string[] = [
  'upwork.com',
  'fiverr.com',
  'freelancer.com',
  'peopleperhour.com',
  'mostaql.com',
  'khamsat.com',
  'guru.com',
];

/** The host of an address, with or without a scheme, less a leading "www.". */
export function hostOf(text: string | null): string | null {
  const address = text?.trim() ?? '';
  const url = URL.parse(/^[a-z][a-z\d+.-]*:\/\//i.test(address) ? address : `https://${address}`);
  return url?.hostname.toLowerCase().replace(/^www\./, '') || null;
}

export function isEscrowPlatform(host: string): boolean {
  return ESCROW_PLATFORMS.some((domain) => liesAt(host.toLowerCase(), domain));
}

export function cleanRealWorld(value: unknown): RealWorldSettings {
  const stored = asRecord(value);
  const hosts = asStrings(stored.marketplaces).map((entry) => hostOf(entry) ?? '');
  return {
    callAccount: asTrimmed(stored.callAccount).slice(0, MAX_ACCOUNT_CHARS),
    marketplaces: [...new Set(hosts.filter(isEscrowPlatform))],
    capPerTaskUsd: readCap(stored.capPerTaskUsd, DEFAULT_REAL_WORLD.capPerTaskUsd),
    capPerMonthUsd: readCap(stored.capPerMonthUsd, DEFAULT_REAL_WORLD.capPerMonthUsd),
  };
}

function readCap(value: unknown, fallback: number): number {
  return isFiniteNumber(value) && value >= 0 ? Math.min(value, MAX_CAP_USD) : fallback;
}
