import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { brandLogoDataUrl } from '../../video/brand/logo.ts';
import { loadBrandKit } from '../../video/brand/brand-kit.ts';
import { runBrand } from './brand-tool.ts';

const host = useFakeHost();

test('what a user says of all their videos is kept, a field at a time, and told', async () => {
  const { pictures } = host().app.paths;
  mkdirSync(pictures, { recursive: true });
  const logo = path.join(pictures, 'logo.png');
  writeFileSync(logo, 'logo');
  await runBrand({ style: 'midnight', color: '#2F6BFF', logo, button: 'Book', avoid: ['cheap'] });
  const { ok, text } = await runBrand({ handle: '@acme' });
  expect([ok, text]).toEqual([
    true,
    expect.stringMatching(
      /preset=midnight seed=#2f6bff button=Book handle=@acme logo=.*logo\.png, never says "cheap"\.$/,
    ),
  ]);
  expect(brandLogoDataUrl(loadBrandKit())).toMatch(/^data:image\/png/);
  expect((await runBrand({ clear: true })).text).toMatch(/^No look of their own is set/);
});

test.each([
  [{ style: 'neon', color: '#ffffff' }, /^FAILED \[BAD_ARGS\].*Nothing was changed/],
  [{ button: 'Book your free call today' }, /^FAILED \[BAD_ARGS\]/],
  [{ logo: '/tmp/logo.gif', mode: 'dark' }, /A logo has to be an SVG.*Nothing was changed/],
  [{ like: 'last' }, /there is no such video/],
])('nothing is kept of %j', async (args, answer) => {
  expect((await runBrand(args)).text).toMatch(answer);
  expect(loadBrandKit()).toBeNull();
});
