// Holds a storyboard to its facts and to the rules of a good video, and repairs what it can.
import { toText } from '../../../../shared/basics/records.ts';
import type { Fact } from '../../../../shared/video/fact.ts';
import { resolveIconName } from '../../../../shared/video/icons/icon-names.ts';
import { TEMPLATE_DEFS, type TemplateId } from '../../../../shared/video/scenes/templates.ts';
import type { Storyboard, StoryboardScene } from '../../../../shared/video/storyboard.ts';
import { isRtlLang } from '../../../../shared/language/direction.ts';
import { cut } from '../facts/one-line.ts';
import type { CheckNumber, Issue } from '../storyboard/issue.ts';
import { leaves, setAt } from '../storyboard/leaves.ts';
import { UNTITLED } from '../storyboard/schema.ts';
import { convertScene, swapToSibling } from '../storyboard/convert-scene.ts';
import { repairNumbers } from './repair-numbers.ts';
import { type ExtraNumbers, extraNumbersFor, traceNumbers } from './trace-numbers.ts';
import { bannedPatterns, wordingFaults, type RewriteRequest } from './wording.ts';

const NEEDS_NO_FACT: ReadonlySet<TemplateId> = new Set([
  'title_card',
  'figure',
  'cta_outro',
  'hook_headline',
  'image_focus',
  'clip',
]);
/** Several in a row are what a portrait of several things looks like, and the user's own pictures are not left out. */
const MAY_REPEAT: ReadonlySet<TemplateId> = new Set(['figure', 'spotlight', 'image_focus', 'clip']);
/** What a call to action follows: the sentence to remember, or what the user wanted to show. */
const leadsToEnding = ({ t, slots }: StoryboardScene) =>
  TEMPLATE_DEFS[t].payoff === true || t === 'clip' || slots.image !== undefined;
const textsOf = (scene: StoryboardScene) =>
  leaves(scene).flatMap(({ spec, value }) => (spec.kind === 'text' ? [String(value)] : []));
/** Another template may have less room, or none for who said it. */
function saysAllOf(scene: StoryboardScene, other: StoryboardScene): boolean {
  const said = textsOf(other).join('\n');
  return textsOf(scene).every((text) => said.includes(text));
}
const opensWithMedia = (scene: StoryboardScene) =>
  !TEMPLATE_DEFS[scene.t].cta && leaves(scene).some(({ spec }) => spec.kind === 'asset');
const HAS_NUMBER = /\p{Nd}{3}/u;
const PAYOFF_MAX = 70;

export interface ValidatorOptions {
  /** The user's words, whose numbers may be shown. */
  request?: string;
  /** The brand kit's words to avoid. */
  banned?: readonly string[];
}

export interface ValidatorResult {
  storyboard: Storyboard;
  issues: Issue[];
  rewrites: RewriteRequest[];
}

/** One pass over a copy of the storyboard. Each check changes the copy and says what it did. */
class Validation {
  readonly storyboard: Storyboard;
  readonly issues: Issue[] = [];
  readonly rewrites: RewriteRequest[] = [];
  readonly #facts: readonly Fact[];
  readonly #request: string;
  /** The numbers that every scene may show. */
  readonly #extra: ExtraNumbers;

  constructor(given: Storyboard, facts: readonly Fact[], request = '') {
    this.storyboard = structuredClone(given);
    this.#facts = facts;
    this.#request = request;
    this.#extra = extraNumbersFor(this.storyboard, request);
  }

  get #scenes(): StoryboardScene[] {
    return this.storyboard.scenes;
  }

  #note(check: CheckNumber, message: string, { sceneId, fixed = true }: Partial<Issue> = {}): void {
    this.issues.push({ check, message, fixed, ...(sceneId !== undefined && { sceneId }) });
  }

  #isTraced(scene: StoryboardScene): boolean {
    return traceNumbers(scene, this.#facts, this.#extra).length === 0;
  }

  #freeId(wanted: string): string {
    let id = wanted;
    for (let count = 2; this.#scenes.some((scene) => scene.id === id); count++) id = `${wanted}${count}`;
    return id;
  }

  dropUnknownCitations(): void {
    const known = new Set(this.#facts.map(({ id }) => id));
    for (const scene of this.#scenes) {
      const unknown = scene.src.filter((id) => !known.has(id));
      if (unknown.length === 0) continue;
      scene.src = scene.src.filter((id) => known.has(id));
      this.#note(3, `dropped unknown fact ids ${unknown.join(', ')}`, { sceneId: scene.id });
    }
  }

  traceNumbers(): void {
    this.storyboard.scenes = this.#scenes.flatMap((given) => {
      const { scene, notes } = repairNumbers(given, this.#facts, this.#extra);
      for (const note of notes) this.#note(2, note, { sceneId: given.id });
      return scene ?? [];
    });
  }

  noteUncited(): void {
    for (const { id, t, src } of this.#scenes)
      if (src.length === 0 && !NEEDS_NO_FACT.has(t))
        this.#note(3, 'scene cites no fact', { sceneId: id, fixed: false });
  }

  openWithHook(): void {
    const first = this.#scenes[0];
    if (!first) return;
    const hasHook = this.#scenes.some(({ t }) => TEMPLATE_DEFS[t].hook);
    // Nothing is put before the user's own clip or picture, a countdown, or a card that shows the title already.
    const isOpen = opensWithMedia(first) || first.t === 'figure' || first.t === 'title_card';
    if (!hasHook && !isOpen) this.#openWithTitle(first);
    const opening = this.#scenes[0];
    if (!opening || opening.p === 1) return;
    opening.p = 1;
    this.#note(7, 'hook promoted to p1', { sceneId: opening.id });
  }

  #openWithTitle(first: StoryboardScene): void {
    const { title, only_words } = this.storyboard.meta;
    const id = this.#freeId('hook');
    const card: StoryboardScene = { id, t: 'title_card', p: 1, slots: { title }, src: [...first.src] };
    const hook = title === UNTITLED || only_words ? null : convertScene(card, 'hook_headline');
    if (!hook || !this.#isTraced(hook)) {
      this.#note(7, 'no hook and no usable title', { fixed: false });
      return;
    }
    this.#scenes.unshift(hook);
    this.#note(7, 'no hook: opened with the title as a hook', { sceneId: id });
  }

  closeWithCallToAction(): void {
    const { only_words } = this.storyboard.meta;
    const cta = this.#scenes.at(-1);
    if (!cta || !TEMPLATE_DEFS[cta.t].cta) return;
    const before = this.#scenes.slice(0, -1);
    // Without a button nobody is called to anything: it only closes the video. A telephone number is what it is for.
    const button = toText(cta.slots.button);
    if (only_words || before.some(leadsToEnding) || !button || HAS_NUMBER.test(button)) return;

    // "Change first to last row: -2.4%" is no sentence to remember.
    const tagged = (tag: string) =>
      this.#facts.findLast(({ tags }) => tags?.includes(tag) && !tags.includes('computed'));
    const fact = tagged('common_thread') ?? tagged('summary');
    if (!fact) return;
    const id = this.#freeId('payoff');
    const slots = { statement: cut(fact.text, PAYOFF_MAX) };
    this.storyboard.scenes = [...before, { id, t: 'insight', p: 1, slots, src: [fact.id] }, cta];
    this.#note(8, `no payoff: added one from ${fact.id}`, { sceneId: id });
  }

  keepPayoffs(): void {
    for (const scene of this.#scenes) if (TEMPLATE_DEFS[scene.t].payoff) scene.p = 1;
  }

  breakRepetition(): void {
    for (const [index, scene] of this.#scenes.entries()) {
      const neighbours = [this.#scenes[index - 1], this.#scenes[index + 1]];
      // A row of large icons is a picture story, and a plan that names a scene's look wants it so.
      const mayRepeat =
        MAY_REPEAT.has(scene.t) || scene.slots.icon !== undefined || scene.variant || scene.ground;
      if (mayRepeat || neighbours.some((neighbour) => neighbour?.t !== scene.t)) continue;
      const other = swapToSibling(scene, { exclude: scene.t });
      const fits = other !== null && saysAllOf(scene, other) && this.#isTraced(other);
      if (fits) this.#scenes[index] = other;
      const message = fits
        ? `three ${scene.t} in a row: middle one is now ${other.t}`
        : `three ${scene.t} in a row and no sibling fits`;
      this.#note(6, message, { sceneId: scene.id, fixed: fits });
    }
  }

  readTexts(banned: readonly string[]): void {
    const patterns = bannedPatterns(banned);
    // What a table calls its rows is the user's own too.
    const given = [this.#request, ...this.#facts.map(({ entity }) => entity)].join('\n');
    for (const [index, scene] of this.#scenes.entries()) {
      for (const request of wordingFaults(scene, patterns, {
        isFirst: index === 0,
        request: given,
      })) {
        const { key, why, text, max } = request;
        this.rewrites.push(request);
        this.#note(4, `${key}: ${why} (${text.length}/${max})`, { sceneId: scene.id, fixed: false });
      }
    }
  }

  nameIcons(): void {
    for (const scene of this.#scenes) {
      for (const { path, spec, value } of leaves(scene)) {
        if (spec.kind !== 'icon' || typeof value !== 'string') continue;
        const name = resolveIconName(value);
        // One that stands for the whole scene would say nothing as a circle.
        const other = path.length > 1 ? 'circle' : undefined;
        if (!name) this.#note(11, `unknown icon "${value}" → ${other ?? 'none'}`, { sceneId: scene.id });
        setAt(scene.slots, path, name ?? other);
      }
    }
  }

  setDirection(): void {
    const { meta } = this.storyboard;
    const dir = isRtlLang(meta.lang) ? 'rtl' : 'ltr';
    if (meta.dir === dir) return;
    meta.dir = dir;
    this.#note(12, `dir set to ${dir} for ${meta.lang}`);
  }
}

/** The storyboard that is passed in stays as it was. */
export function runValidators(
  storyboard: Storyboard,
  facts: readonly Fact[],
  { request, banned = [] }: ValidatorOptions = {},
): ValidatorResult {
  const validation = new Validation(storyboard, facts, request);
  validation.dropUnknownCitations();
  validation.traceNumbers();
  validation.noteUncited();
  validation.openWithHook();
  validation.closeWithCallToAction();
  validation.keepPayoffs();
  validation.breakRepetition();
  validation.readTexts(banned);
  validation.nameIcons();
  validation.setDirection();
  return { storyboard: validation.storyboard, issues: validation.issues, rewrites: validation.rewrites };
}
