// What starts, in order: one line each. A step is started and never awaited, and whatever is heavy (a model, a word
// list) goes behind `after`, so that nothing stands between the launch and the hotkeys.
import { platform } from '../../platform/current.ts';
import { startScheduler } from '../work/routines/register.ts';
import { startTaskState } from '../agent/store/register.ts';
import { startHotkeys } from '../shell/hotkeys/register.ts';
import { startMedia } from '../speech/quiet/register.ts';
import { startWinContext } from '../core/win32/helper.ts';
import { startBringingForward } from '../core/windows/bring-forward.ts';
import { warmAppIndex } from '../core/win32/launch.ts';
import { offerInterruptedRuns, sweepPlainDetail } from '../agent/runs/register.ts';
import { startJobs } from '../work/jobs/register.ts';
import { startVideoProjects } from '../studio/video-projects/register.ts';
import { startReminders } from '../personal/notes/register.ts';
import { finishWriteUps, startMeetings } from '../personal/meetings/register.ts';
import { startIndex } from '../personal/index/register.ts';
import { refreshDailyPersona, refreshWeeklyVoice, startStyle } from '../personal/style/register.ts';
import { startDesktop } from '../abilities/desktop/register.ts';
import { startBrowser } from '../abilities/browser/register.ts';
import { startIntegrations } from '../abilities/background/register.ts';
import { startMcp } from '../abilities/mcp/register.ts';
import { startSkills } from '../abilities/skills/register.ts';
import { startCoding } from '../abilities/coding/register.ts';
import { startConnections } from '../abilities/connections/register.ts';
import { startAgentCard } from '../assistant/agent-voice/register.ts';
import { startTeam } from '../assistant/team/register.ts';
import { startTelegramAgent } from '../assistant/telegram/register.ts';
import { initWakeWord } from '../speech/wake/register.ts';
import { startAccount } from '../core/account/register.ts';
import { removeScratch } from '../core/files/scratch.ts';
import { removeUnfinishedFiles, replaceLostKey } from '../core/store/register.ts';
import { startMachineProbe } from '../core/machine/register.ts';
import { startTelemetry } from '../core/telemetry/register.ts';
import { startDayCard, startGrow } from '../assistant/grow/register.ts';
import { startFeedback } from '../shell/feedback/register.ts';
import {
  applyLanguageScripts,
  provisionAtLaunch,
  startTranscription,
} from '../speech/transcription/register.ts';
import { prewarmVoices, sweepVoiceCaches } from '../speech/synthesis/register.ts';
import { startOfflineRecovery, watchForSleep } from '../dictation/register.ts';
import { startCommands } from '../assistant/commands/register.ts';
import { migrateFromV1 } from '../abilities/credentials/register.ts';
import { reviewDictionaryOnce, startLexicon, sweepDictionary } from '../language/lexicon/register.ts';
import { createTrayIcon } from '../shell/menus/register.ts';
import { startOverlayBridge } from '../abilities/overlay/register.ts';
import { startBar, startChromeWatches } from '../shell/panels/register.ts';
import { startLaunchAtLogin } from '../shell/settings/register.ts';
import { startUpdates } from '../shell/updates/register.ts';
import { keepCompiled } from './launch/compiled.ts';
import { claimIdentity, placeNotices, preferSecureDns } from './launch/desktop.ts';
import { openFirstWindow } from './launch/first-window.ts';
import { countInstallOnce } from './launch/install-count.ts';
import { answerLaunchToast, redeemLaunchSignIn } from './launch/second-launch.ts';
import { after, unlessWorkerMode, whenReadable, type Step } from './steps.ts';
import { warmEmojiNames, warmWords } from '../language/text/register.ts';

export const START_STEPS: readonly Step[] = [
  // Telemetry, and the services that run on their own: habits, reviews, the day card.
  startTelemetry,
  startGrow,
  startFeedback,
  startDayCard,

  // The account.
  countInstallOnce,
  after(1500, redeemLaunchSignIn),
  startAccount,

  // The desktop.
  after(1000, startMachineProbe),
  claimIdentity,
  placeNotices,
  preferSecureDns,
  startLaunchAtLogin,

  // Helpers and engines: the Windows helper, the browser bridge, the recogniser, the libraries, the wake word.
  startWinContext,
  startBringingForward,
  after(3000, warmAppIndex),
  after(3000, startDesktop),
  startBrowser,
  startIntegrations,
  after(5000, startConnections),
  migrateFromV1,
  applyLanguageScripts,
  startLexicon,
  startTranscription,
  startOverlayBridge,
  after(20_000, provisionAtLaunch),
  sweepVoiceCaches,
  after(12_000, prewarmVoices),
  unlessWorkerMode(initWakeWord),

  // The tray and the main window.
  createTrayIcon,
  openFirstWindow,

  // The floating windows.
  startBar,
  startCommands,
  startAgentCard,

  // Schedulers, and recovery of what the last run left behind.
  removeUnfinishedFiles,
  after(60_000, replaceLostKey),
  () => removeScratch(),
  startTaskState,
  whenReadable(startCoding),
  startSkills,
  startScheduler,
  whenReadable(startTelegramAgent),
  startTeam,
  startMedia,
  whenReadable(startJobs),
  startOfflineRecovery,
  watchForSleep,
  offerInterruptedRuns,
  after(2000, sweepPlainDetail),
  startVideoProjects,

  // Upkeep of the dictionary.
  after(4000, warmWords),
  after(4000, sweepDictionary),
  after(20_000, reviewDictionaryOnce),
  after(4000, warmEmojiNames),

  // What came due while the program was closed, after what was answered on its toast.
  whenReadable(answerLaunchToast),
  after(1000, startReminders),

  // Updates, and the code of this version.
  startUpdates,
  after(30_000, () => keepCompiled(platform().app.paths)),

  // The user's tool servers.
  startMcp,
  // Meetings: those past their time go, and calls are watched for. The list of years is read once the windows are open.
  after(1000, whenReadable(startMeetings)),
  unlessWorkerMode(after(8000, finishWriteUps)),
  // The index of all that, in a process of its own.
  after(1000, startIndex),

  // How the user talks and writes.
  after(180_000, refreshWeeklyVoice),
  after(240_000, refreshDailyPersona),
  startStyle,

  // Hotkeys, with `unlessWorkerMode`.
  unlessWorkerMode(startHotkeys),

  // Watches over the floating windows.
  startChromeWatches,
];
