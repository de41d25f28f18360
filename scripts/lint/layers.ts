// Who may import whom. Paths are relative to the project's root, with forward slashes.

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

/** Why `importer` may not import the project file `target`, or null when it may. */
export function fileImportFault(importer: string, target: string): string | null {
  const from = layerOf(importer);
  const to = layerOf(target);
  const isCode = /\.tsx?$/.test(target);
  if (from === 'tooling' || from === to || !isCode || MAY_IMPORT[from].includes(to)) return null;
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
