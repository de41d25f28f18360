// Checks the syntax of PowerShell on a machine that has none.
import { createRequire } from 'node:module';
import { Language, Parser, type Node } from 'web-tree-sitter';
import { lazy } from '../../../src/shared/basics/lazy.ts';

const loadParser = lazy(async () => {
  await Parser.init();
  const require = createRequire(import.meta.url);
  const grammar = require.resolve('tree-sitter-powershell/tree-sitter-powershell.wasm');
  return new Parser().setLanguage(await Language.load(grammar));
});

/** PowerShell takes a type that is named with its assembly, but the grammar does not. */
const WINDOWS_RUNTIME_ASSEMBLY = /, *[\w.]+, *ContentType *= *WindowsRuntime(?=\])/g;

function faultsUnder(node: Node): string[] {
  if (node.isError || node.isMissing)
    return [`line ${node.startPosition.row + 1}: ${node.text.slice(0, 80)}`];
  return node.hasError ? node.children.flatMap(faultsUnder) : [];
}

/** Each place where the script does not parse. */
export async function powerShellFaults(script: string): Promise<string[]> {
  return faultsUnder(
    (await loadParser()).parse(`${script.replace(WINDOWS_RUNTIME_ASSEMBLY, '')}\n`)!.rootNode,
  );
}

const shapeOf = (node: Node): string => {
  if (node.type === 'verbatim_string_characters') return 'TEXT';
  return node.childCount > 0 ? `(${node.children.map(shapeOf).join(' ')})` : node.text;
};

/** The script's whole tree, with the same word for the text of every single-quoted literal. */
export async function powerShellShape(script: string): Promise<string> {
  return shapeOf((await loadParser()).parse(`${script}\n`)!.rootNode);
}
