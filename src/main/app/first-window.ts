// Opens the main window at launch.
import { platform } from '../../platform/current.ts';

export function openFirstWindow(): void {
  const mainWindow = platform().windows.create({
    name: 'main-window',
    kind: 'framed',
    title: 'Dorvane',
    bounds: { width: 1180, height: 760 },
  });
  mainWindow.load({ route: '/' });
  mainWindow.show();
}
