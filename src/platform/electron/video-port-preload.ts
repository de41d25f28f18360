// Runs sandboxed in the encoding page's isolated context, and only hands its port on to the page itself.
import { ipcRenderer } from 'electron';
import { VIDEO_PORT } from '../../shared/video-render/port-messages.ts';

ipcRenderer.on(VIDEO_PORT, ({ ports }) => window.postMessage(VIDEO_PORT, '*', ports));
