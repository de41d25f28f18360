// A picture of one named window, for keeping and sending. Nothing is aimed by it.
import { platform } from '../../../../platform/current.ts';
import { searchForm } from '../../../../shared/language/search.ts';
import { failed } from '../../../agent/tools/failure.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { pictureUrl } from './capture.ts';
import { saveCapture } from './save-capture.ts';

const LARGEST_PICTURE = { width: 1920, height: 1920 };
const PREVIEW_WIDTH = 1280;
const NAMES_LISTED = 12;

const OWN_WINDOW = /^dorvane\b/i;
const FILLER_WORDS = new Set(['the', 'my', 'window', 'app', 'in', 'of', 'a']);
/** What stands between a document's name and its program's in a window title. */
const TITLE_DASH = / [-–—] /;

function othersWindows<Listed extends { name: string }>(windows: readonly Listed[]): Listed[] {
  return windows.filter(({ name }) => name.trim() && !OWN_WINDOW.test(name.trim()));
}

export function pickWindow<Listed extends { name: string }>(
  windows: readonly Listed[],
  query: string,
): Listed | null {
  const candidates = othersWindows(windows);
  const wanted = searchForm(query);
  const titleOf = ({ name }: Listed) => searchForm(name);
  const exact = candidates.find((window) => titleOf(window) === wanted);
  const words = wanted.split(' ').filter((word) => word.length >= 2 && !FILLER_WORDS.has(word));
  if (exact || words.length === 0) return exact ?? null;

  const holdsAny = (text = '') => words.some((word) => text.includes(word));
  const [shortestWithAll] = candidates
    .filter((window) => words.every((word) => titleOf(window).includes(word)))
    .sort((one, other) => one.name.length - other.name.length);
  return (
    shortestWithAll ??
    candidates.find((window) => holdsAny(titleOf(window).split(TITLE_DASH).at(-1))) ??
    candidates.find((window) => holdsAny(titleOf(window))) ??
    null
  );
}

export async function captureWindowTool(query: string, save: unknown, runId?: string): Promise<ToolResult> {
  const windows = await platform()
    .screen.captureSources(['window'], LARGEST_PICTURE)
    .catch(() => []);
  const picked = pickWindow(windows, query);
  if (!picked) {
    const names = othersWindows(windows)
      .slice(0, NAMES_LISTED)
      .map(({ name }) => name);
    return failed(
      `no open window matches "${query}". Open windows: ${names.join(' | ') || 'none'}. Open the app first (app.open), then capture it.`,
    );
  }
  const { name, thumbnail } = picked;
  if (!thumbnail?.size.width) {
    return failed(
      `"${name}" is minimised, so Windows has no picture of it. Bring it forward (app.focus) and capture again.`,
    );
  }

  const whole = pictureUrl('png', await thumbnail.toPng());
  const saved =
    save === false ? null : await saveCapture(whole, save, { runId, kind: 'window', label: name });
  if (saved && !saved.ok) return failed(saved.text);

  const { width, height } = thumbnail.size;
  const previewSize = { width: PREVIEW_WIDTH, height: Math.ceil((height * PREVIEW_WIDTH) / width) };
  const preview =
    width > PREVIEW_WIDTH ? pictureUrl('png', await thumbnail.resize(previewSize).toPng()) : whole;
  const whereSaved = saved
    ? `SAVED as a file: ${saved.path} — attach it with page.attach or screen.pickfile, or send it with telegram.me { "action": "send", "file": that path }. `
    : '';
  return {
    ok: true,
    text: `picture of the window "${name}", ${width}x${height}. ${whereSaved}This picture is for keeping and sending, not for aiming clicks: take screen.capture with no window for cursor coordinates.`,
    images: [{ dataUrl: preview, detail: 'low' }],
    ...(saved && { file: saved.file }),
  };
}
