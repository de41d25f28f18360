// The procedure library, the user's own skills, and what runs have taught. See docs/abilities/skills.md.
import { platform } from '../../../platform/current.ts';
import { taskTags } from '../../../shared/agent/skills/stack-tags.ts';
import { combinedUndo, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { MINUTE_MS, SECOND_MS } from '../../../shared/basics/time.ts';
import { learningLink, skillsLink } from '../../agent/loop/links.ts';
import { afterBatch, briefingSteps, earlySetUp, finishSteps } from '../../agent/loop/slots.ts';
import { afterRun } from '../../agent/runs/slots.ts';
import { registerTools } from '../../agent/tools/registry.ts';
import { skillsForExport } from '../../core/account/slots.ts';
import { onRunUploaded } from '../../core/telemetry/outbox/run-queue.ts';
import { wordedBy } from '../../core/store/interface-words.ts';
import { registerSkillHandlers } from './handlers.ts';
import { addConclusion, noteConclusionUsed, recallConclusion } from './learning/conclusions.ts';
import { reportPatch, requestPatch } from './learning/heal.ts';
import { forgetLearnedFile } from './learning/learned-file.ts';
import { problemWords } from './learning/problems.ts';
import { shareable } from './learning/shareable.ts';
import { flushSkillQueue, watchSkillStatus } from './own/review.ts';
import { forgetUserSkills, userSkills } from './own/user-skills.ts';
import { primeRecipeBook } from './recipes/book.ts';
import { keepRecipe, learnFromEndedRun } from './run/after-run.ts';
import { briefRecipes, briefUserSkills, knownFix } from './run/during-run.ts';
import { briefHints } from './run/hints.ts';
import { noteHowTo } from './run/looked-up.ts';
import { skillHints } from './tags/skill-hints.ts';
import { tagsOfTask } from './tags/task-tags.ts';
import { skillToolSpecs } from './tools.ts';
import { skillsWorker } from './worker.ts';

const FIRST_FLUSH_MS = 30 * SECOND_MS;
const PRIME_AFTER_MS = 4 * SECOND_MS;
const PRIME_AGAIN_MS = 30 * MINUTE_MS;

/** Gives its own undo, for a process that outlives the program. */
export function registerSkills(): Unsubscribe {
  const undos = [
    forgetLearnedFile,
    forgetUserSkills,
    ...registerSkillHandlers(),
    registerTools(skillToolSpecs),
    skillsForExport.fill(userSkills.list),
    taskTags.fill(tagsOfTask),
    skillsLink.fill({ skillHints: (task) => skillHints(task) }),
    learningLink.fill({
      problemWords,
      shareable,
      recallConclusion,
      noteConclusionUsed,
      addConclusion,
      requestPatch,
      reportPatch,
    }),
    earlySetUp.fill('recipes', briefRecipes),
    briefingSteps.fill('skillHints', briefHints),
    briefingSteps.fill('userSkills', briefUserSkills),
    afterBatch.fill('knownFix', knownFix),
    finishSteps.fill('howTo', noteHowTo),
    afterRun.fill('recipe', keepRecipe),
    afterRun.fill('learning', learnFromEndedRun),
  ];
  return combinedUndo(undos);
}

const inWords = wordedBy({
  'Your skill was added': 'أُضيفت مهارتك',
  '{n} of your skills were added': 'المهارات المضافة من مهاراتك: {n}',
  'Dorvane now uses it for everyone, whenever a task fits.': 'صار Dorvane يستخدمها للجميع كلما ناسبت المهمة.',
});

function tellOfAdded(count: number): void {
  const { notifications } = platform();
  if (!notifications.isSupported()) return;
  notifications.show({
    title:
      count === 1 ? inWords('Your skill was added') : inWords('{n} of your skills were added', { n: count }),
    body: inWords('Dorvane now uses it for everyone, whenever a task fits.'),
  });
}

let stop: Unsubscribe | undefined;

export function startSkills(): void {
  // A first request should not have to wait for the files.
  void userSkills.list();
  const flush = setTimeout(() => void flushSkillQueue().catch(() => {}), FIRST_FLUSH_MS).unref();
  const prime = setTimeout(() => void primeRecipeBook(), PRIME_AFTER_MS).unref();
  let primedAt = Date.now();
  onRunUploaded(() => {
    if (Date.now() - primedAt < PRIME_AGAIN_MS) return;
    primedAt = Date.now();
    void primeRecipeBook();
  });
  const unwatch = watchSkillStatus(tellOfAdded);
  stop = () => {
    clearTimeout(flush);
    clearTimeout(prime);
    onRunUploaded(undefined);
    unwatch();
  };
}

export function stopSkills(): void {
  stop?.();
  stop = undefined;
  skillsWorker.stop();
}
