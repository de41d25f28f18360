// Tables of words, written as lines such as "head: one, two".

export function wordTable(lines: string): Readonly<Record<string, readonly string[]>> {
  const rows = lines
    .trim()
    .split('\n')
    .map((line) => line.split(':'));
  return Object.fromEntries(
    rows.map(([head = '', words = '']) => [head.trim(), words.split(',').map((word) => word.trim())]),
  );
}
