// The names that every dictionary starts with, and the product's own words.
import { isPromptSafeShape, type WordTest } from './term-shape.ts';

export const LOCKED_BRANDS: readonly string[] = [
  'Dorvane',
  'Groq',
  'DeepSeek',
  'Vercel',
  'Whop',
  'Resend',
  'Notion',
  'Slack',
  'OpenRouter',
  'Kokoro',
  'Whisper',
  'Electron',
  'Prisma',
  'Postgres',
  'GitHub',
  'Cloudflare',
];

/** Turns "spelling: its heard forms" into "heard form: spelling", in order. */
export function byHeardForm(table: Record<string, string[]>): ReadonlyMap<string, string> {
  return new Map(
    Object.entries(table).flatMap(([meant, forms]) => forms.map((heard) => [heard, meant] as const)),
  );
}

export const BRAND_HOMOPHONES = byHeardForm({
  Groq: ['grok', 'groc', 'grock'],
  Whop: ['whob', 'wop'],
  Prisma: ['brisma'],
  Vercel: ['versel', 'vercell', 'verselle'],
  Resend: ['recend', 'ressend'],
  DeepSeek: ['deepseak', 'deep seek'],
  OpenRouter: ['open router', 'openrouta'],
  Dorvane: ['dor vane', 'dorvanes', 'dorvine'],
  GitHub: ['git hub', 'githup'],
  Cloudflare: ['cloud flare', 'cloudflair'],
  Kokoro: ['kokora', 'cocoro', 'kokoro'],
  Postgres: ['postgress', 'postgrace'],
  Electron: ['electrone'],
});

export const PRODUCT_GLOSSARY: readonly string[] = [
  'Dorvane',
  'fast mode',
  'Ask mode',
  'agent mode',
  'wake word',
  'Dorvane shortcuts',
  'VS Code',
  'Claude Code',
  'skill.md',
];

export function productGlossary(isCommonWord: WordTest): string[] {
  return PRODUCT_GLOSSARY.filter((term) => isPromptSafeShape(term, isCommonWord));
}
