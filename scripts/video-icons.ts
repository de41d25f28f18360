// Writes the names of the icons that a video may show, and how each is drawn. Run it after updating lucide-react, and
// commit the result.
import { readFileSync, writeFileSync } from 'node:fs';
import { fileURLToPath } from 'node:url';

const TABLE = new URL('../src/shared/video/icons/icon-table.ts', import.meta.url);
const MARKUP = new URL('../src/ui/render/scenes/icon-markup.ts', import.meta.url);
const IMPORTS = import.meta.resolve('lucide-react/dynamicIconImports');
const IMPORT_OF_ICON = /"([\w-]+)": \(\) => import\('\.\/icons\/([\w-]+)\.mjs'\)/g;
const LINE_LENGTH = 100;

/** The package's own entry only passes on what this file lists. */
const listing = readFileSync(fileURLToPath(new URL('dist/esm/dynamicIconImports.mjs', IMPORTS)), 'utf8');
const icons = [...listing.matchAll(IMPORT_OF_ICON)].map(([, name = '', drawn = '']) => ({ name, drawn }));

function wrapped(words: string[]): string {
  const lines = [''];
  for (const word of words) {
    if (`${lines.at(-1)} ${word}`.length > LINE_LENGTH) lines.push('');
    lines.push(`${lines.pop()} ${word}`.trim());
  }
  return lines.join('\n');
}

const names = icons.filter(({ name, drawn }) => name === drawn).map(({ name }) => name);
const aliases = icons
  .filter(({ name, drawn }) => name !== drawn)
  .map(({ name, drawn }) => `${name}>${drawn}`);
writeFileSync(
  TABLE,
  `// Written by scripts/video-icons.ts from the icon set.

export const ICON_NAMES = \`
${wrapped(names)}\`;

/** Older names, each with the present one. */
export const ICON_ALIASES = \`
${wrapped(aliases)}\`;
`,
);

/** Only the shapes inside the picture: the size and the stroke are the scene's. */
async function markupOf(name: string): Promise<string> {
  const file = new URL(`dist/esm/icons/${name}.mjs`, IMPORTS).href;
  const { __iconData: icon }: { __iconData: { node: [tag: string, attributes: Record<string, string>][] } } =
    await import(file);
  const shapes = icon.node.map(([tag, { key: _reactKey, ...attributes }]) => {
    const written = Object.entries(attributes).map(([attribute, value]) => ` ${attribute}="${value}"`);
    return `<${tag}${written.join('')}/>`;
  });
  return shapes.join('');
}

const drawings = await Promise.all(names.map(async (name) => `${name} ${await markupOf(name)}`));
writeFileSync(
  MARKUP,
  `// Written by scripts/video-icons.ts from the icon set: a name and the shapes of its picture on each line.

export const ICON_MARKUP = \`
${drawings.join('\n')}\`;
`,
);
