// Reaching the frame of a tab that holds its video, with the media script running.
import type { MediaActions, MediaAnswer } from '../../media/main.ts';
import { type Tab, tabFor } from '../tabs.ts';

type Action = keyof MediaActions;
type Result<Name extends Action> = Awaited<ReturnType<MediaActions[Name]>>;

function run<Name extends Action>(target: chrome.scripting.InjectionTarget, action: Name, argument: unknown) {
  return chrome.scripting.executeScript<[string, unknown], Promise<MediaAnswer<Result<Name>>> | undefined>({
    target,
    injectImmediately: true,
    // This function is sent to the frame as text.
    func: (...call: unknown[]) =>
      globalThis.dorvaneMedia && Reflect.apply(globalThis.dorvaneMedia, undefined, call),
    args: [action, argument ?? null],
  });
}

export class MediaPage {
  readonly tab: Tab;
  /** Where the largest video is. */
  readonly #frameId: number;

  private constructor(tab: Tab, frameId: number) {
    this.tab = tab;
    this.#frameId = frameId;
  }

  static async of(tabId: number): Promise<MediaPage> {
    const tab = await tabFor({ tabId });
    const target = { tabId: tab.id, allFrames: true };
    await chrome.scripting.executeScript({ target, injectImmediately: true, files: ['media.js'] });
    const weights = (await run(target, 'weigh', null)).map(({ frameId, result }) => ({
      frameId,
      weight: result?.value ?? 0,
    }));
    const [best] = weights.toSorted((one, other) => other.weight - one.weight || one.frameId - other.frameId);
    return new MediaPage(tab, best?.frameId ?? 0);
  }

  /** Whether the video is in the page itself. */
  get isTop(): boolean {
    return this.#frameId === 0;
  }

  ask<Name extends Action>(action: Name, ...argument: Parameters<MediaActions[Name]>): Promise<Result<Name>> {
    return this.#ask(this.#frameId, action, argument[0]);
  }

  /** In the page itself, also when its video is in a frame. */
  askTop<Name extends Action>(
    action: Name,
    ...argument: Parameters<MediaActions[Name]>
  ): Promise<Result<Name>> {
    return this.#ask(0, action, argument[0]);
  }

  async #ask<Name extends Action>(frameId: number, action: Name, argument: unknown): Promise<Result<Name>> {
    const [answer] = await run({ tabId: this.tab.id, frameIds: [frameId] }, action, argument);
    if (!answer?.result) throw new Error('the page went away before it answered');
    if (answer.result.error !== undefined) throw new Error(answer.result.error);
    return answer.result.value;
  }
}
