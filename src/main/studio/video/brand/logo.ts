// The logo that the brand kit names. It is copied beside the kit, where it stays when the user's own file moves.
import { copyFileSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, statSync } from 'node:fs';
import { dirname, extname, join, resolve } from 'node:path';
import { bestEffort, orElse } from '../../../../shared/basics/attempt.ts';
import type { BrandKit } from '../../../../shared/video/brand-kit.ts';
import { sizeOf } from '../../../core/store/file-facts.ts';
import { brandDir, loadBrandKit, saveBrandKit, updateBrandKit } from './brand-kit.ts';

const LOGO_MAX_BYTES = 5 * 1024 * 1024;

const MEDIA_TYPES: ReadonlyMap<string, string> = new Map([
  ['.svg', 'image/svg+xml'],
  ['.png', 'image/png'],
  ['.jpg', 'image/jpeg'],
  ['.jpeg', 'image/jpeg'],
  ['.webp', 'image/webp'],
]);

const extensionOf = (path: string) => extname(path).toLowerCase();
const logoFolder = () => join(brandDir(), 'brand');

/** "file:///C:/logo.png" gives "C:/logo.png", and "file:///home/logo.png" "/home/logo.png". */
function pathOf(logo: string): string {
  return logo.replace(/^file:\/\/(?:\/(?=[a-z]:))?/i, '');
}

/** Copies the picture and gives the copy's path. Throws a sentence for the user when it is no logo. */
export function setBrandLogo(path: string): string {
  const extension = extensionOf(path);
  if (!MEDIA_TYPES.has(extension)) throw new Error('A logo has to be an SVG, PNG, JPEG or WebP file.');
  const file = statSync(path);
  if (!file.isFile()) throw new Error('That logo is not a file.');
  if (file.size > LOGO_MAX_BYTES) throw new Error('That logo is larger than 5 MB.');

  const target = logoFolder();
  const incoming = join(target, 'incoming');
  const copy = join(target, `logo${extension === '.jpeg' ? '.jpg' : extension}`);
  mkdirSync(target, { recursive: true });
  // Copied before the old one goes: it may be the old one itself that is set again.
  copyFileSync(path, incoming);
  for (const name of readdirSync(target)) if (name.startsWith('logo.')) rmSync(join(target, name));
  renameSync(incoming, copy);
  updateBrandKit({ logo: copy });
  return copy;
}

/** Deletes our copy of the logo, and never a file of the user's that the kit names. */
export function clearBrandLogo(): void {
  const { logo, ...kit } = loadBrandKit() ?? {};
  if (!logo) return;
  const file = resolve(pathOf(logo));
  if (dirname(file) === resolve(logoFolder())) bestEffort(() => rmSync(file, { force: true }));
  saveBrandKit(kit);
}

/** Null when there is no logo, or none that can be shown. */
export function brandLogoDataUrl(kit: BrandKit | null): string | null {
  const logo = kit?.logo;
  if (!logo || logo.startsWith('data:')) return logo || null;
  const file = pathOf(logo);
  const type = MEDIA_TYPES.get(extensionOf(file));
  if (!type || sizeOf(file) > LOGO_MAX_BYTES) return null;
  const bytes = orElse(() => readFileSync(file), null);
  return bytes && `data:${type};base64,${bytes.toString('base64')}`;
}
