// A game of chess on the web. Moves go through the box in which a move can be typed, so the site itself checks them.
import { isShown, selectAll } from '../elements/dom.ts';
import { textOf } from '../elements/drawn-text.ts';
import { visibleControls } from '../elements/controls.ts';
import { isTextField, nameOf } from '../elements/naming.ts';
import { press } from '../acting/pointing.ts';
import { fillText, pressKeys } from '../acting/typing.ts';
import type { AppPage } from './app-page.ts';

/** The sites' own move lists and move boxes. Where these find nothing, names and roles tell. */
const MOVES = 'wc-simple-move-list .node, .move-list .node, l4x kwdb, rm6 kwdb, [aria-label*="moves" i] *';
const MOVE_BOX = '.keyboard-move input';
const RESULT =
  '.result-wrap, .game-over-modal-content, .game-result, [role=status], [role=alert], [role=dialog]';

const MOVE = /^(?:\d+\.+\s*)?((?:[KQRBN]?[a-h]?[1-8]?x?[a-h][1-8](?:=[QRBN])?|O-O(?:-O)?)[+#]?)$/;
const POSITION = /(?:[pnbrqk1-8]+\/){7}[pnbrqk1-8]+ [wb](?: \S+){0,4}/i;
const GAME_IS_OVER =
  /1-0|0-1|½-½|checkmate|stalemate|resigned|\bw[io]ns?\b|game over|\bdraw(?:n)?\b(?! offer)/i;
const DRAW_IS_OFFERED = /draw offer(?:ed)?|offered a draw/i;

function moves(): string[] {
  return selectAll(MOVES)
    .filter((element) => element.childElementCount === 0 || element.matches('.node'))
    .map((element) => MOVE.exec(textOf(element))?.[1])
    .filter((move) => move !== undefined);
}

function notices(): string[] {
  return selectAll(RESULT).filter(isShown).map(textOf);
}

function position(): string | undefined {
  const texts = selectAll('[data-fen], input').map((element) =>
    element instanceof HTMLInputElement ? element.value : element.getAttribute('data-fen'),
  );
  return texts.map((text) => POSITION.exec(text ?? '')?.[0]).find(Boolean);
}

function pressNamed(name: RegExp, otherwise: string): void {
  const control = visibleControls().find((element) => !isTextField(element) && name.test(nameOf(element)));
  if (!control) throw new Error(otherwise);
  press(control);
}

function makeMove({ move }: Record<string, unknown>): void {
  const boxes = [
    ...selectAll(MOVE_BOX),
    ...visibleControls().filter((field) => /\bmove\b/i.test(nameOf(field))),
  ];
  const box = boxes.filter(isTextField).find(isShown);
  if (!box) {
    throw new Error(
      "this board shows no box for typing a move. The person can switch keyboard input on in the site's settings",
    );
  }
  fillText(box, String(move));
  pressKeys('enter');
}

function startGame({ minutes = 10, colour = 'random' }: Record<string, unknown>): void {
  if (colour !== 'random') throw new Error('the site deals the colours in a new game, so leave "colour" out');
  const clock = new RegExp(String.raw`^${Number(minutes)}(?:\s*min|\s*\+\s*0\b)`, 'i');
  pressNamed(
    clock,
    `no game of ${Number(minutes)} minutes is offered on this page — open the site's lobby first`,
  );
}

export const CHESS_PAGE: AppPage = {
  integration: 'chess',
  hosts: ['chess.com', 'lichess.org'],
  state() {
    const said = notices();
    return {
      lastMove: moves().at(-1) ?? '',
      drawOffered: String(said.some((text) => DRAW_IS_OFFERED.test(text))),
      result: said.find((text) => GAME_IS_OVER.test(text)) ?? '',
      gameId: location.pathname.split('/').at(-1),
      fen: position(),
    };
  },
  operations: {
    makeMove,
    startGame,
    readPosition: () => 'looked',
    offerDraw: () => pressNamed(/\bdraw\b/i, 'no draw can be offered on this page'),
    resign: () => pressNamed(/\bresign\b/i, 'there is no game to resign on this page'),
  },
  confirmedBy: { resign: /^(?:yes|confirm|ok|resign)\b/i, offerDraw: /^(?:yes|confirm|ok|offer)\b/i },
};
