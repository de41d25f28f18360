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
