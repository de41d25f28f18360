// Values as Lua source.
import { isRecord } from '../../../../shared/basics/records.ts';

const NAMED: Readonly<Record<string, string>> = {
  '\\': '\\\\',
  '"': '\\"',
  '\r': '\\r',
  '\n': '\\n',
};

/** Some readers stop at a control character, wherever it stands. */
function luaText(text: string): string {
  const escaped = text.replace(
    /[\\"\u0000-\u001F\u007F]/g,
    (mark) => NAMED[mark] ?? `\\${String(mark.charCodeAt(0)).padStart(3, '0')}`,
  );
  return `"${escaped}"`;
}

export function luaValue(value: unknown): string {
  if (typeof value === 'string') return luaText(value);
  if (typeof value === 'boolean') return String(value);
  if (typeof value === 'number') return Number.isFinite(value) ? String(value) : '0';
  if (Array.isArray(value)) return value.length > 0 ? `{ ${value.map(luaValue).join(', ')} }` : '{}';
  if (!isRecord(value)) return 'nil';
  const fields = Object.entries(value).filter(([, field]) => field !== undefined);
  return `{ ${fields.map(([key, field]) => `${key} = ${luaValue(field)}`).join(', ')} }`;
}
