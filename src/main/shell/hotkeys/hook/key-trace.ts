// A short record of the key events that matter, for diagnosis. It never names what the user types.

const MAX_ENTRIES = 400;

export interface KeyTraceEntry {
  key: string;
  edge: 'down' | 'up';
  /** The program was injecting keys at the time. */
  injected: boolean;
  mods: string;
  decided: string;
  /** Milliseconds since the trace's first entry. */
  at: number;
}

function formatEntry({ at, key, edge, mods, injected, decided }: KeyTraceEntry): string {
  const origin = (injected ? 'INJECTED' : '').padEnd(8);
  return `${String(at).padStart(6)}ms  ${key.padEnd(10)} ${edge.padEnd(4)} ${mods} ${origin}  ${decided}`;
}

export function createKeyTrace(now: () => number = () => Date.now()) {
  let entries: KeyTraceEntry[] = [];
  let base = 0;
  return {
    record(entry: Omit<KeyTraceEntry, 'at'>): void {
      const time = now();
      if (entries.length === 0) base = time;
      entries.push({ ...entry, at: time - base });
      if (entries.length > MAX_ENTRIES) entries.shift();
    },
    decided(text: string): void {
      const newest = entries.at(-1);
      if (newest) newest.decided = text;
    },
    entries: () => [...entries],
    format: () => entries.map(formatEntry).join('\n') || 'No key events recorded.',
    clear: () => void (entries = []),
  };
}

export const keyTrace = createKeyTrace();
