// What goes into the installers, for electron-builder.
import type { Configuration } from 'electron-builder';

/** What other programs read, so that it cannot stay inside the archive: PowerShell, the browser, the file manager. */
export const PLAIN_FILES = [
  'resources/**',
  'browser-extension/**',
  'server/prompts/**',
  'server/skills/library/**',
  'CHANGELOG.md',
];

/** Packages with native code, the libraries that lie beside it, and what is read by its path. */
export const NATIVE_PACKAGES = [
  'node_modules/uiohook-napi/**',
  'node_modules/@nut-tree-fork/libnut-*/**',
  'node_modules/onnxruntime-node/**',
  'node_modules/@napi-rs/canvas-*/**',
  'node_modules/kokoro-js/voices/**',
  'node_modules/shazamio-core/node/**',
  'node_modules/@ironcalc/wasm/**',
  'node_modules/@echogarden/espeak-ng-emscripten/**',
  'node_modules/@img/**',
  'node_modules/chrome-devtools-mcp/**',
];

/** What the Electron host loads by name. */
export const HOST_FILES = [
  'dist/electron/main.js',
  'dist/electron/preload.cjs',
  'dist/electron/video-port-preload.cjs',
  'dist/pages/index.html',
  'dist/pages/video-render.html',
];

export const ICONS = { windows: 'resources/icons/icon.ico', linux: 'resources/icons/mark.png' };

/** Native libraries for other computers. electron-builder puts in the architecture that it packages. */
function otherLibraries(system: 'win32' | 'linux'): string[] {
  const others = ['win32', 'linux', 'darwin'].filter((name) => name !== system);
  return [
    ...others.map((name) => `!node_modules/onnxruntime-node/bin/*/${name}/**`),
    `!node_modules/onnxruntime-node/bin/*/${system}/!(\${arch})/**`,
    `!node_modules/uiohook-napi/prebuilds/!(${system}-\${arch})/**`,
    ...others.map((name) => `!node_modules/@nut-tree-fork/libnut-${name}/**`),
  ];
}

/** The speech runtime names it as a package, but carries what it uses of it in itself. */
const NEVER_LOADED = '!node_modules/onnxruntime-web/**';

const SHIPPED = [
  'dist/**',
  '!dist/chromium/**',
  '!dist/built.json',
  ...PLAIN_FILES,
  '!**/{*.ts,*.map,tsconfig.json}',
  NEVER_LOADED,
];

export const BUILDER_CONFIG: Configuration = {
  appId: 'com.dorvane.desktop',
  directories: { output: 'release', buildResources: 'resources/icons' },
  asarUnpack: [...PLAIN_FILES, ...NATIVE_PACKAGES, 'dist/!(electron|pages)/**'],
  // The native packages come prebuilt for Node-API, which Electron shares with Node.
  npmRebuild: false,
  // Dorvane has an updater of its own.
  publish: null,
  protocols: { name: 'Dorvane', schemes: ['dorvane'] },
  // A Debian package must name a home page.
  extraMetadata: { homepage: process.env.DORVANE_SITE_ORIGIN || 'https://dorvane.invalid' },

  // Nothing may run foreign code under the program's name, and with its access to the microphone and its secrets.
  electronFuses: {
    runAsNode: false,
    enableNodeOptionsEnvironmentVariable: false,
    enableNodeCliInspectArguments: false,
    enableEmbeddedAsarIntegrityValidation: true,
    onlyLoadAppFromAsar: true,
    enableCookieEncryption: true,
    // The pages are modules loaded from files, which needs this.
    grantFileProtocolExtraPrivileges: true,
  },

  win: { target: 'nsis', icon: ICONS.windows, files: [...SHIPPED, ...otherLibraries('win32')] },
  nsis: {
    // For one user, so that an update, which runs it with /S, needs no administrator.
    oneClick: true,
    perMachine: false,
    // The updater knows an installer by this name.
    artifactName: 'Dorvane Setup ${version}.${ext}',
    differentialPackage: false,
    include: 'scripts/package/installer.nsh',
  },

  linux: {
    target: ['AppImage', 'deb'],
    icon: ICONS.linux,
    category: 'Utility',
    maintainer: 'Dorvane',
    files: [...SHIPPED, ...otherLibraries('linux')],
  },
};
