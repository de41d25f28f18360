import { mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import type { PageBridge } from '../../../shared/bridge/contract.ts';
import type { CredentialInput, CredentialUseRequest } from '../../../shared/credentials/records.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { cardProblem } from './cards.ts';
import { listCredentials, saveCredential } from './logins/saved-logins.ts';
import { registerCredentials } from './register.ts';
import { shouldSendScreenshot } from './secrets/injection-state.ts';
import { backgroundBrowser } from './use/inject.ts';
import { migrateFromV1 } from './vault/import-logins.ts';

const SECRET = 'Pl4nted-s3cret';
const host = useFakeHost();
let wallet: PageBridge['credentials'];

beforeEach(() => {
  registerCredentials();
  wallet = host().openPage().credentials;
});

function account(more: Partial<CredentialInput> = {}): CredentialInput {
  return {
    type: 'account',
    label: 'Shop',
    origin: 'https://WWW.Example.com/login',
    fields: { username: 'nadia@example.com', password: SECRET },
    fieldPermissions: [{ field: 'password', originPattern: '', allowedActions: ['login'] }],
    requiresUserAuth: false,
    ...more,
  };
}

async function add(more?: Partial<CredentialInput>): Promise<string> {
  const answer = await wallet.create(account(more));
  if ('ok' in answer) throw new Error(answer.error);
  return answer.id;
}

describe('entries', () => {
  it.each<Partial<CredentialInput>>([
    { origin: 'co.uk' },
    { origin: 'github.io' },
    { origin: '*.example.com' },
    { origin: '' },
    { type: 'ssh' },
    { fields: { password: '' } },
    { fieldPermissions: [{ field: 'password', originPattern: '', allowedActions: ['steal'] }] },
  ])('refuses %j', async (fault) => {
    await expect(add(fault)).rejects.toThrow('missing a name, an origin, or its secret');
  });

  it('allows a field on its site and its subdomains only, and moves that with the website', async () => {
    const id = await add();
    const allowedOn = (...sites: string[]) =>
      Promise.all(sites.map((site) => wallet.canUse(id, 'password', site, 'login')));
    expect(
      await allowedOn(
        'example.com',
        'https://a.example.com/x',
        'badexample.com',
        'https://example.com@evil.test',
      ),
    ).toEqual([true, true, false, false]);
    expect(await wallet.canUse(id, 'username', 'example.com', 'login')).toBe(false);

    await wallet.update(id, { origin: 'other.test', fields: {} });
    expect(await allowedOn('example.com', 'other.test')).toEqual([false, true]);
  });

  it('keeps one default of a type', async () => {
    const first = await add({ isDefault: true });
    const second = await add({ isDefault: true });
    expect((await wallet.list()).filter((item) => item.isDefault)).toMatchObject([{ id: second }]);
    expect(await wallet.setDefault(first, 'payment')).toBe(false);
    expect(await wallet.setDefault(first, 'account')).toBe(true);
    expect((await wallet.list()).filter((item) => item.isDefault)).toMatchObject([{ id: first }]);
  });

  it.each<[Record<string, string>, string | null]>([
    [{ card_number: '4242 4242-4242 4242', card_expiry: '1/2026', card_cvv: '123' }, null],
    [{ card_number: '4242424242424241' }, 'That card number is not valid. Check it and try again.'],
    [{ card_expiry: '1226' }, 'Write the expiry as MM/YY.'],
    [{ card_expiry: '13/26' }, 'That expiry month is not valid.'],
    [{ card_expiry: '12/25' }, 'That card has expired.'],
    [{ card_cvv: '12' }, 'The security code is 3 or 4 digits.'],
  ])('judges the card %j', (fields, problem) => {
    expect(cardProblem(fields, new Date(2026, 0, 1))).toBe(problem);
  });

  it('imports a saved login once, so that deleting it holds', async () => {
    saveCredential({ host: 'example.com', username: 'nadia', secret: SECRET });
    migrateFromV1();
    const [imported] = await wallet.list();
    expect(imported).toMatchObject({ label: 'example.com', displayInfo: { maskedUsername: 'n***' } });
    await wallet.delete(imported!.id);
    migrateFromV1();
    expect(await wallet.list()).toEqual([]);
  });

  it('erases with an item the saved login that it was imported from, and no other', async () => {
    const savedHosts = () => listCredentials().map((login) => login.host);
    saveCredential({ host: 'example.com', secret: SECRET });
    migrateFromV1();
    const [imported] = await wallet.list();
    await wallet.update(imported!.id, { fields: { password: 'edited' } });
    saveCredential({ host: 'other.org', secret: 'of-another-account' });
    vi.setSystemTime(Date.now() + 1000);
    onTestFinished(() => void vi.useRealTimers());

    await wallet.delete(imported!.id);
    await wallet.delete(await add({ origin: 'other.org' }));
    expect(savedHosts()).toEqual(['other.org']);

    await wallet.reset();
    expect(savedHosts()).toEqual([]);
  });
});

it.each([
  ['{"version":2,"enc":"dp', 'invalid-json'],
  ['{"enc":"newer","body":"AAAA"}', 'invalid-format'],
  ['{"plain":[null]}', 'invalid-format'],
  ['{"enc":"dpapi","body":"AAAA"}', 'decryption-failed'],
])('never overwrites the damaged vault %s', async (content, issue) => {
  writeFileSync(dataPath('credentials-v2.json'), content);
  saveCredential({ host: 'example.com', secret: SECRET });
  migrateFromV1();
  await expect(add()).rejects.toThrow('so nothing was changed');
  await expect(wallet.delete('any')).rejects.toThrow('so nothing was changed');
  expect(await wallet.diagnostics()).toMatchObject({ issue });
  expect(readFileSync(dataPath('credentials-v2.json'), 'utf8')).toBe(content);

  await wallet.reset();
  await add();
  expect(await wallet.list()).toHaveLength(1);
});

describe('use', () => {
  function browserAt(url: string, whileTyping = () => {}) {
    const typed: { value: string; screenshots: boolean }[] = [];
    onTestFinished(
      backgroundBrowser.fill({
        listPages: async () => [{ id: 1, url }],
        async fill(_target, value) {
          typed.push({ value, screenshots: shouldSendScreenshot() });
          whileTyping();
          return { ok: true };
        },
      }),
    );
    return typed;
  }

  const use = (credentialRef: string, more: Partial<CredentialUseRequest> = {}) =>
    wallet.use({
      credentialRef,
      component: 'password',
      action: 'login',
      targetOrigin: 'https://example.com/in?next=/private',
      targetField: '1_4',
      targetDescription: 'Confirm password',
      ...more,
    });

  it('types the secret and leaves it in no reply and no file', async () => {
    const typed = browserAt('https://login.example.com/');
    const id = await add({ requiresUserAuth: true });
    const replies = [
      await use(id),
      await use(id, { userAuthorized: true }),
      await wallet.get(id),
      await wallet.audit(id),
    ];

    expect(replies).toMatchObject([
      { success: false },
      { success: true },
      { useCount: 1 },
      [
        { allowed: true, origin: 'example.com' },
        { allowed: false, reason: 'user authorization required' },
      ],
    ]);
    expect(typed).toEqual([{ value: SECRET, screenshots: false }]);
    expect(shouldSendScreenshot()).toBe(true);
    const files = readdirSync(host().app.paths.userData).map((name) => readFileSync(dataPath(name), 'utf8'));
    expect(JSON.stringify([replies, files])).not.toContain(SECRET);
  });

  it.each<[string, Partial<CredentialUseRequest>]>([
    ['https://example.com.evil.test/', {}],
    ['https://evil.test/', { targetOrigin: 'https://evil.test' }],
    ['https://example.com/', { targetPage: 2 }],
    ['https://example.com/', { targetDescription: 'Search' }],
    ['https://example.com/', { action: 'checkout' }],
  ])('types nothing at %s for %j', async (url, request) => {
    const typed = browserAt(url);
    expect(await use(await add(), request)).toMatchObject({ success: false });
    expect(typed).toEqual([]);
  });

  it('reports a typed secret as typed when its use cannot be counted', async () => {
    browserAt('https://example.com/', () => (host().encryption.available = false));
    expect(await use(await add())).toMatchObject({ success: true });
  });

  it('does not pass off an unreadable log as an empty one', async () => {
    expect(await wallet.audit()).toEqual([]);
    mkdirSync(dataPath('credentials-audit.jsonl'));
    await expect(wallet.audit()).rejects.toThrow();
  });
});
