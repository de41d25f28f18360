// Fetches a skill from a web address. The refusals are for the user.
import type { SkillEntry } from '../../../../shared/agent/skills/skill-entry.ts';
import { USER_SKILL_LIMITS } from '../../../../shared/agent/skills/user-skill.ts';
import { orElse } from '../../../../shared/basics/attempt.ts';
import { SaidError } from '../../../../shared/basics/failures.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { readWhole } from '../../../core/net/read-body.ts';
import { skillsWorker } from '../worker.ts';
import { PACKAGE_ENDING, tooBig } from './read-skill.ts';

const TIMEOUT_MS = 10 * SECOND_MS;
const GITHUB_SITE = 'github.com';
const GITHUB_RAW = 'raw.githubusercontent.com';
const NOT_TEXT = /html|xml|json|javascript|image|audio|video|pdf|zip|octet-stream/;
const IS_TEXT = /markdown|text\/plain/;

/** The page of a file on GitHub becomes the address of the file itself. */
function rawAddress(address: URL): URL {
  const [owner, repository, kind, ...rest] = address.pathname.split('/').filter(Boolean);
  if (address.hostname !== GITHUB_SITE || kind !== 'blob' || rest.length < 2) return address;
  const raw = new URL(address);
  raw.hostname = GITHUB_RAW;
  raw.pathname = [owner, repository, ...rest].join('/');
  return raw;
}

function checkType(type: string, isPackage: boolean): void {
  const isPage = type.includes('html');
  if (isPackage) {
    if (isPage)
      throw new SaidError(
        said('That address is a web page, not a skill file. Link to the file itself instead.'),
      );
  } else if (NOT_TEXT.test(type) && !IS_TEXT.test(type)) {
    throw new SaidError(
      isPage
        ? said('That address is a web page, not a skill file. Link to the raw .md file instead.')
        : said('That address is not a plain text file.'),
    );
  }
}

function parseAddress(text: string): URL {
  const address = URL.parse(text.trim());
  if (!address) throw new SaidError(said('That is not a web address.'));
  if (address.protocol !== 'https:') throw new SaidError(said('Only https:// addresses can be imported.'));
  return rawAddress(address);
}

/** `stop` ends a download of which no more is wanted. */
async function download(address: URL, isPackage: boolean, stop: AbortController): Promise<Uint8Array> {
  const clock = AbortSignal.timeout(TIMEOUT_MS);
  const response = await fetch(address, {
    headers: { accept: 'text/markdown, text/plain;q=0.9, */*;q=0.1' },
    signal: AbortSignal.any([clock, stop.signal]),
  }).catch(() => null);
  if (!response) throw new SaidError(said('That address did not answer.'));
  if (!response.ok) throw new SaidError(said('That address answered {status}.', { status: response.status }));
  checkType(response.headers.get('content-type')?.toLowerCase() ?? '', isPackage);
  const limit = isPackage ? USER_SKILL_LIMITS.packageBytes : USER_SKILL_LIMITS.importBytes;
  try {
    const bytes = await readWhole(response, limit);
    if (!bytes) throw new SaidError(tooBig(limit));
    return bytes;
  } catch (error) {
    throw clock.aborted ? new SaidError(said('That address did not answer.')) : error;
  }
}

export async function fetchSkillUrl(text: string): Promise<SkillEntry> {
  const address = parseAddress(text);
  const isPackage = PACKAGE_ENDING.test(address.pathname);
  const stop = new AbortController();
  const bytes = await download(address, isPackage, stop).finally(() => stop.abort());
  const name = address.pathname.split('/').at(-1) ?? '';
  const fileName = orElse(() => decodeURIComponent(name), name);
  const origin = address.href;
  return isPackage
    ? { ...(await skillsWorker.ask('readSkillPackage', { bytes, fileName })), origin }
    : skillsWorker.ask('readSkillText', { bytes, fileName, origin });
}
