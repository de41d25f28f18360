// A project file, with the words that its name is spoken as.
import { wordSet } from '../../../../shared/text/word-sets.ts';
import { extensionOf } from './languages.ts';

export interface NameEntry {
  /** From the root, with forward slashes. */
  path: string;
  name: string;
  stem: string;
  ext: string;
  words: string[];
  /** The words joined: the form that spoken names are compared in. */
  key: string;
  /** Further keys that the file answers to. */
  aliases: string[];
}

/** Such a file is known by its folder. */
const NAMED_AFTER_FOLDER = wordSet(
  'index page route layout main mod __init__ +page +layout default loading error handler template',
);
const WORD_EDGE = /(?<=[a-z0-9])(?=[A-Z])|(?<=[A-Z])(?=[A-Z][a-z])/g;
const TEST_FOLDER = /(?:^|\/)(?:tests?|__tests__|spec|e2e|fixtures?|mocks?|__mocks__|stories)\//i;
const TEST_NAME = /\.(?:test|spec|stories)\./i;

/** "getXMLNode2" gives get, xml, node2. */
export function nameWords(text: string): string[] {
  return (
    text
      .replace(WORD_EDGE, ' ')
      .toLowerCase()
      .match(/[a-z0-9]+/g) ?? []
  );
}

export function entryFor(relativePath: string): NameEntry {
  const path = relativePath.replaceAll('\\', '/').replace(/^\.\//, '');
  const [name = '', parent = ''] = path.split('/').toReversed();
  const ext = extensionOf(name);
  const stem = name.slice(0, name.length - ext.length);
  const words = nameWords(stem);
  const key = words.join('');

  const [firstPart = ''] = stem.split('.');
  const shortKey = firstPart === stem ? key : nameWords(firstPart).join('');
  const aliases = shortKey && shortKey !== key ? [shortKey] : [];
  const folderKey = NAMED_AFTER_FOLDER.has(firstPart.toLowerCase()) && nameWords(parent).join('');
  if (folderKey) aliases.push(folderKey, folderKey + key);
  return { path, name, stem, ext, words, key, aliases };
}

export function looksLikeTest({ path, name }: NameEntry): boolean {
  return TEST_FOLDER.test(path) || TEST_NAME.test(name);
}
