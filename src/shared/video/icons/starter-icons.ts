// Nothing calls it yet: icons that suit most points. The prompt "video-core" names them to the model, which would
// otherwise make names up, and a test holds it to them.
import { splitWords } from '../../text/strings.ts';

/** @public Nothing calls it yet */
export const STARTER_ICONS: readonly string[] = splitWords(`
  trending-up trending-down bar-chart-3 line-chart pie-chart target rocket zap shield-check lock users user building-2
  factory store shopping-cart package truck globe map-pin clock calendar dollar-sign wallet credit-card piggy-bank
  briefcase lightbulb brain cpu cloud database code layers puzzle link repeat refresh-cw check-circle-2 x-circle
  alert-triangle star award crown heart smile message-circle mail phone video camera play-circle search filter settings
  wrench leaf sun flame droplet circle`);
