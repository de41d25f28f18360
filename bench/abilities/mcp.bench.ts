// What our client adds to a tool server's own time, on both transports, and the list of tools in the prompt.
import { serveOnLoopback } from '../../test/support/local-api/loopback-server.ts';
import { installFakeHost } from '../../test/support/fake-host/install.ts';
import { startCommand } from '../../src/main/abilities/mcp/launch/server-process.ts';
import { StdioClient } from '../../src/main/abilities/mcp/local/stdio-client.ts';
import { StreamableHttpClient } from '../../src/main/abilities/mcp/remote/http-client.ts';
import { mcpCatalogue } from '../../src/main/abilities/mcp/servers/catalogue.ts';
import { offerTools } from '../../src/main/abilities/mcp/servers/offers.ts';
import { type Benchmark, type Figure, median, timeRuns } from '../measure.ts';

const MIB = 2 ** 20;
const CHUNK = 1024;

/** Answers a "size" of bytes in small chunks, each of which is read by itself. */
const SERVER = `
  require('node:readline').createInterface(process.stdin).on('line', async (line) => {
    const { id, params: { size } } = JSON.parse(line);
    process.stdout.write('{"id":' + id + ',"result":"');
    for (let sent = 0; sent < size; sent += ${CHUNK}) {
      process.stdout.write('x'.repeat(${CHUNK}));
      if (sent % 65536 === 0) await new Promise(setImmediate);
    }
    process.stdout.write('"}\\n');
  });`;

async function stdioFigures(): Promise<Figure[]> {
  const server = startCommand(process.execPath, ['-e', SERVER]);
  const client = new StdioClient(server, { timedOut: (method) => method, refused: String });
  const ask = (size: number) => client.request('get', { size }, 60_000);
  const small = median(await timeRuns(300, () => ask(0)));
  const half = median(await timeRuns(5, () => ask(4 * MIB)));
  const whole = median(await timeRuns(5, () => ask(8 * MIB)));
  await server.kill();
  return [
    { name: 'A call over standard input and output, there and back', value: small, unit: 'ms', goal: 2 },
    { name: 'An answer of 8 MiB in small chunks, stdio', value: whole, unit: 'ms' },
    { name: 'The same, against 4 MiB', value: whole / half, unit: 'times', goal: 3 },
  ];
}

async function httpFigures(): Promise<Figure[]> {
  let size = 0;
  const server = await serveOnLoopback(async (request, response) => {
    const chunks = await Array.fromAsync(request);
    const { id } = JSON.parse(Buffer.concat(chunks).toString());
    response.writeHead(200, { 'content-type': 'text/event-stream' }).write(`data: {"id":${id},"result":"`);
    for (let sent = 0; sent < size; sent += CHUNK) {
      response.write('x'.repeat(CHUNK));
      if (sent % 65_536 === 0) await new Promise(setImmediate);
    }
    response.end('"}\n\n');
  });
  const client = new StreamableHttpClient({
    url: server.origin,
    fetchImpl: fetch,
    authorization: async () => null,
  });
  const time = async (bytes: number) => {
    size = bytes;
    return median(await timeRuns(5, () => client.request('get')));
  };
  const [half, whole] = [await time(4 * MIB), await time(8 * MIB)];
  await server.close();
  return [
    { name: 'An answer of 8 MiB in small chunks, HTTP', value: whole, unit: 'ms' },
    { name: 'The same, against 4 MiB', value: whole / half, unit: 'times', goal: 3 },
  ];
}

async function catalogueFigures(): Promise<Figure[]> {
  const properties = { query: { type: 'string' }, limit: { type: 'number' } };
  const inputSchema = { type: 'object', properties, required: ['query'] };
  for (let server = 0; server < 10; server++) {
    const config = { id: `s${server}`, name: `server ${server}`, command: 'x', args: [], enabled: true };
    const tools = Array.from({ length: 30 }, (_, at) => ({
      name: `tool_${at}`,
      description: 'Finds things, and says where they are.',
      inputSchema,
    }));
    offerTools(`server_${server}`, config, { tools, resources: [], prompts: [] });
  }
  const value = median(await timeRuns(100, mcpCatalogue));
  return [{ name: 'The catalogue of 300 tools', value, unit: 'ms', goal: 5 }];
}

const benchmark: Benchmark = async () => {
  const { remove } = installFakeHost();
  const figures = [...(await stdioFigures()), ...(await httpFigures()), ...(await catalogueFigures())];
  remove();
  return figures;
};

export default benchmark;
