// The integrations that ship with the program.
import type { AppIntegration, OperationArg, OperationArgs, OperationProof } from './integration.ts';

/** Such as e4, Nf3, exd5, e8=Q+ and O-O. */
const CHESS_MOVE = /^(?:[KQRBN]?[a-h]?[1-8]?x?[a-h][1-8](?:=[QRBN])?|O-O(?:-O)?)[+#]?$/;
const FILE_NAME = /^[^<>:"/\\|?*]{1,255}$/;

const noSteps = () => [];
const text = (name: string) => (args: OperationArgs) => String(args[name] ?? '');
const says = (sentence: string) => () => sentence;
const equals = (key: string, name: string, describe: OperationProof['describe']): OperationProof => ({
  key,
  must: 'equals',
  expected: text(name),
  describe,
});
const changed = (key: string, sentence: string): OperationProof => ({
  key,
  must: 'changed',
  describe: says(sentence),
});
const needed = (name: string, describe: string, more: Partial<OperationArg> = {}): OperationArg => ({
  name,
  type: 'string',
  required: true,
  describe,
  ...more,
});

export const CHESS: AppIntegration = {
  id: 'chess',
  title: 'Chess',
  version: '1.0',
  processes: [],
  hosts: ['chess.com', 'lichess.org'],
  operations: [
    {
      name: 'makeMove',
      summary: 'play a move in algebraic notation',
      risk: 'reversible',
      args: [needed('move', 'algebraic notation, like e4, Nf3, O-O or exd5', { pattern: CHESS_MOVE })],
      fallback: ({ move }) => [
        { kind: 'activate', target: 'move input', label: 'focus the move box' },
        { kind: 'enter-text', target: 'move input', text: String(move), label: `type ${move}` },
      ],
      proves: equals('lastMove', 'move', ({ move }) => `the board played ${move}`),
    },
    {
      name: 'offerDraw',
      summary: 'offer your opponent a draw',
      risk: 'reversible',
      args: [],
      fallback: noSteps,
      proves: {
        key: 'drawOffered',
        must: 'equals',
        expected: says('true'),
        describe: says('a draw is on the table'),
      },
    },
    {
      name: 'resign',
      summary: 'resign the game',
      risk: 'irreversible',
      args: [],
      fallback: noSteps,
      proves: changed('result', 'the game is over'),
    },
    {
      name: 'startGame',
      summary: 'start a new game',
      risk: 'safe',
      args: [
        { name: 'minutes', type: 'number', min: 1, max: 180, describe: 'the clock, in minutes' },
        {
          name: 'colour',
          type: 'string',
          oneOf: ['white', 'black', 'random'],
          describe: 'which side to play',
        },
      ],
      fallback: ({ minutes = 10 }) => [
        { kind: 'navigate', target: '/', label: 'go to the lobby' },
        { kind: 'activate', target: `${minutes} minutes`, label: 'pick the time control' },
      ],
      proves: changed('gameId', 'a new game is on the board'),
    },
    {
      name: 'readPosition',
      summary: 'read the position without touching anything',
      risk: 'safe',
      args: [],
      fallback: () => [{ kind: 'read', target: 'board', label: 'read the position' }],
      proves: {
        key: 'fen',
        must: 'contains',
        expected: says('/'),
        describe: says('the position was read'),
      },
    },
  ],
};

export const FILES: AppIntegration = {
  id: 'files',
  title: 'File Explorer',
  version: '1.1',
  processes: ['explorer'],
  operations: [
    {
      name: 'openFolder',
      summary: 'open a folder',
      risk: 'safe',
      args: [needed('path', 'the folder to open')],
      fallback: ({ path }) => [
        { kind: 'activate', target: 'address bar', label: 'focus the address bar' },
        { kind: 'enter-text', target: 'address bar', text: String(path), label: `go to ${path}` },
      ],
      proves: equals('path', 'path', ({ path }) => `${path} is open`),
    },
    {
      name: 'createFolder',
      summary: 'make a new folder here',
      risk: 'reversible',
      args: [needed('name', 'a folder name, with no slashes in it', { pattern: FILE_NAME })],
      fallback: ({ name }) => [
        { kind: 'activate', target: 'file list', label: 'focus the list' },
        { kind: 'enter-text', target: 'new folder name', text: String(name), label: `name it ${name}` },
      ],
      proves: {
        key: 'selection',
        must: 'contains',
        expected: text('name'),
        describe: ({ name }) => `a folder called ${name} is there and selected`,
      },
    },
    {
      name: 'renameItem',
      summary: 'rename the selected file or folder',
      risk: 'reversible',
      args: [
        needed('from', 'the current name'),
        needed('to', 'the new name, with no slashes in it', { pattern: FILE_NAME }),
      ],
      fallback: ({ from, to }) => [
        { kind: 'activate', target: String(from), label: `select ${from}` },
        { kind: 'enter-text', target: 'rename box', text: String(to), label: `rename to ${to}` },
      ],
      proves: equals('selection', 'to', ({ from, to }) => `${from} is now called ${to}`),
    },
    {
      name: 'deleteItem',
      summary: 'send the selected item to the recycle bin',
      risk: 'irreversible',
      args: [needed('name', 'exactly what to delete')],
      fallback: noSteps,
      proves: {
        key: 'selection',
        must: 'changed',
        describe: ({ name }) => `${name} is no longer in the folder`,
      },
    },
    {
      name: 'revealItem',
      summary: 'open the folder containing something and select it',
      risk: 'safe',
      args: [needed('path', 'the full path of the file')],
      fallback: ({ path }) => [{ kind: 'launch', target: String(path), label: `reveal ${path}` }],
      proves: {
        key: 'selection',
        must: 'contains',
        expected: ({ path }) => String(path).split(/[\\/]/).at(-1) ?? '',
        describe: ({ path }) => `${path} is selected in its folder`,
      },
    },
  ],
};

export const WRITER: AppIntegration = {
  id: 'writer',
  title: 'Writer',
  version: '1.0',
  processes: ['winword', 'notepad', 'obsidian'],
  hosts: ['docs.google.com'],
  operations: [
    {
      name: 'newDocument',
      summary: 'start a new empty document',
      risk: 'safe',
      args: [{ name: 'title', type: 'string', describe: 'what to call it' }],
      fallback: () => [{ kind: 'activate', target: 'new document', label: 'new document' }],
      proves: changed('docId', 'a new document is open'),
    },
    {
      name: 'insertText',
      summary: 'type text at the cursor',
      risk: 'reversible',
      args: [needed('text', 'what to write')],
      fallback: (args) => [{ kind: 'enter-text', text: String(args.text), label: 'type it' }],
      proves: changed('wordCount', 'the document got longer'),
    },
    {
      name: 'applyHeading',
      summary: 'make the current line a heading',
      risk: 'reversible',
      args: [needed('level', '1 for a title, 6 for the smallest', { type: 'number', min: 1, max: 6 })],
      fallback: ({ level }) => [{ kind: 'activate', target: `heading ${level}`, label: `heading ${level}` }],
      proves: {
        key: 'blockStyle',
        must: 'equals',
        expected: ({ level }) => `heading${level}`,
        describe: ({ level }) => `the line is a level ${level} heading`,
      },
    },
    {
      name: 'save',
      summary: 'save the document',
      risk: 'safe',
      args: [],
      fallback: () => [{ kind: 'activate', target: 'save', label: 'save' }],
      proves: changed('savedAt', 'the document is saved'),
    },
    {
      name: 'exportPdf',
      summary: 'export a PDF beside the document',
      risk: 'irreversible',
      args: [needed('path', 'where to write the PDF')],
      fallback: noSteps,
      proves: equals('exported', 'path', ({ path }) => `a PDF was written to ${path}`),
    },
  ],
};

export const BUILT_IN: readonly AppIntegration[] = [CHESS, FILES, WRITER];
