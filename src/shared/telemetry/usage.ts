// The payload of a usage report: a feature from a fixed list, and a short word for how it was used.
import { isOneOf } from '../basics/records.ts';
import { signalSlug } from './slug.ts';

const USAGE_FEATURES = [
  'agent_kind',
  'meeting',
  'ask',
  'note',
  'reminder',
  'shortcut',
  'song',
  'chrome_helper',
  'offline',
  'fix',
  'read_aloud',
  'tip',
  'habit',
  'day_card',
  'replicate',
  'telegram',
  'coding_job',
] as const;

export type UsageFeature = (typeof USAGE_FEATURES)[number];

export interface UsageOptions {
  language?: string | null;
  offline?: boolean;
}

export interface UsagePayload {
  feature: UsageFeature;
  kind: string;
  language?: string;
  offline?: true;
}

const KIND_CHARS = 32;
const LANGUAGE_CHARS = 8;

function usageKind(value: unknown): string {
  return typeof value === 'string' ? signalSlug(value, KIND_CHARS) : '';
}

export function usagePayload(
  feature: string,
  kind: unknown,
  options: UsageOptions = {},
): UsagePayload | null {
  if (!isOneOf(feature, USAGE_FEATURES)) return null;
  const payload: UsagePayload = { feature, kind: usageKind(kind) || 'used' };
  const language = usageKind(options.language).slice(0, LANGUAGE_CHARS);
  if (language) payload.language = language;
  if (options.offline === true) payload.offline = true;
  return payload;
}
