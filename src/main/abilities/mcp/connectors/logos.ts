// The logos of remote tool servers: their own icon, or the one of their site. Kept as data addresses.
import { answerOr } from '../../../../shared/basics/attempt.ts';
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { guessIdentity, pickServerIcon } from '../../../../shared/mcp/identity.ts';
import type { McpServerConfig } from '../../../../shared/settings/blocks.ts';
import { KeptState } from '../../../core/store/kept-state.ts';
import { readUpTo } from '../../../core/net/read-body.ts';
import { outsideFetch } from '../outside-fetch.ts';

const MAX_LOGO_BYTES = 200 * 1024;
/** Base64 takes a third more. */
const MAX_ADDRESS_CHARS = 1.4 * MAX_LOGO_BYTES;
const TIMEOUT_MS = 8 * SECOND_MS;

const IMAGE_TYPES = [
  'image/png',
  'image/svg+xml',
  'image/x-icon',
  'image/vnd.microsoft.icon',
  'image/webp',
  'image/jpeg',
  'image/gif',
];

const logos = new KeptState<Record<string, string>>('mcp-logos.json', (stored) =>
  Object.fromEntries(
    Object.entries(asRecord(stored)).flatMap(([id, logo]) =>
      asString(logo).startsWith('data:image/') ? [[id, asString(logo)]] : [],
    ),
  ),
);

export function logoOf(id: string): string | null {
  return answerOr(() => logos.current[id], null);
}

export function saveLogo(id: string, logo: string | null): void {
  if (logo === logoOf(id)) return;
  logos.note(({ [id]: _before, ...others }) => (logo ? { ...others, [id]: logo } : others));
}

/** The first of the addresses that leads to a picture. */
async function fetchLogo(candidates: readonly string[]): Promise<string | null> {
  for (const address of candidates) {
    const logo = await readLogo(address).catch(() => null);
    if (logo) return logo;
  }
  return null;
}

async function readLogo(address: string): Promise<string | null> {
  if (address.startsWith('data:image/')) return address.length <= MAX_ADDRESS_CHARS ? address : null;
  if (!/^https:/i.test(address)) return null;
  const response = await outsideFetch(address, { signal: AbortSignal.timeout(TIMEOUT_MS) });
  const [type = ''] = (response.headers.get('content-type') ?? '').split(';', 1);
  const mimeType = type.trim().toLowerCase();
  const isPicture = response.ok && IMAGE_TYPES.includes(mimeType);
  const bytes = await readUpTo(response, isPicture ? MAX_LOGO_BYTES + 1 : 1);
  if (!isPicture || bytes.length === 0 || bytes.length > MAX_LOGO_BYTES) return null;
  return `data:${mimeType};base64,${bytes.toString('base64')}`;
}

/** Looks for a server's logo. When there is none to be found, it keeps the one that it has. */
export async function refreshLogo({ id, url = '' }: McpServerConfig, icons: unknown): Promise<void> {
  const { site } = guessIdentity(url);
  const favicons = [site, URL.parse(url)?.origin].flatMap((address) =>
    address ? [`${address.replace(/\/+$/, '')}/favicon.ico`] : [],
  );
  const logo = await fetchLogo([pickServerIcon(icons) ?? '', ...favicons]);
  if (logo) saveLogo(id, logo);
}
