// Outside assistants, named agents and the workspace, in the built program.
import { writeFileSync } from 'node:fs';
import path from 'node:path';
import { Client } from '@modelcontextprotocol/sdk/client/index.js';
import { StreamableHTTPClientTransport } from '@modelcontextprotocol/sdk/client/streamableHttp.js';
import type { Page } from '@playwright/test';
import { createFolder } from '../../../src/main/abilities/folders/store/folders.ts';
import { addNoteReturning } from '../../../src/main/personal/notes/store/notes.ts';
import {
  answerSideCalls,
  done,
  SCRIPTED_RUN_SETTINGS,
  step,
  steps,
  toldToModel,
} from '../../support/agent/replies.ts';
import { SETTLED_IN, showRoute } from '../../support/e2e/routes.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { HostedService } from '../../support/team/hosted-service.ts';

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).click();

const tasksOn = (page: Page) => page.getByRole('region', { name: 'Tasks' });

const conversationOn = (page: Page) => page.getByRole('region', { name: 'Conversation with the agent' });

/** Says yes to what the conversation asks. */
function allow(page: Page): Promise<void> {
  const notNow = conversationOn(page).getByRole('button', { name: 'Not now' });
  return notNow.locator('xpath=preceding-sibling::button').click();
}

async function connect(address: string): Promise<Client> {
  const client = new Client({ name: 'an-assistant', version: '1.0.0' });
  await client.connect(new StreamableHTTPClientTransport(new URL(address)));
  return client;
}

async function use(client: Client, name: string, args: Record<string, unknown>): Promise<string> {
  const { content } = await client.callTool({ name, arguments: args }, undefined, {
    timeout: 120_000,
    resetTimeoutOnProgress: true,
  });
  return JSON.stringify(content);
}

test('an assistant with a key from the panel finds a note and has a task done, and a named agent keeps its limits', async ({
  launch,
  provider,
  desktop,
}) => {
  test.slow();
  answerSideCalls(provider);
  const shoot = (name: string) =>
    page.screenshot({ path: `screenshots/team-${name}.png`, animations: 'disabled' });
  const app = await launch({
    signedIn: true,
    settings: { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS, agentSecurity: 'strict' },
    async seed() {
      addNoteReturning('The harbour tour starts at nine.');
      await createFolder({ name: 'Acme' });
    },
  });
  let page = await app.page();
  await showRoute(page, 'integrations');
  await press(page, 'Claude: Connect');
  await page.getByRole('combobox', { name: 'What Claude may do' }).selectOption('all');
  await press(page, 'Make an access key');
  const address = await page.getByRole('textbox', { name: 'Address with the key' }).inputValue();
  await shoot('claude');

  const client = await connect(address);
  expect(await use(client, 'list_notes', { query: 'harbour' })).toContain('starts at nine');
  const made = path.join(desktop.home, 'list.txt');
  writeFileSync(made, 'bread');
  provider.chat.next(step('files.write', { path: made, text: 'milk' }), done('Milk is on the list.'));
  const answer = use(client, 'start_task', { task: 'put milk on the list' });
  await page.keyboard.press('Escape');
  await showRoute(page, 'agent');
  const tasks = tasksOn(page);
  await tasks.getByRole('button', { name: /Needs your OK/ }).click();
  await allow(page);
  expect(await answer).toContain('Milk is on the list.');

  await press(page, 'New agent');
  await page.getByRole('textbox', { name: 'Name' }).fill('Ops');
  await page.getByRole('dialog').getByRole('button', { name: 'Acme' }).click();
  await page.getByRole('checkbox', { name: 'The browser' }).uncheck();
  await shoot('agent-editor');
  await press(page, 'Save');
  await expect(tasks.getByRole('button', { name: 'Ops' })).toBeVisible();
  await client.close();
  await app.quit();

  const again = await launch();
  page = await again.page();
  await expect(async () => {
    const reconnected = await connect(address);
    expect(await use(reconnected, 'list_recent_tasks', {})).toContain('put milk on the list');
    await reconnected.close();
  }).toPass();
  expect(again.log()).not.toContain(address.split('/u/')[1]);

  const outside = path.join(desktop.home, 'private.txt');
  writeFileSync(outside, 'the secret of the harbour');
  provider.chat.next(
    steps(
      ['files.read', { path: outside }],
      ['slack.messages', {}],
      ['tabs.open', { url: 'https://a.test' }],
    ),
    done('I may not do that.'),
  );
  await showRoute(page, 'agent');
  await tasksOn(page).getByRole('button', { name: 'Ops' }).click();
  await conversationOn(page).getByRole('textbox').fill('look around');
  await page.keyboard.press('Enter');
  // Nobody is asked about what the agent may not use.
  await expect(conversationOn(page)).toContainText('I may not do that.');
  await shoot('named-agent');
  const told = toldToModel(provider);
  expect(told).toContain("is outside this agent's folders (Acme)");
  expect(told).toContain('this agent may not use slack');
  expect(told).toContain('this agent may not use the browser');
  expect(told).not.toContain('the secret of the harbour');
});

test('a colleague is met in the workspace, its memory and its chats', async ({ launch }) => {
  test.slow();
  const service = await HostedService.start();
  const invite = { id: 'i1', org: 'Acme', inviter: 'Sara', role: 'member', expiresAt: '2027-02-01' };
  const team = {
    org: { name: 'Acme', role: 'member' },
    members: [
      { name: 'Sara', email: 'sara@acme.test', role: 'owner', teamId: 't1' },
      { name: 'Nora', email: 'nora@acme.test', role: 'member', me: true },
      { name: 'Omar', email: 'omar@acme.test', role: 'member' },
    ],
    teams: [{ id: 't1', name: 'Sales' }],
  };
  const shared = {
    id: 's1',
    scope: 'company',
    title: 'Prices',
    text: 'A tour is 40.',
    from: 'Sara',
    kind: 'mind',
  };
  let joined = false;
  const user = { id: 'u1', email: 'nora@acme.test', name: 'Nora', policyAcknowledged: true };
  service.on('GET /api/me', { user });
  service.on('GET /api/org/invites/mine', () => ({ invites: joined ? [] : [invite] }));
  service.on('GET /api/org/team', () => (joined ? team : { org: null }));
  service.on('POST /api/org/invite/accept', () => {
    joined = true;
    return { message: 'Welcome to Acme.' };
  });
  service.on('GET /api/org/memory', { items: [shared], role: 'member' });
  service.on('GET /api/chat/rooms', {
    rooms: [{ id: 'room-0001', title: 'Launch', mine: true, visibility: 'team' }],
  });
  service.on('GET /api/pair/sessions', { sessions: [{ id: 'p1', label: "Nora's phone" }] });
  const tickets = service.openRooms();

  const app = await launch({
    signedIn: true,
    settings: SETTLED_IN,
    env: { DORVANE_API_ORIGIN: service.origin },
  });
  const page = await app.page();
  const shoot = (name: string) =>
    page.screenshot({ path: `screenshots/team-${name}.png`, animations: 'disabled' });
  await showRoute(page, 'workspace');
  await expect(page.getByText("You're invited to Acme")).toBeVisible({ timeout: 90_000 });
  await press(page, 'Accept');
  await expect(page.getByText("You're invited to Acme")).toHaveCount(0);
  await expect(page.getByText('omar@acme.test')).toBeVisible();
  await expect(page.getByRole('button', { name: 'Remove from the workspace' })).toHaveCount(0);
  await expect(page.getByText('Invite someone')).toHaveCount(0);
  await shoot('workspace');
  await showRoute(page, 'business-memory');
  await expect(page.getByText('A tour is 40.')).toBeVisible();
  await expect(page.getByText('Build the Business mind')).toHaveCount(0);
  await showRoute(page, 'shared-memory');
  await shoot('shared-memory');
  service.on('GET /api/me', { user: { ...user, name: 'Nora Adel' } });
  await showRoute(page, 'settings/account');
  await expect(page.getByText('Nora Adel').first()).toBeVisible();

  await showRoute(page, 'team-chat');
  await page.getByRole('button', { name: /Launch/ }).click();
  const room = await service.room();
  const message = {
    id: 'm1',
    from: 'sara',
    name: 'Sara',
    via: 'phone',
    text: 'Are we ready?',
    at: Date.now(),
  };
  room.send(
    JSON.stringify({ type: 'snapshot', messages: [message], you: 'nora', online: [{ name: 'Sara' }] }),
  );
  await expect(page.getByText('Are we ready?')).toBeVisible();
  const field = page.getByRole('textbox', { name: 'Message' });
  await field.fill('Yes');
  await field.press('Enter');
  await expect(field).toHaveValue('');
  await expect.poll(() => service.heard).toContainEqual({ type: 'say', text: 'Yes', via: 'desktop' });
  await shoot('chat');

  const noticed = Promise.withResolvers<void>();
  service.openRooms(noticed.promise);
  room.terminate();
  // Until the program hears of the break, it takes the message for sent.
  await expect(async () => {
    await field.fill('Still there?');
    await field.press('Enter');
    await expect(page.getByText('Not sent: the chat is not connected.')).toBeVisible({ timeout: 2000 });
  }).toPass();
  await expect(field).toHaveValue('Still there?');
  noticed.resolve();
  await expect.poll(tickets).toBe(2);

  await showRoute(page, 'integrations');
  await press(page, 'Phone & web: Manage');
  await expect(page.getByText("Nora's phone")).toBeVisible();
  const late = Promise.withResolvers<object>();
  const claimed = { state: 'claimed', label: 'A tablet' };
  service.on('POST /api/pair/start', { url: 'https://dorvane.test/pair', expiresAt: Date.now() + 60_000 });
  service.on('GET /api/pair/status', claimed);
  service.on('POST /api/pair/approve', {});
  await press(page, 'Show a sign-in code');
  await expect(page.getByText('A tablet wants to sign in to your account.')).toBeVisible();
  const asked = () => service.bodiesOf('GET /api/pair/status').length;
  const before = asked();
  service.on('GET /api/pair/status', () => late.promise);
  await expect.poll(asked).toBeGreaterThan(before);
  await press(page, 'Refuse');
  await expect(page.getByText('Refused. Nothing was signed in.')).toBeVisible();
  late.resolve(claimed);
  await page.evaluate("dorvane.org.call('/api/pair/status', 'GET')");
  await expect(page.getByText('Refused. Nothing was signed in.')).toBeVisible();
  await app.quit();
  await service.close();
});
