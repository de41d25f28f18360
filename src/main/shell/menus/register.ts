// The tray icon, as the program starts and stops it.
export { createTrayIcon, removeTrayIcon } from './tray.ts';
