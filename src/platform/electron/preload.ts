// Runs sandboxed in each page's isolated context, before the page's scripts, and exposes the bridge and nothing else.
import { contextBridge, ipcRenderer, webUtils } from 'electron';
import { Emitter } from '../../shared/basics/emitter.ts';
import { BRIDGE_GLOBALS, buildPageBridge } from '../../shared/bridge/page-bridge.ts';
import { CALL, PUSH, SEND, type Reply } from './wire.ts';

const pushes = new Emitter<[channel: string, payload: unknown[]]>();
ipcRenderer.on(PUSH, (_event, channel: string, payload: unknown[]) => pushes.emit(channel, payload));

const bridge = buildPageBridge({
  async call(channel, args) {
    const reply: Reply = await ipcRenderer.invoke(CALL, channel, args);
    if ('error' in reply) throw new Error(reply.error);
    return reply.value;
  },
  send: (channel, args) => ipcRenderer.send(SEND, channel, args),
  subscribe: (channel, listener) =>
    pushes.on((pushed, payload) => {
      if (pushed === channel) listener(payload);
    }),
  // Electron checks the object itself; `instanceof` cannot, as the file was made in the page's context.
  pathForFile: (file: File) => webUtils.getPathForFile(file),
});

for (const name of BRIDGE_GLOBALS) contextBridge.exposeInMainWorld(name, bridge);
