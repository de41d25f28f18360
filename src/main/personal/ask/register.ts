// Ask: cited answers from the user's own records.
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { registerTools } from '../../agent/tools/registry.ts';
import { askChatsForExport } from '../../core/account/slots.ts';
import { wireAskAgent } from './actions/run-for-chat.ts';
import { exportAskChats, followIncognito, forgetAskChats } from './chats/ask-chats.ts';
import { findTool } from './find-tool.ts';
import { registerAskHandlers } from './handlers.ts';

/** Gives its own undo, for a process that outlives the program. */
export function registerAsk(): Unsubscribe {
  const undos = [
    ...registerAskHandlers(),
    registerTools([findTool]),
    askChatsForExport.fill(exportAskChats),
    followIncognito(),
    wireAskAgent(),
    forgetAskChats,
  ];
  return combinedUndo(undos);
}
