// Who may import whom. Paths are relative to the project's root, with forward slashes.
import { MAIN_FEATURES, UI_FEATURES, type FeatureRow } from './features.ts';

type Layer =
  | 'shared'
  | 'platform'
  | 'host'
  | 'core'
  | 'feature'
  | 'app'
  | 'entry'
  | 'ui'
  | 'server'
  | 'extension'
  | 'tooling';

/** The first match wins. Tests and tooling stand outside the layers and may import anything. */
const LAYER_OF_PATH: readonly [RegExp, Layer][] = [
  [/\.test\.ts$/, 'tooling'],
  [/^src\/shared\//, 'shared'],
  [/^src\/platform\/(electron|chromium)\//, 'host'],
  [/^src\/platform\//, 'platform'],
  [/^src\/main\/core\//, 'core'],
  [/^src\/main\/app\/entry\//, 'entry'],
  [/^src\/main\/app\//, 'app'],
  [/^src\/main\//, 'feature'],
  [/^src\/ui\//, 'ui'],
  [/^server\//, 'server'],
  [/^extension\//, 'extension'],
];

const MAY_IMPORT: Record<Exclude<Layer, 'tooling'>, readonly Layer[]> = {
  shared: [],
  platform: ['shared'],
  host: ['shared', 'platform'],
  core: ['shared', 'platform'],
  feature: ['shared', 'platform', 'core'],
  app: ['shared', 'platform', 'core', 'feature'],
  entry: ['shared', 'platform', 'core', 'app', 'host'],
  ui: ['shared'],
  server: ['shared', 'platform', 'core'],
  extension: ['shared'],
};

const WITHOUT_NODE: readonly Layer[] = ['shared', 'ui', 'extension'];

function layerOf(path: string): Layer {
  return LAYER_OF_PATH.find(([pattern]) => pattern.test(path))?.[1] ?? 'tooling';
}

/** The place in `order` of a file in src/main or src/ui, or -1. A feature within another comes after it, and wins. */
function placeIn(order: readonly FeatureRow[], path: string): number {
  const insideLayer = path.split('/').slice(2).join('/');
  return order.findLastIndex(([folder]) => `${insideLayer}/`.startsWith(`${folder}/`));
}

/** Why a feature may not import from another, or null when it may. */
function orderFault(order: readonly FeatureRow[], importer: string, target: string): string | null {
  const from = placeIn(order, importer);
  const to = placeIn(order, target);
  const unplaced = from < 0 ? importer : to < 0 ? target : null;
  if (unplaced) return `Give the folder of ${unplaced} a place in scripts/lint/features.ts.`;
  if (to <= from) return null;
  return `${order[from]?.[0]} may not import from ${order[to]?.[0]}, which comes after it in scripts/lint/features.ts.`;
}

function isRegister(path: string): boolean {
  return MAIN_FEATURES.some(([folder]) => path === `src/main/${folder}/register.ts`);
}

/** Why `importer` may not import the project file `target`, or null when it may. */
export function fileImportFault(importer: string, target: string): string | null {
  const from = layerOf(importer);
  const to = layerOf(target);
  const isCode = /\.tsx?$/.test(target);
  if (from === 'tooling' || !isCode) return null;
  if (from === 'feature' && to === 'feature') return orderFault(MAIN_FEATURES, importer, target);
  if (from === 'ui' && to === 'ui') return orderFault(UI_FEATURES, importer, target);
  if (from === 'app' && to === 'feature' && !isRegister(target)) {
    return 'The app reaches a feature only through its register.ts.';
  }
  if (from === to || MAY_IMPORT[from].includes(to)) return null;
  return `The ${from} layer may not import from the ${to} layer.`;
}

/** Why `importer` may not import the package or built-in `name`, or null when it may. */
export function packageImportFault(importer: string, name: string): string | null {
  const from = layerOf(importer);
  if (from === 'tooling') return null;
  if (name === 'electron' && !importer.startsWith('src/platform/electron/')) {
    return 'Only the Electron host imports electron.';
  }
  if (name.startsWith('node:') && WITHOUT_NODE.includes(from)) return `The ${from} layer runs without Node.`;
  return null;
}
