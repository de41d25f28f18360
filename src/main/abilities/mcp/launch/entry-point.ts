// Finds the script of a tool server that ships as a package, where a process outside the archive can read it.
import path from 'node:path';
import { platform } from '../../../../platform/current.ts';
import { asRecord, asString, isRecord } from '../../../../shared/basics/records.ts';
import { logger } from '../../../core/log/logger.ts';
import { readJsonFile } from '../../../core/store/stored-json.ts';
import { isFile } from './browsers.ts';

const log = logger('mcp');

/** The package's own program, as its manifest names it. */
function programIn(root: string, packageName: string): string | null {
  const folder = path.join(root, 'node_modules', packageName);
  const manifest = readJsonFile(path.join(folder, 'package.json'), isRecord);
  const script = manifest.state === 'ok' ? asString(asRecord(manifest.value.bin)[packageName]) : '';
  const program = path.join(folder, script);
  return script && isFile(program) ? program : null;
}

export function serverEntryPoint(packageName: string): string | null {
  const { root } = platform().app.paths;
  const program = programIn(root, packageName);
  const archive = root.replace(/\.unpacked$/, '');
  if (!program && archive !== root && programIn(archive, packageName))
    log.error(
      `${packageName} lies inside the packed archive, which only Dorvane itself can read. It must be unpacked when the program is built.`,
    );
  return program;
}
