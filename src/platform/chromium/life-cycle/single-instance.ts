// One instance for each data folder: the first listens on a socket there, and later ones hand it their command line.
import { once } from 'node:events';
import { openSync, rmSync } from 'node:fs';
import { connect, createServer, type Server } from 'node:net';
import path from 'node:path';
import { text } from 'node:stream/consumers';
import { errorCode } from '../../../shared/basics/errors.ts';
import { asStrings, parseJson } from '../../../shared/basics/records.ts';

const SOCKET_NAME = 'instance.sock';
const LONGEST_SOCKET_PATH = 100;

function socketPath(folder: string): string {
  const direct = path.join(folder, SOCKET_NAME);
  if (Buffer.byteLength(direct) <= LONGEST_SOCKET_PATH) return direct;
  return `/proc/self/fd/${openSync(folder, 'r')}/${SOCKET_NAME}`;
}

/** Takes a later instance's command line, and gives what that one is to print. */
type OnArgs = (args: string[]) => string;

async function listenAt(file: string, onArgs: OnArgs): Promise<Server | undefined> {
  const server = createServer({ allowHalfOpen: true }, (socket) => {
    socket.on('error', () => socket.destroy());
    // Reading it to its end must not close it.
    text(socket.iterator({ destroyOnReturn: false })).then(
      (json) => socket.end(onArgs(asStrings(parseJson(json)))),
      () => socket.destroy(),
    );
  });
  try {
    await once(server.listen(file), 'listening');
    return server;
  } catch (error) {
    if (errorCode(error) === 'EADDRINUSE') return undefined;
    throw error;
  }
}

async function handOver(file: string, args: readonly string[]): Promise<boolean> {
  const socket = connect(file).end(JSON.stringify(args));
  return text(socket).then(
    (answer) => {
      process.stdout.write(answer);
      return true;
    },
    () => false,
  );
}

/** The lock, to be closed at exit; or undefined when another instance holds it and has been given `args`. */
export async function claimInstance(
  folder: string,
  args: readonly string[],
  onArgs: OnArgs,
): Promise<Server | undefined> {
  const file = socketPath(folder);
  const lock = await listenAt(file, onArgs);
  if (lock || (await handOver(file, args))) return lock;
  // Nobody answers: an instance that was killed left its socket behind.
  rmSync(file, { force: true });
  const retaken = await listenAt(file, onArgs);
  if (!retaken) await handOver(file, args);
  return retaken;
}
