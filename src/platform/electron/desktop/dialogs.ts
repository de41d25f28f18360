// The system's message boxes and file choosers.
import { dialog, type OpenDialogOptions } from 'electron';
import type { Dialogs } from '../../dialogs.ts';
import { nativeWindowOf } from '../windows/window.ts';

const PICKS = {
  file: ['openFile'],
  files: ['openFile', 'multiSelections'],
  folder: ['openDirectory'],
} satisfies Record<string, OpenDialogOptions['properties']>;

export const electronDialogs: Dialogs = {
  isSupported: () => true,
  async message({ parent, ...box }) {
    const owner = nativeWindowOf(parent);
    const options = { ...box, noLink: true };
    const answer = await (owner ? dialog.showMessageBox(owner, options) : dialog.showMessageBox(options));
    return answer.response;
  },
  async open({ parent, pick, ...choice }) {
    const owner = nativeWindowOf(parent);
    const options = { ...choice, properties: PICKS[pick] };
    const answer = await (owner ? dialog.showOpenDialog(owner, options) : dialog.showOpenDialog(options));
    return answer.canceled ? [] : answer.filePaths;
  },
  async save({ parent, ...choice }) {
    const owner = nativeWindowOf(parent);
    const answer = await (owner ? dialog.showSaveDialog(owner, choice) : dialog.showSaveDialog(choice));
    return answer.canceled ? null : answer.filePath;
  },
};
