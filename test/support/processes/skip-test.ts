// Skips the test that runs now, from within whatever it has called.
import { TestRunner } from 'vitest';

export function skipTest(reason: string): void {
  TestRunner.getCurrentTest()?.context.skip(reason);
}
