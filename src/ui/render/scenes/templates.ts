// Every scene template by its id.
import type { TemplateId } from '../../../shared/video/scenes/templates.ts';
import { hookHeadline } from './opening/hook-headline.ts';
import { hookNumber } from './opening/hook-number.ts';
import { spotlight } from './opening/spotlight.ts';
import { titleCard } from './opening/title-card.ts';
import type { SceneTemplate } from './template.ts';

export const sceneTemplates: Partial<Record<TemplateId, SceneTemplate>> = {
  hook_headline: hookHeadline,
  hook_number: hookNumber,
  title_card: titleCard,
  spotlight,
};
