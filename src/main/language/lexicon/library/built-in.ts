// The vocabulary that ships with the program. A served library is laid over it, and never changes it.
import { byHeardForm } from './brands.ts';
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

export const LIBRARY_MISHEARINGS = byHeardForm({
  Claude: ['clode', 'claud', 'clawed'],
  'Claude Code': ['clode code', 'claud code', 'clawed code'],
  Groq: ['groq1'],
  DeepSeek: ['deepseak', 'deep seek', 'depsek', 'deepsake'],
  Wrangler: ['rangler', 'wrangeler'],
  Supabase: ['supabuse', 'super base'],
  pnpm: ['pnp'],
  TypeScript: ['typescrip', 'type script'],
  JavaScript: ['java script'],
  Playwright: ['playwrite', 'play write'],
  Neovim: ['neovim'],
  'Next.js': ['next js'],
  Tailwind: ['tailwend'],
  OAuth: ['o auth', 'oauth2'],
  webhook: ['web hook'],
  monorepo: ['mono repo'],
  changelog: ['change log'],
  Cursor: ['cursour'],
  Windsurf: ['windsurph'],
  Antigravity: ['anti gravity'],
  Gemini: ['jemini'],
  Qwen: ['quen'],
  'Hugging Face': ['hugging phase'],
  NVIDIA: ['invidia', 'en vidia'],
  ElevenLabs: ['eleven labs'],
  HeyGen: ['heygen', 'hey gen'],
});
