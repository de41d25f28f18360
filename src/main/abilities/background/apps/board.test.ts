// A game of chess in the person's browser, with the real helper, on a local board under a chess site's own name.
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest';
import { runTool } from '../../../../../test/support/browser/bridge.ts';
import { StandInWeb } from '../../../../../test/support/browser/stand-in-web.ts';
import { useUserBrowser } from '../../../../../test/support/browser/use-user-browser.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { useHelperPeer } from '../../../../../test/support/helper-peer/use-helper-peer.ts';
import { registerTools } from '../../../agent/tools/registry.ts';
import { startIntegrations } from './start.ts';
import { appToolSpecs } from './tools.ts';

useFakeHost();
useHelperPeer();
const browsers = useUserBrowser();
let unregister: () => void;
beforeAll(() => void (unregister = registerTools(appToolSpecs)));
afterAll(() => unregister());

/** It takes any move but those of the king, and asks before a game is given up. */
const BOARD = `<title>Game</title><input value="rnbqkbnr/pppppppp/8/8/8/8/PPPPPPPP/RNBQKBNR w KQkq - 0 1" readonly>
  <div role="list" aria-label="Moves"><span>e4</span> <span>e5</span></div>
  <form><label>Your move <input name="move"></label></form>
  <button id="resign">Resign</button><p role="status"></p>
  <script>
    document.forms[0].onsubmit = (event) => {
      event.preventDefault();
      const { value } = event.target.move;
      event.target.move.value = '';
      if (value.startsWith('K')) return;
      document.querySelector('[role=list]').insertAdjacentHTML('beforeend', ' <span>' + value + '</span>');
    };
    resign.onclick = () => {
      resign.outerHTML = '<button id="yes">Yes, resign</button>';
      yes.onclick = () => { document.querySelector('[role=status]').textContent = 'White resigned'; yes.remove(); };
    };
  </script>`;

test('a move is played and proved, one that the board ignores is not, and a game can be given up', async () => {
  const web = await StandInWeb.start();
  onTestFinished(() => web.close());
  web.pages = () => BOARD;
  await startIntegrations();
  const browser = await browsers.paired(web.browserArgs('lichess.org'));
  await browser.open('https://lichess.org/abcd1234');

  expect((await runTool('app.state')).text).toMatch(/fen=rnbq.* {2}gameId=abcd1234 {2}lastMove=e5/);
  const play = (move: string) => runTool('app.do', { operation: 'makeMove', args: { move } });
  expect((await play('Nf3')).text).toMatch(/^the board played Nf3\./);
  expect((await play('Ke2')).text).toMatch(
    /^FAILED \[UNPROVEN\]: makeMove was accepted but lastMove is "Nf3"/,
  );
  expect((await runTool('app.do', { operation: 'resign' })).text).toMatch(
    /^the game is over\. .*White resigned/,
  );
});
