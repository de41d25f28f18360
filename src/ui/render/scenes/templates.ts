// Every scene template by its id.
import type { TemplateId } from '../../../shared/video/scenes/templates.ts';
import { barChart } from './charts/bar-chart.ts';
import { pairedBars } from './charts/paired-bars.ts';
import { lineChart } from './charts/line-chart.ts';
import { rankingLadder } from './charts/ranking-ladder.ts';
import { ctaOutro } from './closing/cta-outro.ts';
import { endCard } from './closing/end-card.ts';
import { chipRow } from './lists/chip-row.ts';
import { compareSplit } from './lists/compare-split.ts';
import { bullets, indexList } from './lists/points.ts';
import { clip } from './media/clip.ts';
import { imageFocus } from './media/image-focus.ts';
import { productHero } from './media/product-hero.ts';
import { figure } from './numbers/figure.ts';
import { stat } from './numbers/stat.ts';
import { statTrio } from './numbers/stat-trio.ts';
import { hookHeadline } from './opening/hook-headline.ts';
import { hookNumber } from './opening/hook-number.ts';
import { spotlight } from './opening/spotlight.ts';
import { titleCard } from './opening/title-card.ts';
import { callout } from './overlays/callout.ts';
import { caption } from './overlays/caption.ts';
import { logoOverlay } from './overlays/logo-overlay.ts';
import { lowerThird } from './overlays/lower-third.ts';
import { progressBar } from './overlays/progress-bar.ts';
import { statCallout } from './overlays/stat-callout.ts';
import { titleOverlay } from './overlays/title-overlay.ts';
import { insight } from './statements/insight.ts';
import { problemStack } from './statements/problem-stack.ts';
import { quote } from './statements/quote.ts';
import { gridWall } from './structure/grid-wall.ts';
import { hubSpokes } from './structure/hub-spokes.ts';
import { processSteps } from './structure/process-steps.ts';
import { timeline } from './structure/timeline.ts';
import type { SceneTemplate } from './template.ts';

export const sceneTemplates: Readonly<Record<TemplateId, SceneTemplate>> = {
  hook_headline: hookHeadline,
  hook_number: hookNumber,
  title_card: titleCard,
  spotlight,
  stat,
  figure,
  stat_trio: statTrio,
  chip_row: chipRow,
  index_list: indexList,
  compare_split: compareSplit,
  ranking_ladder: rankingLadder,
  bar_chart: barChart,
  paired_bars: pairedBars,
  line_chart: lineChart,
  process_steps: processSteps,
  hub_spokes: hubSpokes,
  grid_wall: gridWall,
  timeline,
  problem_stack: problemStack,
  quote,
  insight,
  cta_outro: ctaOutro,
  bullets,
  image_focus: imageFocus,
  clip,
  product_hero: productHero,
  lower_third: lowerThird,
  caption,
  title_overlay: titleOverlay,
  stat_callout: statCallout,
  callout,
  progress_bar: progressBar,
  end_card: endCard,
  logo: logoOverlay,
};
