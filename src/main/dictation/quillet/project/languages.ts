// Which file is in which language, how its comments look, and what it may import.
import { lazy } from '../../../../shared/basics/lazy.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';

export type CommentStyle = 'c' | 'css' | 'html' | 'hash' | 'sql' | 'lua' | 'none';
type ImportStyle = 'es' | 'python' | 'path' | 'css' | 'none';

export interface Language {
  id: string;
  /** As the model is told. */
  name: string;
  comments: CommentStyle;
  imports: ImportStyle;
  /** The extensions of the project files that it may import. */
  importsFrom: readonly string[];
}

type Row = [
  files: string,
  id: string,
  name: string,
  comments: CommentStyle,
  imports?: ImportStyle,
  importsFrom?: string,
];

const SCRIPTS = '.ts .tsx .js .jsx .mjs .cjs .json .css .scss .sass .less .svg';

const BY_EXTENSION = indexed([
  ['.ts .mts .cts', 'typescript', 'TypeScript', 'c', 'es', SCRIPTS],
  ['.tsx', 'tsx', 'TypeScript with React (TSX)', 'c', 'es', SCRIPTS],
  ['.js', 'javascript', 'JavaScript', 'c', 'es', SCRIPTS],
  ['.mjs', 'javascript', 'JavaScript (ES modules)', 'c', 'es', SCRIPTS],
  ['.cjs', 'javascript', 'JavaScript (CommonJS)', 'c', 'es', SCRIPTS],
  ['.jsx', 'jsx', 'JavaScript with React (JSX)', 'c', 'es', SCRIPTS],
  ['.vue', 'vue', 'Vue single-file component', 'html', 'es', `${SCRIPTS} .vue`],
  ['.svelte', 'svelte', 'Svelte component', 'html', 'es', `${SCRIPTS} .svelte`],
  ['.astro', 'astro', 'Astro component', 'html', 'es', `${SCRIPTS} .astro`],
  ['.py', 'python', 'Python', 'hash', 'python', '.py'],
  ['.pyi', 'python', 'Python type stub', 'hash', 'python', '.py .pyi'],
  ['.rb', 'ruby', 'Ruby', 'hash', 'path', '.rb'],
  ['.go', 'go', 'Go', 'c'],
  ['.rs', 'rust', 'Rust', 'c'],
  ['.java', 'java', 'Java', 'c'],
  ['.kt', 'kotlin', 'Kotlin', 'c'],
  ['.kts', 'kotlin', 'Kotlin script', 'c'],
  ['.swift', 'swift', 'Swift', 'c'],
  ['.c', 'c', 'C', 'c', 'path', '.h'],
  ['.h', 'c', 'C header', 'c', 'path', '.h'],
  ['.cpp .cc', 'cpp', 'C++', 'c', 'path', '.h .hpp'],
  ['.hpp', 'cpp', 'C++ header', 'c', 'path', '.h .hpp'],
  ['.cs', 'csharp', 'C#', 'c'],
  ['.php', 'php', 'PHP', 'c', 'path', '.php'],
  ['.dart', 'dart', 'Dart', 'c', 'path', '.dart'],
  ['.scala', 'scala', 'Scala', 'c'],
  ['.html .htm', 'html', 'HTML', 'html', 'path', '.css .js'],
  ['.xml', 'xml', 'XML', 'html'],
  ['.css', 'css', 'CSS', 'css', 'css', '.css'],
  ['.scss', 'scss', 'SCSS', 'c', 'css', '.scss .css'],
  ['.sass', 'sass', 'Sass', 'c', 'css', '.sass .scss'],
  ['.less', 'less', 'Less', 'c', 'css', '.less .css'],
  ['.sql', 'sql', 'SQL', 'sql'],
  ['.sh .bash', 'shell', 'Bash', 'hash'],
  ['.zsh', 'shell', 'Zsh', 'hash'],
  ['.ps1', 'powershell', 'PowerShell', 'hash'],
  ['.lua', 'lua', 'Lua', 'lua'],
  ['.r', 'r', 'R', 'hash'],
  ['.yaml .yml', 'yaml', 'YAML', 'hash'],
  ['.toml', 'toml', 'TOML', 'hash'],
  ['.json', 'json', 'JSON', 'none'],
  ['.md', 'markdown', 'Markdown', 'none'],
  ['.mdx', 'mdx', 'MDX (Markdown with JSX)', 'none', 'es', SCRIPTS],
]);

const BY_NAME = indexed([
  ['dockerfile', 'dockerfile', 'Dockerfile', 'hash'],
  ['makefile', 'makefile', 'Makefile', 'hash'],
  ['gemfile', 'ruby', 'Ruby (Gemfile)', 'hash'],
]);

const PROSE_EXTENSIONS = wordSet('.md .mdx .markdown .txt .text .rst .adoc .asciidoc .org .tex .rtf');

function indexed(rows: Row[]): () => Map<string, Language> {
  const entries = ([files, id, name, comments, imports = 'none', from = '']: Row) =>
    splitWords(files).map(
      (file) => [file, { id, name, comments, imports, importsFrom: splitWords(from) }] as const,
    );
  return lazy(() => new Map(rows.flatMap(entries)));
}

/** Of a path with either kind of slash. */
export function baseName(path: string): string {
  return path.slice(Math.max(path.lastIndexOf('/'), path.lastIndexOf('\\')) + 1);
}

/** In lower case, with its dot. A name that only begins with a dot has none. */
export function extensionOf(path: string): string {
  const name = baseName(path);
  const dot = name.lastIndexOf('.');
  return dot > 0 ? name.slice(dot).toLowerCase() : '';
}

export function languageFor(path: string): Language | null {
  const name = baseName(path).trim();
  return BY_NAME().get(name.toLowerCase()) ?? BY_EXTENSION().get(extensionOf(name)) ?? null;
}

export function isCodeFile(path: string): boolean {
  return languageFor(path) !== null;
}

export function isProseFile(name: string): boolean {
  return PROSE_EXTENSIONS.has(extensionOf(name.trim()));
}
