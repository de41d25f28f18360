import { defineConfig } from 'vitest/config';

const onWindows = process.platform === 'win32';

export default defineConfig({
  cacheDir: '.cache/vitest',
  test: {
    include: ['{src,server,scripts,extension,resources,test,bench}/**/*.test.ts'],
    // The Chromium host runs on Linux only.
    exclude: ['test/e2e/**', ...(onWindows ? ['src/platform/chromium/**'] : [])],
    setupFiles: [
      'test/support/patient-waits.ts',
      'test/support/passing-time.ts',
      ...(onWindows ? ['test/support/processes/windows-lacks.ts'] : []),
    ],
    // Many tests run real processes and sockets. The limit only catches a hang; speed is measured in bench/.
    testTimeout: 60_000,
    hookTimeout: 60_000,
    expect: { poll: { timeout: 20_000 } },
    // A first run fetches a speech model unasked. This is a port that fetch refuses.
    // The browser bridge takes any free port, never that of a running copy.
    // Tesseract's threads spin for each other on a busy machine.
    // The time zone says when the weekend is and the sun sets. A test that is about another one sets it.
    // The program itself keeps the library of the speech models from reporting their use.
    env: {
      DORVANE_ADDRESS_MODEL_HUB: 'http://127.0.0.1:9',
      DORVANE_BRIDGE_PORT: '0',
      OMP_THREAD_LIMIT: '1',
      ORT_DISABLE_TELEMETRY: '1',
      TZ: 'UTC',
    },
    silent: 'passed-only',
    restoreMocks: true,
    unstubEnvs: true,
  },
});
