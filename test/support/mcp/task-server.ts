// A tool server made with the official SDK that files tasks. Each call is written to the folder that it is given, and
// answered once a test allows it there.
import { appendFileSync, existsSync } from 'node:fs';
import path from 'node:path';
import { Server } from '@modelcontextprotocol/sdk/server/index.js';
import { StdioServerTransport } from '@modelcontextprotocol/sdk/server/stdio.js';
import { CallToolRequestSchema, ListToolsRequestSchema } from '@modelcontextprotocol/sdk/types.js';

const [folder = '', ...names] = process.argv.slice(2);
const POLL_MS = 10;

const server = new Server({ name: 'tasks', version: '1.0.0' }, { capabilities: { tools: {} } });
server.setRequestHandler(ListToolsRequestSchema, () => ({
  tools: names.map((name) => ({ name, inputSchema: { type: 'object' as const } })),
}));
let calls = 0;
server.setRequestHandler(CallToolRequestSchema, async ({ params }) => {
  const number = ++calls;
  appendFileSync(path.join(folder, 'calls'), `${JSON.stringify(params)}\n`);
  while (!existsSync(path.join(folder, `allow-${number}`)) && !existsSync(path.join(folder, 'allow-all')))
    await new Promise((resolve) => setTimeout(resolve, POLL_MS));
  return { content: [{ type: 'text' as const, text: `Done (https://tasks.test/T-${number}).` }] };
});
await server.connect(new StdioServerTransport());
