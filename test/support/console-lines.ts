// Collects what the code under test logs, at any level. The test runner restores the console afterwards.
import { format } from 'node:util';
import { vi } from 'vitest';

export function consoleLines(): string[] {
  const lines: string[] = [];
  for (const method of ['log', 'warn', 'error'] as const) {
    vi.spyOn(console, method).mockImplementation(
      (...values: unknown[]) => void lines.push(format(...values)),
    );
  }
  return lines;
}
