// The vocabulary that ships with the program. A served library is laid over it, and never changes it.
import type { LibraryEntry, LibraryTier } from './term-shape.ts';

/** Ordinary words that are still worth a place in the recogniser's prompt. */
const ALWAYS_PROMPTED = new Set(['Codex']);

function tierOf(tier: LibraryTier, terms: string): LibraryEntry[] {
  return terms
    .trim()
    .split(/,\s+/)
    .map((term) => (ALWAYS_PROMPTED.has(term) ? { term, tier, prompt: 'always' } : { term, tier }));
}

export const ENTRIES: readonly LibraryEntry[] = [
  ...tierOf(
    'core',
    `Dorvane, Groq, DeepSeek, Cloudflare, Vercel, OpenRouter, Whisper, Electron, Prisma, Postgres,
    Wrangler, Whop, Resend, Kokoro`,
  ),
  ...tierOf(
    'tools',
    `Claude, Claude Code, Anthropic, ChatGPT, OpenAI, Codex, Copilot, Cursor, Windsurf, Antigravity,
    Gemini, Perplexity, Ollama, Hugging Face, NVIDIA, Qwen, Mistral, VS Code, JetBrains, WebStorm, Neovim,
    TypeScript, JavaScript, Python, Node, Deno, npm, pnpm, Yarn, Vite, Webpack, ESLint, Prettier, Playwright,
    Puppeteer, Vitest, React, Next.js, Svelte, Tailwind, GitHub, GitLab, Supabase, Firebase, Netlify, Railway,
    Docker, Kubernetes, SQLite, Redis, MongoDB, Drizzle`,
  ),
  ...tierOf(
    'wider',
    `OAuth, webhook, endpoint, middleware, changelog, monorepo, boilerplate, idempotent, agentic,
    multimodal, tokeniser, quantised, onboarding, dictation, transcription, diarization, Notion, Slack, Figma,
    Photoshop, Premiere, After Effects, Canva, Airtable, Trello, Asana, Linear, Zapier, HeyGen, ElevenLabs,
    .tsx, .ts, .jsx, .json, .yaml, .toml, .env, .md, .ps1, .exe`,
  ),
];

const HEARD_AS: Record<string, string[]> = {
  Dorvane: ['dorvanes', 'dorvine', 'dorvain'],
  Groq: ['groc', 'grock', 'groq1'],
  Whisper: ['wisper', 'whispr'],
  Whop: ['whob'],
  Prisma: ['brisma'],
  Vercel: ['versel', 'vercell', 'verselle'],
  Resend: ['recend', 'ressend'],
  DeepSeek: ['deepseak', 'depsek', 'deepsake'],
  OpenRouter: ['openrouta'],
  GitHub: ['githup'],
  Cloudflare: ['cloudflair'],
  Kokoro: ['kokora', 'cocoro'],
  Postgres: ['postgress'],
  Electron: ['electrone'],
  Claude: ['clode', 'claud'],
  'Claude Code': ['clode code', 'claud code'],
  Wrangler: ['rangler', 'wrangeler'],
  Supabase: ['supabuse', 'super base'],
  pnpm: ['pnp'],
  TypeScript: ['typescrip', 'type script'],
  JavaScript: ['java script'],
  'Next.js': ['next js'],
  Tailwind: ['tailwend'],
  OAuth: ['o auth'],
  webhook: ['web hook'],
  monorepo: ['mono repo'],
  Cursor: ['cursour'],
  Windsurf: ['windsurph'],
  ElevenLabs: ['eleven labs'],
  Gemini: ['jemini'],
  Qwen: ['quen'],
  NVIDIA: ['invidia', 'en vidia'],
};

/** The spelling of each heard form. None is English in itself, since the cat clawed the sofa, but for a name in two pieces. */
export const LIBRARY_MISHEARINGS: ReadonlyMap<string, string> = new Map(
  Object.entries(HEARD_AS).flatMap(([meant, forms]) => forms.map((heard) => [heard, meant] as const)),
);
