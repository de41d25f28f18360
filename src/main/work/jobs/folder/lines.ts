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

/** The value of a name in "a=1 b=2"; the empty text for one that is not there. */
export function readPair(text: string, name: string): string {
  const at = ` ${text}`.indexOf(` ${name}=`);
  return at < 0 ? '' : (text.slice(at + name.length + 1).split(' ', 1)[0] ?? '');
}
