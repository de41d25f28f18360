// Whether a plain shell command is worth a terminal that the person sees. Pure.
import { splitWords } from '../../../../shared/text/strings.ts';

const LONG_SECONDS = 120;

const DEVELOPER_TOOLS = splitWords(`
  npm npx pnpm yarn bun node deno python python3 py pip pip3 uv poetry pytest cargo rustc go dotnet msbuild gradle
  gradlew mvn make cmake ninja docker docker-compose kubectl winget choco scoop ffmpeg yt-dlp tsc vite next webpack jest
  vitest playwright php composer ruby bundle rails flutter dart java javac swift xcodebuild`);
const GIT_WORK = String.raw`git(?:\.exe|\.cmd)?\s+(?:clone|pull|push|fetch|rebase|merge|bisect)`;
const USER_RELEVANT = new RegExp(
  String.raw`(?:^|[\s;&|(])(?:(?:${DEVELOPER_TOOLS.join('|')})(?:\.exe|\.cmd)?|${GIT_WORK})(?:$|[\s;&|)])`,
  'i',
);

export interface ShowRequest {
  command: string;
  /** How long it may run. */
  seconds: number;
  /** The "Show me the terminal" switch. */
  showSetting: boolean;
  /** What the model asked for, if anything. */
  visible?: boolean;
}

export function showCommand({ command, seconds, showSetting, visible }: ShowRequest): boolean {
  if (!showSetting) return false;
  return visible ?? (seconds > LONG_SECONDS || USER_RELEVANT.test(command));
}
