// Keeps a picture of the screen, a window or a page as a file.
import { stat } from 'node:fs/promises';
import { basename } from 'node:path';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import type { ToolResult } from '../../../agent/tools/tool.ts';
import { writeUnderFreeName } from '../../files/free-name.ts';
import { makeFolderFor } from '../../../core/files/folder-for.ts';
import { refuseChange } from '../../../core/files/guard.ts';
import { homeFolder, knownFolder } from '../../../core/files/known-folders.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { captureTarget, type CaptureKind } from './capture-paths.ts';

const PICTURE_URL = /^data:image\/(png|jpeg|webp);base64,/;

/** The text of a failure does not yet begin with "FAILED: ". */
export type SavedCapture =
  | { ok: true; path: string; file: NonNullable<ToolResult['file']> }
  | { ok: false; text: string };

/** Taking a picture counts as a read and is never confirmed, so it never replaces a file: a taken name is numbered. */
export async function saveCapture(
  dataUrl: string,
  save: unknown,
  { runId, kind, label = '' }: { runId?: string; kind: CaptureKind; label?: string },
): Promise<SavedCapture> {
  const [header, type] = PICTURE_URL.exec(dataUrl) ?? [];
  if (!header || !type) {
    return { ok: false, text: 'the picture could not be saved: it is not a picture this app can write' };
  }
  const folders = { documents: knownFolder('documents'), home: homeFolder() };
  const extension = type === 'jpeg' ? 'jpg' : type;
  const target = captureTarget(save ?? true, { ...folders, runId, kind, label, extension });
  if (!target) return { ok: false, text: `say where to save it, or pass "save": true for the job's folder` };

  const wanted = resolvePath(target);
  const refusal = refuseChange(wanted);
  if (refusal) return { ok: false, text: refusal };
  try {
    const bytes = Buffer.from(dataUrl.slice(header.length), 'base64');
    await makeFolderFor(wanted);
    const path = await writeUnderFreeName(wanted, bytes);
    return { ok: true, path, file: { path, name: basename(path), bytes: (await stat(path)).size } };
  } catch (error) {
    return {
      ok: false,
      text: `the picture was taken but could not be saved to ${wanted}: ${errorMessage(error)}`,
    };
  }
}
