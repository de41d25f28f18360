// Finds, by reading the pages' source, every English text that is passed to the translation lookup.
import { globSync, readFileSync } from 'node:fs';
import { parseSync } from 'vite';
import {
  asList,
  asRecord,
  asString,
  isRecord,
  type UnknownRecord,
} from '../../../src/shared/basics/records.ts';

/** The functions that look a text up or mark one for it, with the text's place among their arguments. */
const LOOKUP_ARGUMENT: Partial<Record<string, number>> = {
  t: 0,
  translate: 0,
  phrase: 0,
  translateFor: 1,
  said: 0,
};

const ROW_TEXTS = ['title', 'description'];

/** The components that look their own texts up. `options` stands for the labels of a list written in place. */
const LOOKUP_ATTRIBUTES: Partial<Record<string, readonly string[]>> = {
  PageHeader: ['title', 'lede'],
  CopyButton: ['label'],
  SegmentedChoice: ['options'],
  SettingsSectionTitle: ['title'],
  SettingsRow: ROW_TEXTS,
  SettingsInfoRow: ROW_TEXTS,
  ToggleRow: ROW_TEXTS,
  SliderRow: ROW_TEXTS,
  HotkeyRow: ROW_TEXTS,
  PrivacySwitch: ROW_TEXTS,
  ChoiceRow: [...ROW_TEXTS, 'options'],
};

/** The literal texts that an expression can come to. */
function literalsOf(value: unknown): string[] {
  const node = asRecord(value);
  switch (node.type) {
    case 'Literal':
      return typeof node.value === 'string' ? [node.value] : [];
    case 'TemplateLiteral': {
      const [only, ...others] = asList(node.quasis);
      return others.length === 0 ? [asString(asRecord(asRecord(only).value).cooked)] : [];
    }
    case 'ConditionalExpression':
      return [node.consequent, node.alternate].flatMap(literalsOf);
    case 'LogicalExpression':
      return [node.left, node.right].flatMap(literalsOf);
    case 'JSXExpressionContainer':
    case 'ParenthesizedExpression':
      return literalsOf(node.expression);
    case 'ArrayExpression':
      return asList(node.elements).flatMap(literalsOf);
    case 'ObjectExpression':
      return asList(node.properties).flatMap(literalsOf);
    case 'Property':
      return nameOf(node.key) === 'label' ? literalsOf(node.value) : [];
    default:
      return [];
  }
}

function nameOf(node: unknown): string {
  return asString(asRecord(node).name);
}

function lookedUpAt(node: UnknownRecord): string[] {
  if (node.type === 'CallExpression') {
    const place = LOOKUP_ARGUMENT[nameOf(node.callee)];
    return typeof place === 'number' ? literalsOf(asList(node.arguments)[place]) : [];
  }
  if (node.type !== 'JSXOpeningElement') return [];
  const names = LOOKUP_ATTRIBUTES[nameOf(node.name)] ?? [];
  const attributes = asList(node.attributes).map(asRecord);
  return attributes
    .filter(({ name }) => names.includes(nameOf(name)))
    .flatMap(({ value }) => literalsOf(value));
}

function lookedUpUnder(value: unknown, names?: readonly string[]): string[] {
  if (Array.isArray(value)) return value.flatMap((each) => lookedUpUnder(each, names));
  if (!isRecord(value)) return [];
  const here = !names || names.includes(nameOf(value.callee)) ? lookedUpAt(value) : [];
  return [...here, ...Object.values(value).flatMap((each) => lookedUpUnder(each, names))];
}

/** `names` are the functions to look for, by default all. */
export function lookedUpInSource(file: string, source: string, names?: readonly string[]): string[] {
  return lookedUpUnder(parseSync(file, source).program, names).filter((text) => /[a-z]/i.test(text));
}

export function lookedUpTexts(): { file: string; text: string }[] {
  const exclude = ['**/*.test.ts', '**/*.d.ts'];
  const files = globSync(['src/ui/**/*.{ts,tsx}', 'src/{main,shared}/**/*.ts', 'server/**/*.ts'], {
    exclude,
  });
  return files.flatMap((file) => {
    const source = readFileSync(file, 'utf8');
    // Outside the pages the other names mean other things.
    const isPage = file.startsWith('src/ui/');
    if (!isPage && !source.includes("said('")) return [];
    return lookedUpInSource(file, source, isPage ? undefined : ['said']).map((text) => ({ file, text }));
  });
}
