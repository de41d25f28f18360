import { expect, test } from 'vitest';
import { registrableDomain } from '../browser/lies-at.ts';
import { checkServerUrl, connectorSlug, guessIdentity, pickServerIcon, sameServer } from './identity.ts';
import { firstLine, toolAsks } from './tool-switches.ts';

test.each([
  ['  ', "Paste the server's address."],
  ['https://', 'That is not a web address.'],
  ['http://tools.example.com/mcp', 'The address must start with https://.'],
  ['ftp://localhost/mcp', 'The address must start with https://.'],
  ['https://me:key@tools.example.com/mcp', 'Put a key in the key field, not in the address.'],
  ['tools.example.com/mcp#top', 'https://tools.example.com/mcp'],
  ['localhost:3000/mcp', 'https://localhost:3000/mcp'],
  ['http://127.0.0.1:3000/mcp', 'http://127.0.0.1:3000/mcp'],
  ['HTTP://[::1]/mcp', 'http://[::1]/mcp'],
])('the typed address %j gives %j', (typed, expected) => {
  const checked = checkServerUrl(typed);
  expect(checked.ok ? checked.url : checked.reason.text).toBe(expected);
});

test.each([
  ['https://MCP.notion.com/mcp/?a=1', 'Notion', 'https://www.notion.com', 'notion'],
  ['https://api.github.com/tools', 'GitHub', 'https://github.com', null],
  ['https://mcp.acme.co.uk/v1', 'Acme', 'https://acme.co.uk', null],
  // A number is no domain: what looks like one would be a stranger's.
  ['http://192.168.1.5:8080/mcp', '192.168.1.5', null, null],
  ['http://[::1]:8080/mcp', '[::1]', null, null],
  ['http://localhost/mcp', 'Localhost', 'https://localhost', null],
  ['nonsense', 'MCP server', null, null],
])('%s is %s', (address, name, site, directoryId) => {
  expect(guessIdentity(address)).toMatchObject({ name, site, directoryId });
});

test('addresses and names are compared by what matters in them', () => {
  expect(sameServer('https://A.example/mcp//?x=1#y', 'https://a.example/mcp')).toBe(true);
  expect(sameServer('https://a.example/mcp', 'https://a.example/MCP')).toBe(false);
  expect(['Shop.Example.COM.', 'a.b.com.au', 'example.org'].map(registrableDomain)).toEqual([
    'example.com',
    'b.com.au',
    'example.org',
  ]);
  expect([' GitHub / Tools ', 'أدوات', 'a'.repeat(40)].map(connectorSlug)).toEqual([
    'github_tools',
    '',
    'a'.repeat(32),
  ]);
});

test('the icon nearest to 64 pixels is picked, and a dark one only when there is no other', () => {
  const icon = (name: string, sizes?: unknown, more = {}) => ({
    src: `https://a.example/${name}`,
    sizes,
    ...more,
  });
  const icons = [
    icon('16', '16x16'),
    icon('512', ['512x512']),
    icon('64', '32x32 64x64'),
    { src: 'http://a/b.png' },
  ];
  expect(pickServerIcon(icons)).toBe('https://a.example/64');
  const dark = icon('dark', 'any', { theme: 'dark' });
  expect([pickServerIcon([dark, icons[0]]), pickServerIcon([dark])]).toEqual([
    'https://a.example/16',
    'https://a.example/dark',
  ]);
  expect(pickServerIcon([{ src: 'data:text/html,x' }, icon('x', '', { mimeType: 'text/html' })])).toBe(null);
});

test.each([
  [{ destructiveHint: true }, { ask: false }, true],
  [{ destructiveHint: true, readOnlyHint: true }, undefined, false],
  [{ readOnlyHint: true }, { ask: true }, true],
  [undefined, { ask: false }, false],
  [undefined, { ask: false, as: 'now' }, false],
  [{ readOnlyHint: true }, { ask: false, as: 'before' }, true],
  [undefined, undefined, true],
])('a tool with %j and the switch %j asks: %s', (annotations, choice, asks) => {
  expect(toolAsks(choice, annotations, 'now')).toBe(asks);
});

test('only the first line of what a server says is shown', () => {
  expect([firstLine('  one\r\ntwo'), firstLine(7), firstLine('x'.repeat(300))]).toEqual([
    'one',
    '',
    `${'x'.repeat(199)}…`,
  ]);
});
