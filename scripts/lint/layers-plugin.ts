// The oxlint rule that holds the layers. It resolves relative imports, which a pattern on their text cannot.
import path from 'node:path';
import { fileImportFault, packageImportFault } from './layers.ts';

interface ImportNode {
  source?: { value?: unknown } | null;
}

interface RuleContext {
  filename: string;
  cwd: string;
  report(problem: { message: string; node: unknown }): void;
}

function create(context: RuleContext) {
  function check(node: ImportNode): void {
    const specifier = node.source?.value;
    if (typeof specifier !== 'string') return;
    const importer = path.relative(context.cwd, context.filename).replaceAll(path.sep, '/');
    const message = specifier.startsWith('.')
      ? fileImportFault(importer, path.posix.join(path.posix.dirname(importer), specifier))
      : packageImportFault(importer, specifier);
    if (message) context.report({ message, node });
  }
  return {
    ImportDeclaration: check,
    ImportExpression: check,
    ExportAllDeclaration: check,
    ExportNamedDeclaration: check,
  };
}

export default { meta: { name: 'dorvane' }, rules: { layers: { create } } };
