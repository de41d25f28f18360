// What pages can ask of the user's own music.
import { handle } from '../../core/bridge/handle.ts';
import { getSettings, setSettings } from '../../core/store/settings.ts';
import { mainWindow } from '../../core/windows/main-window.ts';
import { chooseFiles } from '../../core/windows/system-dialogs.ts';
import { forgetSongs, songHistory } from './history/history.ts';
import { indexLibrary, libraryStatus } from './library/library.ts';

export function registerMusicHandlers(): void {
  handle('song:library', libraryStatus);
  handle('song:pick-library', async () => {
    const [folder] = await chooseFiles({
      title: 'Where your music is',
      pick: 'folder',
      parent: mainWindow(),
    });
    if (folder) {
      setSettings({ songLibraryFolder: folder });
      void indexLibrary(folder);
    }
    return libraryStatus();
  });
  handle('song:remembered', () => songHistory().length);
  handle('song:forget', forgetSongs);
  handle('song:index-library', () => {
    const folder = getSettings().songLibraryFolder.trim();
    if (folder) void indexLibrary(folder);
    return libraryStatus();
  });
}
