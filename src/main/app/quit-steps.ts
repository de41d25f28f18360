// What stops, in order: one line each. All are started in one pass, and the process exits when they have ended or
// their grace is over. What saves the user's data comes first.
import { stopLearn } from '../assistant/learn/register.ts';
import { stopSkills } from '../abilities/skills/register.ts';
import { stopScheduler } from '../work/routines/register.ts';
import { stopWinContext } from '../core/win32/helper.ts';
import { stopHotkeys } from '../shell/hotkeys/register.ts';
import { stopMedia } from '../speech/quiet/register.ts';
import { stopNotes } from '../personal/notes/register.ts';
import { stopMeetings } from '../personal/meetings/register.ts';
import { stopIndex } from '../personal/index/register.ts';
import { stopStyle } from '../personal/style/register.ts';
import { stopBrowserBridge } from '../abilities/browser/register.ts';
import { stopConnections } from '../abilities/connections/register.ts';
import { stopJobs } from '../work/jobs/register.ts';
import { stopAccount } from '../core/account/register.ts';
import { flushDataNow } from '../core/store/data/data-file.ts';
import { finishLateWrites } from '../core/store/until-written.ts';
import { stopTelemetry } from '../core/telemetry/register.ts';
import { stopGrow } from '../assistant/grow/register.ts';
import { stopTeam } from '../assistant/team/register.ts';
import { stopTelegramAgent } from '../assistant/telegram/register.ts';
import { stopMcpServers } from '../abilities/mcp/register.ts';
import { stopBackgroundBrowser } from '../abilities/background/register.ts';
import { stopFeedback } from '../shell/feedback/register.ts';
import { stopDictationService } from '../dictation/register.ts';
import { stopLexicon } from '../language/lexicon/register.ts';
import { stopDocuments } from '../abilities/documents/register.ts';
import { stopWriting } from '../abilities/writing/register.ts';
import { stopCoding } from '../abilities/coding/register.ts';
import { stopDesktop } from '../abilities/desktop/register.ts';
import { stopOverlayBridge } from '../abilities/overlay/register.ts';
import { removeTrayIcon } from '../shell/menus/register.ts';
import { stopTranscription } from '../speech/transcription/register.ts';
import { shutdownVoice } from '../speech/synthesis/register.ts';
import { stopChromeWatches } from '../shell/panels/register.ts';
import { shutdownReading } from '../personal/reader/register.ts';
import { stopWakeWord } from '../speech/wake/register.ts';
import { stopUpdates } from '../shell/updates/register.ts';
import { stopMusic } from '../studio/music/register.ts';
import { stopVideo } from '../studio/video/register.ts';
import { shutdownLocalCorrect } from '../language/text/register.ts';
import { stopVideoProjects } from '../studio/video-projects/register.ts';
import { stopSound } from '../studio/sound/register.ts';
import { cancelDeferredSteps, orLog, type Step } from './steps.ts';

export const QUIT_STEPS: readonly Step[] = [
  cancelDeferredSteps,

  // The user's data.
  flushDataNow,
  finishLateWrites,
  stopIndex,
  stopCoding,
  orLog('the sound index could not be saved:', stopSound),
  stopGrow,
  stopTelegramAgent,
  stopTeam,
  orLog('the reading position could not be saved:', shutdownReading),

  // Telemetry.
  stopTelemetry,
  stopFeedback,

  // Paused media, then the hotkeys.
  // The Windows helper outlasts the media, which it has to resume, and an alarm, whose volume it has to put back.
  () => Promise.all([stopMedia(), stopNotes()]).finally(stopWinContext),
  stopHotkeys,
  stopDictationService,

  // Helpers, bridges and schedulers.
  stopLearn,
  stopMeetings,
  stopStyle,
  stopBrowserBridge,
  stopConnections,
  stopMcpServers,
  stopBackgroundBrowser,
  stopDesktop,
  stopOverlayBridge,
  stopScheduler,
  stopSkills,
  stopJobs,
  stopAccount,
  stopLexicon,
  stopUpdates,
  removeTrayIcon,
  stopChromeWatches,
  stopMusic,
  stopVideo,

  // Engines, with `orLog`: the recogniser, the grammar checker, the wake word.
  orLog('the local recogniser would not stop:', stopTranscription),
  shutdownLocalCorrect,
  orLog('the wake word detector would not stop:', stopWakeWord),
  orLog('the voice would not stop:', shutdownVoice),
  stopDocuments,
  stopWriting,

  // Exports take their unfinished files with them.
  stopVideoProjects,
];
