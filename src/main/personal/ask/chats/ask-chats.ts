// Where the chats lie on disk, and what incognito does to them.
import { readdirSync } from 'node:fs';
import path from 'node:path';
import type { Unsubscribe } from '../../../../shared/basics/emitter.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { isChatId } from '../../../../shared/ask/stored-chat.ts';
import { logger } from '../../../core/log/logger.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { incognitoOn, isIncognito, onIncognito } from '../../../core/store/incognito.ts';
import { readSealedText, replaceSealedFile } from '../../../core/store/sealed.ts';
import { untilRemoved, untilWritten } from '../../../core/store/until-written.ts';
import { type AskChatBackend, type AskChatExport, AskChatStore, chatsForExport } from './chat-store.ts';

const log = logger('ask:chats');

const FOLDER = 'ask-chats';
const SUFFIX = '.chat';

let kept: AskChatStore | null = null;

function fileOf(id: string): string {
  if (!isChatId(id)) throw new Error('not a conversation id');
  return dataPath(FOLDER, id + SUFFIX);
}

function replaceOrWarn(file: string, text: string): void {
  if (!replaceSealedFile(file, text))
    log.warn('this conversation could not be sealed — kept for this session only');
}

function backend(mayWrite: () => boolean): AskChatBackend {
  return {
    ids() {
      try {
        return readdirSync(dataPath(FOLDER))
          .filter((name) => name.endsWith(SUFFIX))
          .map((name) => path.basename(name, SUFFIX));
      } catch {
        return [];
      }
    },
    read: (id) => readSealedText(fileOf(id)),
    // What may be kept is decided now, and not when a file that another program holds is free again.
    write(id, text) {
      const file = fileOf(id);
      if (mayWrite()) untilWritten(file, () => replaceOrWarn(file, text));
    },
    remove(id) {
      if (mayWrite()) untilRemoved(fileOf(id));
    },
  };
}

/**
 * The chats of the current privacy state. Ask for them anew for each piece of work: when long work gets another store
 * at its end than it had at its beginning, incognito was switched meanwhile, and its result belongs in neither.
 */
export function askChats(): AskChatStore {
  // Work that began under the other mode sees the chats, and keeps nothing.
  if (isIncognito() && !incognitoOn()) return new AskChatStore(backend(() => false));
  if (!kept) {
    const isPrivate = isIncognito();
    const store: AskChatStore = new AskChatStore(
      backend(() => !isPrivate && kept === store && !isIncognito()),
    );
    kept = store;
  }
  return kept;
}

export function forgetAskChats(): void {
  kept = null;
}

/** The next store reads the chats from disk, where nothing private ever was. */
export function followIncognito(): Unsubscribe {
  return onIncognito(forgetAskChats);
}

export async function exportAskChats(): Promise<AskChatExport[]> {
  try {
    return chatsForExport(await askChats().all());
  } catch (error) {
    log.warn('the conversations could not be read for the export:', errorMessage(error));
    return [];
  }
}
