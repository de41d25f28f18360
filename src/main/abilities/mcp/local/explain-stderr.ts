// Finds the line that says why a tool server stopped, among all that it printed.

const MAX_CHARS = 300;

/** Code, brackets, stack frames and what Node adds around an error. */
const NOISE = /^(?:[{})\]]|at\s|\^+$|node:internal|Node\.js v[\d.]+$)/;

/** The most telling first. */
const SIGNALS = [
  /cannot find module/i,
  /\b(?:ENOENT|EACCES|EPERM|EADDRINUSE)\b/,
  /requires? node|unsupported engine|engine\s*["']node["']/i,
  /permission denied|access is denied/i,
  /command not found|is not recognized as/i,
  /\b\w*Error:/,
  /\bfailed\b|\bcannot\b|unable to/i,
];

/** Empty when nothing was printed that could explain it. */
export function explainStderr(lines: readonly string[]): string {
  const telling = lines.map((line) => line.trim()).filter((line) => line && !NOISE.test(line));
  const signal = SIGNALS.find((pattern) => telling.some((line) => pattern.test(line)));
  const line = signal ? telling.find((candidate) => signal.test(candidate)) : telling[0];
  return (line ?? '').slice(0, MAX_CHARS);
}
