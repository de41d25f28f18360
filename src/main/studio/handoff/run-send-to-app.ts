// Finds the edit and the editor that a call names.
import { asString } from '../../../shared/basics/records.ts';
import type { EDL } from '../../../shared/video/footage/edl.ts';
import type { ToolResult } from '../../agent/tools/tool.ts';
import { latestEdlFor, listEdls, loadEdl } from '../footage/store/edl-store.ts';
import { answerCall, type Call, holdToFolders, Refusal } from '../footage/tools/target.ts';
import { pathArguments } from '../video-projects/tools/arguments.ts';
import { APP_KEYS, appKeyOf } from './editors/app-keys.ts';
import { sendToApp } from './send-to-app.ts';

async function editOf(id: string, path: unknown): Promise<EDL | null> {
  if (id) return loadEdl(id);
  const [video] = pathArguments(path);
  if (video) return latestEdlFor(video);
  return asString(path).trim() ? null : ((await listEdls())[0] ?? null);
}

export function runSendToApp(call: Call): Promise<ToolResult> {
  return answerCall(call, async ({ args, context }) => {
    const app = asString(args.app);
    const key = appKeyOf(app);
    if (!key) throw new Refusal(`unknown app "${app}" (${APP_KEYS.join(' | ')})`);
    const id = asString(args.id).trim();
    const edl = await editOf(id, args.path);
    if (!edl) {
      const named = id && ` with id ${id}`;
      throw new Refusal(
        `there is no edit${named} yet. Make the edit first with footage.edit (it transcribes the video once), then call this again.`,
      );
    }
    const { signal, progress } = context;
    const options = { render: args.render === true, burn: args.burn !== false, signal, progress };
    return sendToApp(holdToFolders(edl, call), key, options);
  });
}
