// Nothing calls it yet: what an editor page could do to an edit. Its channels come with that page.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { Emitter } from '../../../../shared/basics/emitter.ts';
import {
  asList,
  asNumber,
  asRecord,
  asString,
  asStrings,
  isFiniteNumber,
  isOneOf,
  isRecord,
  toText,
  type UnknownRecord,
} from '../../../../shared/basics/records.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { CAPTION_POSITIONS, CAPTION_STYLES } from '../../../../shared/video/captions/preferences.ts';
import type { EDL, EdlCut } from '../../../../shared/video/footage/edl.ts';
import { MODES, PRESET_IDS } from '../../../../shared/video/storyboard.ts';
import { platform } from '../../../../platform/current.ts';
import type { AppWindow } from '../../../../platform/windows.ts';
import { logger } from '../../../core/log/logger.ts';
import { chooseFiles, type NamedFiles } from '../../../core/windows/system-dialogs.ts';
import { clearCuts, cutFillers, cutSilences, cutWords, restoreWords } from '../edits/cuts.ts';
import type { Edited } from '../edits/operation.ts';
import { editCaptionLine, removeOverlay, setCaptions, setFormat } from '../edits/picture.ts';
import { setAudio } from '../edits/sound.ts';
import { exportEdit } from '../export/export-edit.ts';
import { cancelExport } from '../export/live-exports.ts';
import { savedFile } from '../export/status-line.ts';
import type { OpeningStage } from '../opening/open-footage.ts';
import { openForEdit } from '../plan/open-for-edit.ts';
import { cacheFor, loadEdl, saveChanged } from '../store/edl-store.ts';
import { envelopeOf } from '../store/footage-cache.ts';
import { hearFillers } from '../words/exact/hear-words.ts';
import { historyOf, noteStep } from './history.ts';
import { type FootageView, footageView, isEditorId } from './view.ts';

const log = logger('footage');

const MOST_INDICES = 5000;
const MOST_KEYS = 64;
const LONGEST_LINE = 400;
const LONGEST_NAME = 80;
const REASONS: readonly EdlCut['reason'][] = ['silence', 'filler', 'words', 'user'];
const VIDEOS: NamedFiles = { name: 'Videos', extensions: ['mp4', 'mov', 'm4v', 'webm', 'mkv'] };
const MUSIC: NamedFiles = { name: 'Music', extensions: ['mp3', 'm4a', 'wav', 'aac', 'ogg', 'flac', 'opus'] };

export interface ActionReply {
  ok: boolean;
  message?: string;
  /** The edit after the action. */
  view?: FootageView | null;
}

const REFUSED: ActionReply = { ok: false };

/** An action's fields, and the window that asks, to which a file chooser belongs. */
interface Asked {
  edl: EDL;
  action: UnknownRecord;
  parent?: AppWindow;
}

const changed = new Emitter<[view: FootageView]>();
/** An edit has changed, by whichever page. */
export const onFootageView = changed.on;

async function broadcast(id: string): Promise<FootageView | null> {
  const view = await footageView(id);
  if (view) changed.emit(view);
  return view;
}

const wordsOf = (edl: EDL) => cacheFor(edl)?.words ?? [];
const indicesIn = ({ indices }: UnknownRecord) =>
  asList(indices)
    .filter((index) => Number.isInteger(index))
    .map((index) => asNumber(index))
    .slice(0, MOST_INDICES);

async function chooseMusic({ edl, action, parent }: Asked): Promise<Edited | null> {
  if (action.remove) return setAudio(edl, { music: null });
  const title = 'Music to put under the video';
  const [music] = await chooseFiles({ pick: 'file', title, filters: [MUSIC], parent });
  return music ? setAudio(edl, { music }) : null;
}

/** Those that give a new edit, or null for fields that say nothing. */
const CHANGES: Readonly<Record<string, (asked: Asked) => Edited | null | Promise<Edited | null>>> = {
  cutWords({ edl, action }) {
    const indices = indicesIn(action);
    return indices.length > 0 ? cutWords(edl, wordsOf(edl), indices) : null;
  },
  restoreWords({ edl, action }) {
    const indices = indicesIn(action);
    return indices.length > 0 ? restoreWords(edl, wordsOf(edl), indices) : null;
  },
  silences({ edl }) {
    const cache = cacheFor(edl);
    if (!cache) throw new Error("The video's sound could not be read.");
    return cutSilences(edl, envelopeOf(cache), cache.words);
  },
  async fillers({ edl }) {
    const cache = cacheFor(edl);
    return cutFillers(edl, cache ? await hearFillers(cache) : []);
  },
  undoCuts: ({ edl, action }) =>
    clearCuts(
      edl,
      REASONS.find((reason) => reason === action.reason),
    ),
  captions({ edl, action: { on, style, position, scale } }) {
    if (style !== undefined && !isOneOf(style, CAPTION_STYLES)) return null;
    return setCaptions(edl, {
      enabled: on !== false,
      style,
      ...(isOneOf(position, CAPTION_POSITIONS) && { position }),
      ...(isFiniteNumber(scale) && { scale }),
    });
  },
  captionLine({ edl, action: { keys, text } }) {
    const words = asStrings(keys).slice(0, MOST_KEYS);
    if (words.length === 0 || typeof text !== 'string') return null;
    return editCaptionLine(edl, words, text.slice(0, LONGEST_LINE));
  },
  format({ edl, action: { format, fit, x } }) {
    const mode = fit === true ? 'fit' : fit === false ? 'fill' : undefined;
    return setFormat(edl, toText(format), { mode, ...(isFiniteNumber(x) && { x }) });
  },
  style({ edl, action: { preset, mode } }) {
    const style = {
      ...edl.style,
      ...(isOneOf(preset, PRESET_IDS) && { preset }),
      ...(isOneOf(mode, MODES) && { mode }),
    };
    return { edl: { ...edl, style }, did: 'Changed the look' };
  },
  removeOverlay: ({ edl, action }) => (asString(action.id) ? removeOverlay(edl, asString(action.id)) : null),
  music: chooseMusic,
  volume: ({ edl, action }) => setAudio(edl, { gainDb: asNumber(action.db) }),
  rename({ edl, action }) {
    const name = collapseSpaces(asString(action.name)).slice(0, LONGEST_NAME).trim();
    return name ? { edl: { ...edl, name }, did: 'Renamed' } : null;
  },
};

async function saveInBackground(edl: EDL, captions: boolean): Promise<void> {
  try {
    const { ok } = await exportEdit(edl, { captions, open: true });
    if (ok) historyOf(edl.id).saves++;
  } catch (error) {
    log.warn(`an export failed: ${errorMessage(error)}`);
  }
  await broadcast(edl.id);
}

/** Goes one step along the history, and leaves the present on its other side. */
async function travel(edl: EDL, from: 'undo' | 'redo'): Promise<ActionReply> {
  const history = historyOf(edl.id);
  const step = history[from].pop();
  if (!step) return REFUSED;
  history[from === 'undo' ? 'redo' : 'undo'].push(edl);
  saveChanged(step);
  return { ok: true, message: from === 'undo' ? 'Undone' : 'Redone', view: await broadcast(edl.id) };
}

/** Those that leave the edit as it is, or take it from the history. */
const COMMANDS: Readonly<Record<string, (asked: Asked) => Promise<ActionReply>>> = {
  async export({ edl, action }) {
    void saveInBackground(edl, action.captions !== false);
    return { ok: true, message: 'Saving', view: await footageView(edl.id) };
  },
  async cancel({ edl }) {
    return { ok: cancelExport(edl.id), message: 'Stopped', view: await footageView(edl.id) };
  },
  undo: ({ edl }) => travel(edl, 'undo'),
  redo: ({ edl }) => travel(edl, 'redo'),
  async showInFolder({ edl }) {
    const file = savedFile(edl) ?? edl.sources[0]?.path;
    if (file) await platform().shell.showInFolder(file);
    return { ok: true };
  },
};

async function carryOut(asked: Asked): Promise<ActionReply> {
  const kind = asString(asked.action.kind);
  if (Object.hasOwn(COMMANDS, kind)) return (await COMMANDS[kind]?.(asked)) ?? REFUSED;
  if (!Object.hasOwn(CHANGES, kind))
    return { ok: false, message: 'That is not something the editor can do.' };
  const edited = await CHANGES[kind]?.(asked);
  if (!edited) return REFUSED;
  noteStep(asked.edl);
  saveChanged(edited.edl);
  return { ok: true, message: edited.did, view: await broadcast(asked.edl.id) };
}

/** Whatever goes wrong is told in the answer. */
export async function actOnFootage(id: unknown, action: unknown, parent?: AppWindow): Promise<ActionReply> {
  if (!isEditorId(id) || !isRecord(action)) return REFUSED;
  const edl = loadEdl(id);
  if (!edl) return { ok: false, message: 'This edit is not here any more.' };
  try {
    return await carryOut({ edl, action: asRecord(action), parent });
  } catch (error) {
    return { ok: false, message: errorMessage(error) };
  }
}

/** Lets the user choose a recording, and opens it. */
export async function openFootageFile(
  onStage: (stage: OpeningStage) => void,
  parent?: AppWindow,
): Promise<{ ok: boolean; id?: string; message?: string }> {
  const title = 'Open a video to edit';
  const [file] = await chooseFiles({ pick: 'file', title, filters: [VIDEOS], parent });
  if (!file) return { ok: false };
  try {
    const { edl } = await openForEdit(file, { onStage });
    return { ok: true, id: edl.id };
  } catch (error) {
    return { ok: false, message: errorMessage(error) };
  }
}
