// The Vite configurations: one for the pages, one for each host's main process and workers, and one for the script
// that each host runs in its pages.
import { spawnSync } from 'node:child_process';
import path from 'node:path';
import react from '@vitejs/plugin-react';
import type { InlineConfig } from 'vite';
import { findWorkers } from './find-workers.ts';

export const ROOT = path.resolve(import.meta.dirname, '../..');
export const HOSTS = ['chromium', 'electron'] as const;
export type Host = (typeof HOSTS)[number];

const COMMON = {
  configFile: false,
  envDir: false,
  logLevel: 'warn',
  cacheDir: path.join(ROOT, '.cache/vite'),
} as const;

const PAGE_SCRIPTS = {
  chromium: { entry: 'src/platform/chromium/in-page/page-script.ts', file: 'page-script.js', format: 'iife' },
  // A sandboxed preload is one CommonJS file, and can require nothing but Electron.
  electron: { entry: 'src/platform/electron/preload.ts', file: 'preload.cjs', format: 'cjs' },
} as const;

/** Left to itself, each small module that two pages share becomes a file, and a launch asks for two hundred. */
const COMMON_CHUNK = {
  name: 'common',
  test: /[\\/](src[\\/]ui[\\/]kit|src[\\/]shared|lucide-react)[\\/]/,
  minShareCount: 2,
};

export function outputFolder(name: Host | 'pages'): string {
  return path.join(ROOT, 'dist', name);
}

/** Packages stay in node_modules: several carry native code or data files beside their scripts. */
function isPackage(specifier: string): boolean {
  return !/^[.\0]/.test(specifier) && !path.isAbsolute(specifier);
}

/** Seven characters: the commit, or the time of the build where there is no repository. */
function buildId(): string {
  const { stdout } = spawnSync('git', ['rev-parse', 'HEAD'], { cwd: ROOT, encoding: 'utf8' });
  return stdout ? stdout.slice(0, 7) : Date.now().toString(36).slice(-7);
}

export function pagesConfig(): InlineConfig {
  return {
    ...COMMON,
    root: path.join(ROOT, 'src/ui'),
    // Electron loads the bundle from files.
    base: './',
    plugins: [react()],
    define: { BUILD_ID: JSON.stringify(buildId()) },
    worker: { format: 'es' },
    build: {
      outDir: outputFolder('pages'),
      emptyOutDir: true,
      target: 'chrome130',
      modulePreload: { polyfill: false },
      // The pages' policy lets no script come from a data address.
      assetsInlineLimit: (file) => (/\.[cm]?[jt]s$/.test(file) ? false : undefined),
      reportCompressedSize: false,
      rolldownOptions: {
        checks: { pluginTimings: false },
        output: { codeSplitting: { groups: [COMMON_CHUNK] } },
      },
    },
  };
}

export function mainConfig(host: Host): InlineConfig {
  const workers = Object.entries(findWorkers()).map(([name, file]) => [`${name}.worker`, file]);
  return {
    ...COMMON,
    root: ROOT,
    publicDir: false,
    build: {
      ssr: true,
      outDir: outputFolder(host),
      emptyOutDir: false,
      target: 'node24',
      minify: false,
      reportCompressedSize: false,
      rolldownOptions: {
        input: { main: path.join(ROOT, `src/main/app/entry/${host}.ts`), ...Object.fromEntries(workers) },
        external: isPackage,
        checks: { pluginTimings: false },
        output: { entryFileNames: '[name].js', chunkFileNames: 'chunks/[name]-[hash].js' },
      },
    },
  };
}

export function pageScriptConfig(host: Host): InlineConfig {
  const { entry, file, format } = PAGE_SCRIPTS[host];
  return {
    ...COMMON,
    root: ROOT,
    publicDir: false,
    build: {
      lib: { entry, name: 'pageScript', formats: [format], fileName: () => file },
      outDir: outputFolder(host),
      emptyOutDir: false,
      target: 'chrome130',
      reportCompressedSize: false,
      rolldownOptions: { external: ['electron'] },
    },
  };
}

/** Left readable: people load this folder by hand, and may want to see what it does. */
export function extensionScriptConfig(name: string, outDir: string): InlineConfig {
  return {
    ...COMMON,
    root: ROOT,
    publicDir: false,
    build: {
      lib: { entry: `extension/${name}/main.ts`, name, formats: ['iife'], fileName: () => `${name}.js` },
      outDir,
      emptyOutDir: false,
      target: 'chrome130',
      minify: false,
      reportCompressedSize: false,
    },
  };
}
