// What a page may do with a finished video: play it, show it, open it, copy it, or stop its export.
import { readFile } from 'node:fs/promises';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { isOneOf } from '../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../shared/basics/time.ts';
import { isVideoId, isVideoKind, type VideoKind } from '../../../shared/video/project.ts';
import {
  VIDEO_ACTIONS,
  type VideoAction,
  type VideoActionResult,
} from '../../../shared/video/card-actions.ts';
import { platform } from '../../../platform/current.ts';
import { handle } from '../../core/bridge/handle.ts';
import { logger } from '../../core/log/logger.ts';
import { isWindows } from '../../core/machine/os.ts';
import { windowsPowerShell } from '../../core/process/powershell.ts';
import { runProgram } from '../../core/process/run-program.ts';
import { statOrNull } from '../../core/store/file-facts.ts';
import { keepSave } from '../video-render/export/mended-save.ts';
import { footageEdits } from './slots.ts';

const log = logger('video');

const COPY_LIMIT_MS = 10 * SECOND_MS;

/** Planning and rendering are loaded with them, so not before a page asks. */
const loadProjects = () => import('./projects/exports.ts');

async function fileFor(kind: VideoKind, id: string): Promise<string | null> {
  if (kind === 'video') return (await loadProjects()).savedFileOf(id);
  const edl = await footageEdits.current?.loadEdl(id);
  const file = edl?.exports?.[edl.output.format];
  return file && statOrNull(file)?.isFile() ? file : null;
}

/** The path travels as a variable, so nothing in it is ever part of the command. */
async function copyFileToClipboard(path: string): Promise<boolean> {
  if (!isWindows()) {
    await platform().clipboard.writeText(path);
    return true;
  }
  const command = 'Set-Clipboard -LiteralPath $env:DORVANE_CLIP_FILE';
  const { ok } = await runProgram(
    windowsPowerShell(),
    ['-NoProfile', '-NonInteractive', '-Command', command],
    {
      env: { ...process.env, DORVANE_CLIP_FILE: path },
      timeoutMs: COPY_LIMIT_MS,
    },
  );
  return ok;
}

async function stop(kind: VideoKind, id: string): Promise<VideoActionResult> {
  if (kind === 'footage') return { ok: (await footageEdits.current?.cancelExport(id)) ?? false };
  (await loadProjects()).stopExport(id);
  return { ok: true };
}

async function act(kind: VideoKind, id: string, action: VideoAction): Promise<VideoActionResult> {
  if (action === 'cancel') return stop(kind, id);
  const file = await fileFor(kind, id);
  if (!file) return { ok: false, message: 'The video file is not there any more.' };
  const { shell } = platform();
  keepSave(file);
  switch (action) {
    case 'reveal':
      await shell.showInFolder(file);
      return { ok: true };
    case 'open':
      return shell.openPath(file).then(
        () => ({ ok: true }),
        () => ({ ok: false, message: 'The video could not be opened.' }),
      );
    case 'copy':
      return (await copyFileToClipboard(file))
        ? { ok: true, message: 'Copied. Paste it into a chat or an email.' }
        : { ok: false, message: 'The video could not be copied.' };
  }
}

export function registerVideoIpc(): void {
  handle('video:act', async (kind, id, action) => {
    if (!isVideoKind(kind) || !isVideoId(id) || !isOneOf(action, VIDEO_ACTIONS)) return { ok: false };
    try {
      return await act(kind, id, action);
    } catch (error) {
      log.warn(`${kind} ${id} ${action} failed: ${errorMessage(error)}`);
      return { ok: false, message: 'That did not work this time.' };
    }
  });
  handle('video:media', async (kind, id) => {
    if (!isVideoKind(kind) || !isVideoId(id)) return null;
    const file = await fileFor(kind, id).catch(() => null);
    return file ? readFile(file).catch(() => null) : null;
  });
}
