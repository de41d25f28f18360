// The grammar checker's process. Loading its WebAssembly takes seconds, and must not hold the main process.
import { existsSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { basename, dirname, join } from 'node:path';
import { pathToFileURL } from 'node:url';
import type { Lint, Linter } from 'harper.js';
import { lazy } from '../../../../shared/basics/lazy.ts';
import { serveWorker } from '../../../core/workers/serve.ts';
import { ALL_RULES, type GrammarCandidate } from './candidates.ts';

export interface GrammarApi {
  /** Resolves with the load time once the checker is ready. */
  load(input: undefined): Promise<number>;
  lint(text: string): Promise<GrammarCandidate[]>;
}

const WASM_SCHEME = 'dorvane-wasm:';
const MOST_FOLDERS_UP = 8;
const SUGGESTION_KIND = { remove: 1, insertAfter: 2 };

/** A packaged program keeps the checker in the unpacked twin of its archive. */
function findCheckerFolder(): string {
  let folder = import.meta.dirname;
  for (let up = 0; up < MOST_FOLDERS_UP; up++, folder = dirname(folder)) {
    const found = [folder, folder.replace(/\bapp\.asar(?!\.unpacked)/, 'app.asar.unpacked')]
      .map((root) => join(root, 'node_modules', 'harper.js', 'dist'))
      .find((files) => existsSync(join(files, 'index.js')));
    if (found) return found;
  }
  throw new Error('the grammar checker is not installed');
}

/** The checker fetches its WebAssembly by address, and its own reading of file: addresses fails on Windows. */
function serveWasmFrom(folder: string): void {
  const fetchOutside = globalThis.fetch;
  globalThis.fetch = async (input, init) => {
    const address = input instanceof Request ? input.url : input.toString();
    if (!address.startsWith(WASM_SCHEME)) return fetchOutside(input, init);
    const bytes = await readFile(join(folder, basename(address.slice(WASM_SCHEME.length))));
    return new Response(bytes, { headers: { 'content-type': 'application/wasm' } });
  };
}

const loadChecker = lazy(async (): Promise<Linter> => {
  const folder = findCheckerFolder();
  serveWasmFrom(folder);
  const entry = pathToFileURL(join(folder, 'index.js')).href;
  const harper: typeof import('harper.js') = await import(/* @vite-ignore */ entry);
  const binary = harper.createBinaryModuleFromUrl(`${WASM_SCHEME}harper_wasm_slim_bg.wasm`, 'slim');
  const linter = new harper.LocalLinter({ binary, dialect: harper.Dialect.American });
  await linter.setup();
  const rules = Object.keys(await linter.getDefaultLintConfig());
  await linter.setLintConfig(Object.fromEntries(rules.map((rule) => [rule, ALL_RULES.includes(rule)])));
  // The first text is slow to check. Let that be this one, not a dictation that has 150 ms.
  await findCandidates(linter, 'he have a a plan');
  return linter;
});

function readLint(rule: string, lint: Lint, text: string): GrammarCandidate {
  // The checker works in code points, but hands its spans over in UTF-16 code units, as strings count.
  const { start, end } = lint.span();
  const replacements = lint.suggestions().map((suggestion) => {
    const kind: number = suggestion.kind();
    if (kind === SUGGESTION_KIND.remove) return '';
    const offered = suggestion.get_replacement_text();
    return kind === SUGGESTION_KIND.insertAfter ? text.slice(start, end) + offered : offered;
  });
  lint.free();
  return { rule, start, end, replacements };
}

async function findCandidates(linter: Linter, text: string): Promise<GrammarCandidate[]> {
  const byRule = await linter.organizedLints(text, { language: 'plaintext' });
  return Object.entries(byRule).flatMap(([rule, lints]) => lints.map((lint) => readLint(rule, lint, text)));
}

serveWorker<GrammarApi>({
  async load() {
    const started = Date.now();
    await loadChecker();
    return Date.now() - started;
  },
  lint: async (text) => findCandidates(await loadChecker(), text),
});
