import { expect, test } from 'vitest';
import { callFileTool, inHome, putFile } from '../../../../test/support/agent/files.ts';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { isPrivate, mayBeShown, refuse } from './guard.ts';
import { withoutSecrets, withSecretsOf } from './secret-text.ts';

useFakeHost();

const KEY = '-----BEGIN OPENSSH PRIVATE KEY-----\nb3BlbnNzaC1r\n-----END OPENSSH PRIVATE KEY-----\n';
const SEED = 'legal winner thank year wave sausage worth useful legal winner thank yellow';

test('a key or a seed phrase is known by its content, whatever the file is called', async () => {
  const files = {
    'id_rsa.bak': '',
    'Documents/holiday.txt': KEY,
    'Documents/recipe notes.txt': `${SEED}\n`,
    'Documents/numbered.txt': SEED.split(' ')
      .map((word, at) => `${at + 1}. ${word}`)
      .join('\n'),
    'office.ovpn': `client\nremote vpn.example.com\n<key>\n${KEY}</key>\n`,
    'wg0.conf': `[Interface]\nPrivateKey = ${'a'.repeat(43)}=\n`,
    'solana.json': JSON.stringify(Array.from({ length: 64 }, (_, at) => at)),
    default_wallet: JSON.stringify({ keystore: { seed: SEED }, seed_version: 17 }),
    'AppData/Roaming/Exodus/x/info.txt': 'x',
  };
  for (const [name, text] of Object.entries(files)) {
    const path = putFile(name, text);
    expect([name, refuse(path) !== null, mayBeShown(path)]).toEqual([name, true, false]);
    expect((await callFileTool('files.read', { path })).ok).toBe(false);
  }
});

test('what may hold passwords is private, and no ordinary file is', () => {
  const privates = {
    'secrets.yml': 'db: x',
    '.bash_history': 'ls',
    'terraform.tfvars': 'x',
    'Chrome export.csv': 'name,url,username,password,note\nShop,https://a.example,sam,x,',
    'Passwords.xlsx': 'x',
    'login-notes.txt': 'The bank wants hunter22 now, and the gate of the garden has another one.',
    'github-recovery-codes.txt': 'x',
    'vault.json': '{"items":[{"login":{"username":"sam","password":"x"}}]}',
  };
  const ordinary = {
    'list.txt': 'milk\neggs\nbread\nbutter\ncheese\napple\nrice\nsalt\nhoney\nfish\nsugar\nbanana\nonion',
    'filler.txt': 'word '.repeat(30),
    'letter.txt': 'Dear Ruth, you can find the password on the card that I will bring.',
    'notes.md': `A key begins with ${KEY}`,
    'id_rsa.pub': 'ssh-rsa AAAA',
    'secretary.docx': 'x',
    'secret-garden.md': '# 1911\n\nMary is ten when she is sent to a house with a hundred rooms.',
  };
  for (const [name, text] of Object.entries(privates)) putFile(name, text);
  for (const [name, text] of Object.entries(ordinary)) putFile(name, text);
  expect(Object.keys(privates).filter((name) => !isPrivate(inHome(name)))).toEqual([]);
  expect(Object.keys(ordinary).filter((name) => isPrivate(inHome(name)) || refuse(inHome(name)))).toEqual([]);
});

test.each([
  [
    'origin https://ghp_abcdefghij0123456789abcdefghij012345@github.com/a/b (fetch)',
    'origin https://[hidden]@github.com/a/b (fetch)',
  ],
  ['postgres://sam:sunflower@db.example/shop', 'postgres://sam:[hidden]@db.example/shop'],
  [
    'PATH=/usr/bin\nSHOP_API_KEY=abcdef123456\nHOME=/home/sam',
    'PATH=/usr/bin\nSHOP_API_KEY=[hidden]\nHOME=/home/sam',
  ],
  [`a\n${KEY}b`, 'a\n[hidden]\nb'],
  [`{"key":"${KEY.trim().replaceAll('\n', String.raw`\n`)}"}`, '{"key":"[hidden]"}'],
  [`${KEY.split('\n')[0]}\n${'b3Blbn/+'.repeat(8)}\nb3B`, '[hidden]\nb3B'],
  [`echo "${KEY.split('\n')[0]}"; rm thesis.md`, 'echo "[hidden]"; rm thesis.md'],
  [`words: ${SEED}.`, 'words: [hidden].'],
  [
    'git@github.com:a/b.git ssh://git@host/a https://sam@bitbucket.org/a/b',
    'git@github.com:a/b.git ssh://git@host/a https://sam@bitbucket.org/a/b',
  ],
  ['{ "Auth:ClientSecret": "w1nter-2026" }', '{ "Auth:ClientSecret": "[hidden]" }'],
  ['<add key="ApiToken" value="w1nter-2026" />', '<add key="ApiToken" value="[hidden]" />'],
  ['connectionString="Server=a;Uid=sa;Pwd=w1nter;"', 'connectionString="Server=a;Uid=sa;Pwd=[hidden]"'],
  ['<password>w1nter-2026</password>', '<password>[hidden]</password>'],
  [
    'db:\n  password: sunflower # of the shop\n  host: a',
    'db:\n  password: [hidden] # of the shop\n  host: a',
  ],
  ["  'PASSWORD': 'w1nter',\nSECRET_KEY = 'a-b_c'", "  'PASSWORD': '[hidden]',\nSECRET_KEY = '[hidden]'"],
  ['shop/db.yml:3:  password: sunflower', 'shop/db.yml:3:  password: [hidden]'],
  ['SMTP_PASS=w1nter\r\nsmtp_pass: w1nter\r\n', 'SMTP_PASS=[hidden]\r\nsmtp_pass: [hidden]\r\n'],
  ['[client]\npassword = w1nter', '[client]\npassword = [hidden]'],
  ['802-11-wireless-security.psk:    sunflower', '802-11-wireless-security.psk:    [hidden]'],
  ['    client-key-data: LS0tLS1CRUdJTi', '    client-key-data: [hidden]'],
  ['api-key: w1nter', 'api-key: [hidden]'],
  [`Recovery key: ${'123456-'.repeat(7)}123456`, 'Recovery key: [hidden]'],
  [
    '{ "forgotPassword": "Forgot it?", "tokens": 12000 }',
    '{ "forgotPassword": "Forgot it?", "tokens": 12000 }',
  ],
])('%j is shown as %j', (printed, shown) => {
  expect(withoutSecrets(printed)).toBe(shown);
});

test.each([
  'Password: required',
  'Password: Show',
  'Password: at least 8 characters',
  'Enter your password: it has 8 characters',
  'password: string',
  'password = row.password',
  '  password: hashedPassword\n}',
  "password: 'Enter it'",
  'password: ${DB_PASSWORD}',
  'security: wpa-psk\npsk-flags: 0\nupskill=abcdef123',
  'progressToken: messageId',
  "Token: 'الرمز',",
  "PASSWORD = os.environ['DB_PASSWORD']",
  'max_tokens: 4000',
  'const token = next()',
  'token: your-token-here',
  'Call 123456-123456',
])('%j holds no secret', (text) => {
  expect(withoutSecrets(text)).toBe(text);
});

test('the keys of services are known by how they begin', () => {
  // Put together here, so that no scanner takes the examples for keys.
  const tail = 'a1B2c3D4e5F6g7H8i9J0k1L2m3N4o5P6q7R8';
  const beginnings =
    'sk- sk-ant-api03- sk-or-v1- gsk_ sk_live_ rk_test_ github_pat_ ghp_ xoxb- xapp-1-'.split(' ');
  for (const beginning of beginnings) expect(withoutSecrets(`use ${beginning}${tail}`)).toBe('use [hidden]');
  const ordinary =
    'class="sk-folding-cube-container" struct sk_buff_head_init_class2 risk-assessment-2026-final-version github_pat_name';
  expect(withoutSecrets(ordinary)).toBe(ordinary);
});

test('what is written back keeps the secrets that stand there', () => {
  const before = 'url = https://sam:sunflower@a.test/b\nname = Sam\nAPI_KEY=abcdef123456\nTOKEN=[hidden]\n';
  const shown = withoutSecrets(before);
  const reordered = shown.replace('name = Sam\n', '').split('\n').toReversed().join('\n');
  expect(withSecretsOf(before, shown.replace('Sam', 'Omar'))).toBe(before.replace('Sam', 'Omar'));
  expect(withSecretsOf(before, reordered)).toBe(
    before.replace('name = Sam\n', '').split('\n').toReversed().join('\n'),
  );
  expect(withSecretsOf('a story', 'a [hidden] story')).toBe('a [hidden] story');
  expect(() => withSecretsOf(before, 'OTHER_KEY=[hidden]')).toThrow('stands for no secret');
});
