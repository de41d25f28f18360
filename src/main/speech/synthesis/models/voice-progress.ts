// What the user is told while a voice is fetched or loaded.
import { Emitter } from '../../../../shared/basics/emitter.ts';
import { type Sayable } from '../../../../shared/language/said.ts';

const progress = new Emitter<[text: Sayable]>();

export const onVoiceProgress = progress.on;
export const reportVoiceProgress = progress.emit.bind(progress);
