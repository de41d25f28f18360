// Learns which prompts the server has, and rewrites references so that an older server can still be used.
import { asStrings } from '../../../shared/basics/records.ts';
import { MINUTE_MS, within } from '../../../shared/basics/time.ts';
import { logger } from '../log/logger.ts';
import { readAnswer } from '../net/answers.ts';
import {
  hasServerPrompt,
  promptPlaceholder,
  type PromptReference,
  replacePlaceholders,
  requestedPrompts,
  writeReference,
} from './server-prompts.ts';
import {
  NO_PROMPT_LIST,
  noteMinimumAppVersion,
  noteServerBehind,
  noteServerHas,
  readMinimumAppVersion,
} from './server-status.ts';

const log = logger('prompts');

const LIST_TTL_MS = 10 * MINUTE_MS;
const RETRY_AFTER_MS = 5 * MINUTE_MS;
const LIST_WAIT_MS = 1500;
const LIST_TIMEOUT_MS = 5000;

/** A call still makes sense without these. */
const OPTIONAL_KEY = /^(?:tool\.|agent-block-|cleanup-arabic$)/;

export const SERVER_NEEDS_UPDATE =
  "Dorvane's server needs an update before it can do this. Try again a little later.";

export interface CompatibleText {
  text: string;
  /** Each written old→new. */
  downgraded: string[];
  dropped: string[];
  /** Needed, and missing in every version. No model should be sent the text. */
  unresolved: string[];
}

let available: Set<string> | null = null;
const missing = new Set<string>();
let listedAt = 0;
let lastTryAt = 0;
let listing: Promise<void> | undefined;

/** @public Tests begin anew with it */
export function resetPromptCompat(): void {
  available = null;
  missing.clear();
  listedAt = 0;
  lastTryAt = 0;
  listing = undefined;
}

/** Resolves when the list is fresh, was fetched, or took too long. Never rejects. */
export async function ensureServerPrompts(url: string, key: string): Promise<void> {
  if (available && Date.now() - listedAt < LIST_TTL_MS) return;
  if (!listing) {
    if (!key || Date.now() - lastTryAt < RETRY_AFTER_MS) return;
    lastTryAt = Date.now();
    const address = URL.parse('/api/prompts', url);
    if (!address) return;
    listing = fetchList(address, key)
      // Without the list, each missing prompt is learnt from the answer that misses it.
      .catch(() => {})
      .finally(() => (listing = undefined));
  }
  await within(LIST_WAIT_MS, listing, undefined);
}

async function fetchList(address: URL, key: string): Promise<void> {
  const response = await fetch(address, {
    headers: { authorization: `Bearer ${key}` },
    signal: AbortSignal.timeout(LIST_TIMEOUT_MS),
  });
  const answer = await readAnswer(response);
  if (response.status === 404) {
    log.warn('this Dorvane server does not list its prompts yet — it is older than this build');
    noteServerBehind([NO_PROMPT_LIST]);
  }
  if (!response.ok) return;
  if (Array.isArray(answer.keys)) learnAvailable(answer.keys);
  noteMinimumAppVersion(readMinimumAppVersion(answer));
}

export function learnAvailable(references: readonly unknown[]): void {
  const listed = new Set(asStrings(references).filter((reference) => reference.includes('@')));
  available = listed;
  listedAt = Date.now();
  for (const reference of listed) missing.delete(reference);
  noteServerHas([NO_PROMPT_LIST, ...listed]);
  noteServerBehind(requestedPrompts().filter((reference) => !listed.has(reference)));
}

/** Takes the value of the missing-prompts header, and gives the references that are news. */
export function learnMissing(headerValue: string): string[] {
  const references = new Set(headerValue.split(',').map((entry) => entry.trim()));
  references.delete('');
  const news = [...references].filter((reference) => !missing.has(reference));
  for (const reference of references) {
    missing.add(reference);
    available?.delete(reference);
  }
  noteServerBehind(news);
  return news;
}

export function knownMissing(reference: string): boolean {
  return missing.has(reference) || (available !== null && !available.has(reference));
}

function olderVersion({ key, version }: PromptReference): PromptReference | null {
  for (let older = version - 1; older >= 1; older--) {
    if (!knownMissing(writeReference({ key, version: older }))) return { key, version: older };
  }
  return null;
}

export function compatibleText(original: string): CompatibleText {
  const downgraded = new Set<string>();
  const dropped = new Set<string>();
  const unresolved = new Set<string>();

  function adapt(reference: PromptReference, placeholder: string): string {
    const name = writeReference(reference);
    if (!knownMissing(name)) return placeholder;
    const older = olderVersion(reference);
    if (older) {
      downgraded.add(`${name}→${writeReference(older)}`);
      return promptPlaceholder(older);
    }
    const isOptional = OPTIONAL_KEY.test(reference.key);
    (isOptional ? dropped : unresolved).add(name);
    return isOptional ? '' : placeholder;
  }

  const text = hasServerPrompt(original) ? replacePlaceholders(original, adapt) : original;
  return { text, downgraded: [...downgraded], dropped: [...dropped], unresolved: [...unresolved] };
}

/** A whole log line, tag included. */
export function outdatedLine(tag: string, references: readonly string[]): string {
  return `[${tag}] Dorvane's server needs an update — it has no text for ${references.join(', ')}; not sending the model raw instructions`;
}
