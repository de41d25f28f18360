// What the program's start needs of the hand-off to editors. The rest is loaded when an edit is first handed over.
import { registerTools } from '../../agent/tools/registry.ts';
import { editorHandOff } from '../footage/slots.ts';
import { appKeyOf } from './editors/app-keys.ts';
import { interchangeToolSpecs } from './tools.ts';

export function registerHandOff(): void {
  registerTools(interchangeToolSpecs);
  editorHandOff.fill({
    appKeyOf,
    sendToApp: async (edl, app, options) => (await import('./send-to-app.ts')).sendToApp(edl, app, options),
  });
}
