// Fills in the vowel marks of an Arabic text. Without the model, the text is read as it is written.
import { InferenceSession, Tensor } from 'onnxruntime-node';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { applyTashkeel, tashkeelInput } from './tashkeel.ts';

const sessions = new Map<string, Promise<InferenceSession>>();

function sessionFor(model: string): Promise<InferenceSession> {
  const open = sessions.get(model) ?? InferenceSession.create(model, { logSeverityLevel: 3 });
  sessions.set(model, open);
  open.catch(() => sessions.delete(model));
  return open;
}

export async function diacritise(
  text: string,
  model: string,
  warn: (warning: string) => void,
): Promise<string> {
  const input = tashkeelInput(text);
  if (!input) return text;
  try {
    const session = await sessionFor(model);
    const tensor = (values: readonly number[], shape: number[]) =>
      new Tensor('int64', BigInt64Array.from(values, BigInt), shape);
    const { length } = input.ids;
    const { predictions } = await session.run({
      char_inputs: tensor(input.ids, [1, length]),
      diac_inputs: tensor(input.hints, [1, length]),
      input_lengths: tensor([length], [1]),
    });
    if (!predictions) throw new Error('the model gave no predictions');
    return applyTashkeel(
      input,
      Array.from<number | bigint, number>(predictions.data as BigInt64Array, Number),
    );
  } catch (error) {
    warn(`Arabic diacritics were skipped: ${errorMessage(error)}`);
    return text;
  }
}
