// A remote tool server made with the official SDK: sessions, a list in pages, progress, and a sign-in when wanted.
import { randomUUID } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import type { OAuthServerProvider } from '@modelcontextprotocol/sdk/server/auth/provider.js';
import { InvalidGrantError, InvalidTokenError } from '@modelcontextprotocol/sdk/server/auth/errors.js';
import { requireBearerAuth } from '@modelcontextprotocol/sdk/server/auth/middleware/bearerAuth.js';
import { mcpAuthRouter } from '@modelcontextprotocol/sdk/server/auth/router.js';
import { createMcpExpressApp } from '@modelcontextprotocol/sdk/server/express.js';
import { Server } from '@modelcontextprotocol/sdk/server/index.js';
import { StreamableHTTPServerTransport } from '@modelcontextprotocol/sdk/server/streamableHttp.js';
import type { OAuthClientInformationFull } from '@modelcontextprotocol/sdk/shared/auth.js';
import { CallToolRequestSchema, ListToolsRequestSchema } from '@modelcontextprotocol/sdk/types.js';
import { asRecord } from '../../../src/shared/basics/records.ts';
import { serveOnLoopback } from '../local-api/loopback-server.ts';

const inputSchema = { type: 'object' as const };

const TOOLS = [
  { name: 'look', description: 'Looks something up.', inputSchema, annotations: { readOnlyHint: true } },
  { name: 'wipe', description: 'Deletes everything.', inputSchema, annotations: { destructiveHint: true } },
  { name: 'work', description: 'Takes its time.', inputSchema, annotations: { readOnlyHint: true } },
];

/** Lets everybody in. What it has given out can be ended, and looked for in places where it must not be. */
class SignIns implements OAuthServerProvider {
  readonly given: string[] = [];
  readonly #clients = new Map<string, OAuthClientInformationFull>();
  readonly #challenges = new Map<string, string>();
  readonly #access = new Map<string, number>();
  readonly #refresh = new Set<string>();
  lifetimeSeconds = 3600;
  refreshes = 0;

  clientsStore = {
    getClient: (id: string) => this.#clients.get(id),
    registerClient: (client: Omit<OAuthClientInformationFull, 'client_id' | 'client_id_issued_at'>) => {
      const registered = { ...client, client_id: randomUUID() };
      this.#clients.set(registered.client_id, registered);
      return registered;
    },
  };

  get registered(): number {
    return this.#clients.size;
  }

  authorize: OAuthServerProvider['authorize'] = async (
    _client,
    { redirectUri, codeChallenge, state = '' },
    response,
  ) => {
    const code = randomUUID();
    this.#challenges.set(code, codeChallenge);
    response.redirect(`${redirectUri}?${new URLSearchParams({ code, state }).toString()}`);
  };

  challengeForAuthorizationCode = async (_client: unknown, code: string) => this.#challenges.get(code) ?? '';

  exchangeAuthorizationCode = async () => this.#grant();

  exchangeRefreshToken = async (_client: unknown, token: string) => {
    if (!this.#refresh.delete(token)) throw new InvalidGrantError('This sign-in was ended.');
    this.refreshes++;
    return this.#grant();
  };

  verifyAccessToken = async (token: string) => {
    const expiresAt = this.#access.get(token) ?? 0;
    if (expiresAt < Date.now()) throw new InvalidTokenError('Unknown token');
    return { token, clientId: 'any', scopes: [], expiresAt: expiresAt / 1000 };
  };

  /** The access tokens stop working; with `all` they cannot be renewed either. */
  end({ all = false } = {}): void {
    this.#access.clear();
    if (all) this.#refresh.clear();
  }

  #grant() {
    const tokens = { access_token: randomUUID(), refresh_token: randomUUID() };
    this.given.push(tokens.access_token, tokens.refresh_token);
    this.#access.set(tokens.access_token, Date.now() + this.lifetimeSeconds * 1000);
    this.#refresh.add(tokens.refresh_token);
    return { ...tokens, token_type: 'Bearer', expires_in: this.lifetimeSeconds };
  }
}

function toolServer(events: string[]): Server {
  const server = new Server({ name: 'sdk-server', version: '2.0.0' }, { capabilities: { tools: {} } });
  server.setRequestHandler(ListToolsRequestSchema, async ({ params }) => {
    const at = Number(params?.cursor ?? 0);
    const next = at + 1 < TOOLS.length ? { nextCursor: String(at + 1) } : {};
    return { tools: TOOLS.slice(at, at + 1), ...next };
  });
  server.setRequestHandler(CallToolRequestSchema, async ({ params }, { signal, sendNotification }) => {
    events.push(params.name);
    if (params.name === 'work') {
      const progressToken = params._meta?.progressToken ?? '';
      await sendNotification({
        method: 'notifications/progress',
        params: { progressToken, progress: 1, total: 4, message: 'A quarter is done' },
      });
      await new Promise((resolve) => signal.addEventListener('abort', resolve));
      events.push('cancelled');
    }
    return { content: [{ type: 'text', text: `${params.name} is done` }] };
  });
  return server;
}

/** `forbids` names a tool that nobody may call, and `loses` one during whose call the connection breaks. */
export async function startSdkServer({ signIn = false, forbids = '', loses = '' } = {}) {
  const app = createMcpExpressApp();
  const { server, origin, close } = await serveOnLoopback((request, response) => app(request, response));
  const url = `${origin}/mcp`;
  const signIns = new SignIns();
  const events: string[] = [];
  const sessions = new Map<string, StreamableHTTPServerTransport>();
  if (signIn) {
    const issuerUrl = new URL(origin);
    app.use(mcpAuthRouter({ provider: signIns, issuerUrl, resourceServerUrl: new URL(url) }));
    const resourceMetadataUrl = `${origin}/.well-known/oauth-protected-resource/mcp`;
    app.use('/mcp', requireBearerAuth({ verifier: signIns, resourceMetadataUrl }));
  }
  app.all('/mcp', async (request: IncomingMessage & { body?: unknown }, response: ServerResponse) => {
    const { name } = asRecord(asRecord(request.body).params);
    if (forbids && name === forbids) {
      response.writeHead(403).end('Only owners may do this');
      return;
    }
    if (loses && name === loses) return void request.socket.destroy();
    const id = request.headers['mcp-session-id'];
    const known = typeof id === 'string' ? sessions.get(id) : undefined;
    if (id && !known) {
      response.writeHead(404).end();
      return;
    }
    const transport =
      known ??
      new StreamableHTTPServerTransport({
        sessionIdGenerator: randomUUID,
        onsessioninitialized: (session) => void sessions.set(session, transport),
      });
    if (!known) await toolServer(events).connect(transport);
    await transport.handleRequest(request, response, request.body);
  });
  return {
    url,
    server,
    signIns,
    /** The tools that were called, and the calls that were cancelled. */
    events,
    expireSessions: () => sessions.clear(),
    close,
  };
}
