// The Vite configurations: one for the pages, one for each host's main process and workers, and one for the script
// that each host runs in its pages.
import { spawnSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { isBuiltin } from 'node:module';
import path from 'node:path';
import react from '@vitejs/plugin-react';
import type { InlineConfig, Plugin } from 'vite';
import program from '../../package.json' with { type: 'json' };
import { contentSecurityPolicy } from './content-security-policy.ts';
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

/** In `folder`, each entry becomes a file of its own. */
const PAGE_SCRIPTS = {
  chromium: {
    folder: 'src/platform/chromium/in-page',
    entries: ['page-script'],
    format: 'iife',
    ending: 'js',
  },
  // A sandboxed preload is one CommonJS file, and can require nothing but Electron.
  electron: {
    folder: 'src/platform/electron',
    entries: ['preload', 'video-port-preload'],
    format: 'cjs',
    ending: 'cjs',
  },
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

/** Of several hundred small files, which cost the first use most of its time and memory. */
const BUILT_IN = ['mediabunny'];

/**
 * Packages stay in node_modules: several carry native code or data files beside their scripts. An installed program has
 * only the "dependencies" there.
 */
function isPackage(specifier: string): boolean {
  if (/^[.\0]/.test(specifier) || path.isAbsolute(specifier) || BUILT_IN.includes(specifier)) return false;
  const [name = ''] = /^(?:@[^/]+\/)?[^/]+/.exec(specifier) ?? [];
  if (!isBuiltin(specifier) && name !== 'electron' && !Object.hasOwn(program.dependencies, name))
    throw new Error(`The program imports "${name}", so package.json has to name it under "dependencies".`);
  return true;
}

/** Empty where there is no repository. */
export function commitId(): string {
  return spawnSync('git', ['rev-parse', 'HEAD'], { cwd: ROOT, encoding: 'utf8' }).stdout ?? '';
}

/** Seven characters: the commit, or the time of the build where there is no repository. */
function buildId(): string {
  return commitId().slice(0, 7) || Date.now().toString(36).slice(-7);
}

const PAGES = {
  ...COMMON,
  root: path.join(ROOT, 'src/ui'),
  // Electron loads the bundle from files.
  base: './',
};

const PAGES_BUILD = {
  outDir: outputFolder('pages'),
  target: 'chrome130',
  modulePreload: { polyfill: false },
  // The pages' policy lets no script come from a data address.
  assetsInlineLimit: (file: string) => (/\.[cm]?[jt]s$/.test(file) ? false : undefined),
  reportCompressedSize: false,
  // The pages come from this computer, and the video page holds the whole icon set.
  chunkSizeWarningLimit: 1500,
};

export function pagesConfig(): InlineConfig {
  return {
    ...PAGES,
    plugins: [react(), contentSecurityPolicy],
    define: { BUILD_ID: JSON.stringify(buildId()) },
    worker: { format: 'es' },
    build: {
      ...PAGES_BUILD,
      emptyOutDir: true,
      rolldownOptions: {
        checks: { pluginTimings: false },
        output: { codeSplitting: { groups: [COMMON_CHUNK] } },
      },
    },
  };
}

/** The typefaces of the scenes may be passed on only with their licences. */
function fontLicences(folder: string): Plugin {
  return {
    name: 'font-licences',
    generateBundle(_options, bundle) {
      const families = new Set<string>();
      for (const file of Object.values(bundle)) {
        const [origin = ''] = file.type === 'asset' ? file.originalFileNames : [];
        const [, family] = /@fontsource\/([\w-]+)\//.exec(origin) ?? [];
        if (family) families.add(family);
      }
      for (const family of families) {
        const source = readFileSync(path.join(ROOT, 'node_modules/@fontsource', family, 'LICENSE'));
        this.emitFile({ type: 'asset', fileName: `${folder}/licences/${family}.txt`, source });
      }
    },
  };
}

/** A build of its own, after that of the pages: neither loads a chunk that was cut for the other. */
export function videoPageConfig(): InlineConfig {
  return {
    ...PAGES,
    publicDir: false,
    plugins: [fontLicences('video-render'), contentSecurityPolicy],
    build: {
      ...PAGES_BUILD,
      emptyOutDir: false,
      assetsDir: 'video-render',
      rolldownOptions: {
        input: path.join(ROOT, 'src/ui/video-render.html'),
        checks: { pluginTimings: false },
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
    ssr: { noExternal: BUILT_IN },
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

export function pageScriptConfigs(host: Host): InlineConfig[] {
  const { folder, entries, format, ending } = PAGE_SCRIPTS[host];
  return entries.map((name) => ({
    ...COMMON,
    root: ROOT,
    publicDir: false,
    build: {
      lib: {
        entry: `${folder}/${name}.ts`,
        name: 'pageScript',
        formats: [format],
        fileName: () => `${name}.${ending}`,
      },
      outDir: outputFolder(host),
      emptyOutDir: false,
      target: 'chrome130',
      reportCompressedSize: false,
      rolldownOptions: { external: ['electron'], checks: { pluginTimings: false } },
    },
  }));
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
      rolldownOptions: { checks: { pluginTimings: false } },
    },
  };
}
