import { availableParallelism } from 'node:os';
import { defineConfig } from '@playwright/test';

if (process.platform !== 'linux') {
  console.log('The end-to-end tests need X11, so they run on Linux only.');
  process.exit(0);
}

// Tesseract's threads spin for each other on a busy machine, and take minutes for a page.
process.env.OMP_THREAD_LIMIT = '1';

export default defineConfig({
  testDir: 'test/e2e',
  testMatch: '**/*.test.ts',
  // Each test has its own display, folders and ports, and runs a whole browser, which draws in software and
  // keeps several cores busy.
  fullyParallel: true,
  workers: Math.max(1, Math.min(4, Math.floor((availableParallelism() * 3) / 8))),
  // The limits only catch a hang; speed is measured in bench/. A slow test has three times as long.
  timeout: 200_000,
  expect: { timeout: 30_000, toPass: { timeout: 120_000 } },
  forbidOnly: !!process.env.CI,
  reporter: 'list',
});
