import { existsSync, mkdirSync, readdirSync, readFileSync, truncateSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { describe, expect, test } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { normalizeStyle } from '../storyboard/schema.ts';
import {
  bannedWords,
  brandDir,
  brandLine,
  clearBrandKit,
  loadBrandKit,
  sanitizeBrandKit,
  saveAsMyStyle,
  saveBrandKit,
} from './brand-kit.ts';
import { brandLogoDataUrl, clearBrandLogo, setBrandLogo } from './logo.ts';

const host = useFakeHost();

/** As the user would write it. */
function writeByHand(text: string): string {
  const file = join(brandDir(), 'brandkit.json');
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, text);
  return file;
}

describe('the brand kit', () => {
  test('keeps what follows its rules', () => {
    const written = {
      name: ' Acme\n"Inc" ',
      preset: 'neon',
      seed: ' #ABCDEF ',
      mode: 'dim',
      fonts: { headline: 'Inter', accent: 7 },
      cta_default: { line: 'Shop now', handle: '@acme' },
      lang: 'arabic',
      digits: 'eastern',
      banned_words: ['Cheap', 'cheap', 'Cheap', ''],
      energy: 4,
      variants: { stat: 'left_big', pie: 'x', bullets: 'a b' },
      caption: { style: 'plate', scale: 9 },
    };
    const kit = sanitizeBrandKit(written);
    expect(kit).toEqual({
      name: 'Acme Inc',
      seed: '#abcdef',
      fonts: { headline: 'Inter' },
      cta_default: { line: 'Shop now', handle: '@acme' },
      digits: 'eastern',
      banned_words: ['Cheap', 'cheap'],
      variants: { stat: 'left_big' },
      caption: { style: 'plate' },
    });
    expect(brandLine(kit)).toBe('BRAND: seed=#abcdef cta="Shop now" handle=@acme');
    expect(bannedWords(kit)).toEqual(['cheap']);
    expect([brandLine(null), bannedWords(null)]).toEqual(['', []]);
  });

  test('may be written by hand, and a slip of the pen costs nothing', () => {
    const file = writeByHand('{"lang": "ar-EG", "seed": null}');
    expect(loadBrandKit()).toEqual({ lang: 'ar-EG', seed: null });
    writeByHand('{"lang": "ar-EG",}');
    expect(loadBrandKit()).toBeNull();
    expect(readFileSync(file, 'utf8')).toBe('{"lang": "ar-EG",}');
    expect(saveBrandKit({ energy: 9 })).toBeNull();
    expect(existsSync(file)).toBe(false);
  });

  test('takes on the look of a video', () => {
    saveBrandKit({ name: 'Acme', variants: { stat: 'left_big' } });
    const style = normalizeStyle({ preset: 'midnight', energy: 3 });
    expect(saveAsMyStyle(style)).toEqual(loadBrandKit());
    expect(loadBrandKit()).toEqual({
      name: 'Acme',
      preset: 'midnight',
      mode: 'dark',
      seed: null,
      energy: 3,
      variants: { stat: 'left_big' },
    });
    clearBrandKit();
    expect(loadBrandKit()).toBeNull();
  });
});

describe('the logo', () => {
  const picture = (name: string, bytes = 4) => {
    const file = join(host().app.paths.userData, name);
    writeFileSync(file, 'logo');
    truncateSync(file, bytes);
    return file;
  };

  test('is copied, and replaces the one before', () => {
    setBrandLogo(picture('mine.png'));
    const copy = setBrandLogo(picture('Mine.JPEG'));
    expect(readdirSync(dirname(copy))).toEqual(['logo.jpg']);
    expect(setBrandLogo(copy)).toBe(copy);
    expect(brandLogoDataUrl(loadBrandKit())).toBe('data:image/jpeg;base64,bG9nbw==');
    clearBrandLogo();
    expect([existsSync(copy), loadBrandKit()]).toEqual([false, null]);
  });

  test('is refused when it is none', () => {
    expect(() => setBrandLogo(picture('logo.gif'))).toThrow(
      'A logo has to be an SVG, PNG, JPEG or WebP file.',
    );
    expect(() => setBrandLogo(picture('big.png', 6 * 1024 ** 2))).toThrow('That logo is larger than 5 MB.');
    mkdirSync(join(host().app.paths.userData, 'folder.png'));
    expect(() => setBrandLogo(join(host().app.paths.userData, 'folder.png'))).toThrow(
      'That logo is not a file.',
    );
  });

  test("that is the user's own file outlives the kit", () => {
    const original = picture('original.svg');
    saveBrandKit({ logo: `file://${original}`, name: 'Acme' });
    expect(brandLogoDataUrl(loadBrandKit())).toContain('image/svg+xml');
    clearBrandLogo();
    expect(existsSync(original)).toBe(true);
    expect(loadBrandKit()).toEqual({ name: 'Acme' });
  });
});
