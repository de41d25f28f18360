// The user's chats with Ask, held in memory from their first use on. Storage keeps the lasting copies.
import { randomUUID } from 'node:crypto';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { parseJson } from '../../../../shared/basics/records.ts';
import { settleStaleWork } from '../../../../shared/ask/agent-turns.ts';
import {
  chatTitle,
  searchChats,
  searchedText,
  sortChats,
  summariseChat,
  withoutMarks,
} from '../../../../shared/ask/chat-list.ts';
import type { AgentTurnState, AskChat, AskChatSummary, AskTurn } from '../../../../shared/ask/records.ts';
import { isChatId, MAX_CHAT_TURNS, MAX_CHATS, sanitiseChat } from '../../../../shared/ask/stored-chat.ts';
import { logger } from '../../../core/log/logger.ts';
import { pacer } from '../../../core/process/pacer.ts';
import { KeyShutNow } from '../../../core/store/atomic-file.ts';

const log = logger('ask:chats');

export interface AskChatBackend {
  /** These may throw. */
  ids(): string[];
  read(id: string): string | null;
  /** These are done later where they cannot be done now. */
  write(id: string, text: string): void;
  remove(id: string): void;
}

/** Every operation waits until the stored chats have been read, which the first one sets going. */
export class AskChatStore {
  readonly #backend: AskChatBackend;
  readonly #chats = new Map<string, AskChat>();
  #loaded: Promise<void> | undefined;
  #locked: KeyShutNow | undefined;

  constructor(backend: AskChatBackend) {
    this.#backend = backend;
  }

  /** Throws, in words for the user, when the chats are locked and there is nothing else to show. */
  async list(query = ''): Promise<AskChatSummary[]> {
    await this.#load();
    if (this.#locked && this.#chats.size === 0) throw this.#locked;
    return searchChats([...this.#chats.values()], query).map(summariseChat);
  }

  async get(id: unknown): Promise<AskChat | null> {
    await this.#load();
    return (isChatId(id) && this.#chats.get(id)) || null;
  }

  /** Oldest first. */
  async all(): Promise<AskChat[]> {
    await this.#load();
    return [...this.#chats.values()].sort(
      (one, other) => Date.parse(one.createdAt) - Date.parse(other.createdAt),
    );
  }

  /** An exchange, in a new chat when there is none of that id. */
  async append(id: unknown, question: AskTurn, answer: AskTurn): Promise<AskChat> {
    const chat = await this.get(id);
    const at = new Date().toISOString();
    const begun = { id: randomUUID(), title: chatTitle(question.text), createdAt: at, turns: [] };
    const changed = this.#keep({ ...(chat ?? begun), updatedAt: at }, [question, answer]);
    this.#prune();
    return changed;
  }

  async addTurn(id: string, turn: AskTurn): Promise<AskChat | null> {
    const chat = await this.get(id);
    return chat && this.#keep({ ...chat, updatedAt: new Date().toISOString() }, [turn]);
  }

  /** Null when the chat or the turn is gone. Without a state, the turn stands for no work of the agent any more. */
  async update(id: string, turnId: string, text: string, state?: AgentTurnState): Promise<AskChat | null> {
    const chat = await this.get(id);
    if (!chat?.turns.some((turn) => turn.id === turnId)) return null;
    const at = new Date().toISOString();
    const changed = ({ agent: _working, ...turn }: AskTurn): AskTurn => ({
      ...turn,
      text,
      ...(state && { agent: { state, doneAt: at } }),
    });
    const turns = chat.turns.map((turn) => (turn.id === turnId ? changed(turn) : turn));
    return this.#keep({ ...chat, updatedAt: at, turns });
  }

  async remove(id: unknown): Promise<boolean> {
    const chat = await this.get(id);
    if (!chat) return false;
    this.#chats.delete(chat.id);
    this.#backend.remove(chat.id);
    return true;
  }

  #keep(chat: AskChat, more: readonly AskTurn[] = []): AskChat {
    const changed = { ...chat, turns: [...chat.turns, ...more].slice(-MAX_CHAT_TURNS) };
    this.#chats.set(changed.id, changed);
    this.#save(changed);
    return changed;
  }

  #save(chat: AskChat): void {
    this.#backend.write(chat.id, JSON.stringify(chat));
  }

  #prune(): void {
    if (this.#chats.size <= MAX_CHATS) return;
    for (const { id } of sortChats([...this.#chats.values()]).slice(MAX_CHATS)) {
      this.#chats.delete(id);
      this.#backend.remove(id);
    }
  }

  #load(): Promise<void> {
    return (this.#loaded ??= this.#readAll());
  }

  async #readAll(): Promise<void> {
    const pace = pacer();
    const at = new Date().toISOString();
    let isWhole = true;
    this.#locked = undefined;
    for (const id of this.#storedIds()) {
      if (this.#chats.has(id)) continue;
      const stored = this.#readOne(id);
      isWhole &&= stored !== undefined;
      if (stored) {
        const chat = settleStaleWork(stored, at);
        this.#chats.set(id, chat);
        if (chat !== stored) this.#save(chat);
      }
      await pace();
    }
    // The next use reads those that another program held.
    if (!isWhole) this.#loaded = undefined;
    void this.#prepareSearch();
  }

  #storedIds(): string[] {
    try {
      return this.#backend.ids().filter(isChatId);
    } catch (error) {
      log.warn('the history could not be listed:', errorMessage(error));
      return [];
    }
  }

  /** A damaged file loses only itself. Undefined for one that cannot be read now. */
  #readOne(id: string): AskChat | null | undefined {
    try {
      const chat = sanitiseChat(parseJson(this.#backend.read(id) ?? ''));
      return chat?.id === id ? chat : null;
    } catch (error) {
      if (error instanceof KeyShutNow) this.#locked = error;
      return undefined;
    }
  }

  /** So that the first search need not fold every chat at once. */
  async #prepareSearch(): Promise<void> {
    const pace = pacer();
    for (const chat of this.#chats.values()) {
      searchedText(chat);
      await pace();
    }
  }
}

interface ExportedTurn {
  role: 'you' | 'dorvane';
  at: string;
  text: string;
  sources?: string[];
}

export interface AskChatExport {
  title: string;
  createdAt: string;
  updatedAt: string;
  turns: ExportedTurn[];
}

export function chatsForExport(chats: readonly AskChat[]): AskChatExport[] {
  const exported = ({ role, at, text, citations }: AskTurn): ExportedTurn => ({
    role: role === 'user' ? 'you' : 'dorvane',
    at,
    text: withoutMarks(text).trim(),
    ...(role === 'assistant' && citations.length > 0 && { sources: citations.map(({ label }) => label) }),
  });
  return chats.map(({ title, createdAt, updatedAt, turns }) => ({
    title,
    createdAt,
    updatedAt,
    turns: turns.map(exported),
  }));
}
