// The procedure library, the user's own skills, and what runs have taught. See docs/abilities/skills.md.
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import { taskTags } from '../../../shared/agent/skills/stack-tags.ts';
import { learningLink, skillsLink } from '../../agent/loop/links.ts';
import { briefingSteps } from '../../agent/loop/slots.ts';
import { skillsHaveBeenServed } from '../../agent/model/wire/answer.ts';
import { addConclusion, noteConclusionUsed, recallConclusion } from './learning/conclusions.ts';
import { reportPatch, requestPatch } from './learning/heal.ts';
import { forgetLearnedFile } from './learning/learned-file.ts';
import { forgetLessons, noteResearch } from './learning/lessons.ts';
import { problemWords } from './learning/problems.ts';
import { shareable } from './learning/shareable.ts';
import { briefHints } from './run/hints.ts';
import { skillHints } from './tags/skill-hints.ts';
import { tagsOfTask } from './tags/task-tags.ts';

/** Gives its own undo, for a process that outlives the program. */
export function registerSkills(): Unsubscribe {
  const undos = [
    forgetLessons,
    forgetLearnedFile,
    taskTags.fill(tagsOfTask),
    skillsLink.fill({ skillHints: (task) => skillHints(task), skillsHaveBeenServed, noteResearch }),
    learningLink.fill({
      problemWords,
      shareable,
      recallConclusion,
      noteConclusionUsed,
      addConclusion,
      requestPatch,
      reportPatch,
    }),
    briefingSteps.fill('skillHints', briefHints),
  ];
  return () => {
    for (const undo of undos) undo();
  };
}
