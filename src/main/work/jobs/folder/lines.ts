// What the job's Markdown files have in common: lines, times, numbers and name=value pairs.

export const NOTHING = '-';

export function linesOf(text: string): string[] {
  return text.split(/\r?\n/);
}

export function writeTime(ms: number): string {
  const date = new Date(ms);
  return (Number.isNaN(date.getTime()) ? new Date(0) : date).toISOString();
}

export function readTime(text: string): number {
  return Date.parse(text) || 0;
}

export function readNumber(text = ''): number {
  const value = Number(text);
  return Number.isFinite(value) ? value : 0;
}

/** "a=1 b=2", each word split at its first "=". */
export function readPairs(text: string): Map<string, string> {
  return new Map(
    text.split(' ').map((word) => {
      const [name = '', ...value] = word.split('=');
      return [name, value.join('=')];
    }),
  );
}
