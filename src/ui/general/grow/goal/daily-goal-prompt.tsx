// Asks for a daily goal, once, after the welcome and the question about the tour.
import { useState } from 'react';
import { DEFAULT_GOAL, type GoalId, GOALS } from '../../../../shared/grow/play/goals.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { Button } from '../../../kit/controls/button.tsx';
import { useTranslate } from '../../../kit/language/language-provider.tsx';
import { Modal } from '../../../kit/layout/modal.tsx';
import { Muted } from '../../../kit/layout/page.tsx';
import { Stack } from '../../../kit/layout/stack.tsx';
import { useVisit } from '../../../kit/data/use-visit.ts';
import { useGrowSnapshot } from '../../../kit/data/use-grow-snapshot.ts';
import { useSettings } from '../../../kit/data/use-settings.ts';
import type { PageProps } from '../../../shell/page-props.ts';
import { firstWord } from '../../../shell/route.ts';
import { GoalOptions } from './goal-options.tsx';

export function DailyGoalPrompt({ route }: Pick<PageProps, 'route'>) {
  const t = useTranslate();
  const { settings } = useSettings();
  const [snapshot, setSnapshot] = useGrowSnapshot();
  const [choice, setChoice] = useState(DEFAULT_GOAL);
  const [isAnswered, setAnswered] = useState(false);

  const isWanted = settings.tour !== undefined && snapshot?.askGoal === true && !isAnswered;
  const isOpen = useVisit(firstWord(route) === 'home', isWanted);

  function answer(goal: GoalId | null) {
    setAnswered(true);
    dorvane.grow.setGoal(goal).then(setSnapshot, () => {});
  }

  const buttons = (
    <>
      <Button variant="ghost" onClick={() => answer(null)}>
        {t('Not now')}
      </Button>
      <Button variant="primary" onClick={() => answer(choice)}>
        {t('Set goal')}
      </Button>
    </>
  );
  return (
    <Modal
      open={isOpen}
      title={t('Pick a daily goal')}
      footer={buttons}
      // Whoever only closes it has chosen nothing, and is asked on a later visit.
      onClose={() => setAnswered(true)}
      showClose={false}
      closeOnOverlayClick={false}
    >
      <Stack gap={4}>
        <Muted>
          {t(
            'Dictating and finished tasks earn XP. Reach the daily goal and a chest opens. “Not now” makes it {n} XP, and you can change it any time.',
            { n: GOALS[DEFAULT_GOAL] },
          )}
        </Muted>
        <GoalOptions value={choice} onChoose={setChoice} />
      </Stack>
    </Modal>
  );
}
