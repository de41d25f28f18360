// Runs the script of a shipped tool server inside one of our own workers. The server believes that it was started
// from a command line: it reads what the main process posts as its standard input, and writes to a real pipe.
import { PassThrough } from 'node:stream';
import { pathToFileURL } from 'node:url';
import { parentPort } from '../../../../platform/parent-port.ts';
import { asRecord, asStrings, parseJson } from '../../../../shared/basics/records.ts';

function giveUp(...why: unknown[]): void {
  console.error('[mcp-shim]', ...why);
  process.exit(1);
}

const { DORVANE_MCP_ENTRY: entry = '', DORVANE_MCP_ARGS: args = '' } = process.env;
delete process.env.DORVANE_MCP_ENTRY;
delete process.env.DORVANE_MCP_ARGS;

const input = new PassThrough();
Object.defineProperty(process, 'stdin', { value: input });
process.argv = [process.execPath, entry, ...asStrings(parseJson(args))];

parentPort().onMessage((message) => {
  const { type, data } = asRecord(message);
  if (type === 'stdin' && typeof data === 'string') input.write(data);
  else if (type === 'end') input.end();
});

if (entry) {
  import(pathToFileURL(entry).href).catch((error: unknown) => giveUp('the server failed to load:', error));
} else giveUp('no server entry point was given');
