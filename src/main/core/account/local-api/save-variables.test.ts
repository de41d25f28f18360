import { parseEnv } from 'node:util';
import { expect, test } from 'vitest';
import { withVariables } from './save-variables.ts';

const KEPT = '# Mine\nexport DORVANE_LLM_URL = old # note\r\nDORVANE_ASR_KEY="a b"\nOTHER=1';

test.each(['http://a.test/v1', 'with space', "it's # `odd`", '$& $1', ''])('writes %j', (value) => {
  const text = withVariables(KEPT, { DORVANE_LLM_URL: value, DORVANE_LLM_MODEL: value });
  expect(parseEnv(text)).toMatchObject({ DORVANE_LLM_URL: value, DORVANE_LLM_MODEL: value, OTHER: '1' });
  expect(text).toContain('# Mine\n');
  expect(text).toContain('DORVANE_ASR_KEY="a b"\n');
});

test.each([`'\`"`, 'a\nDORVANE_LLM_URL=b'])('changes nothing when %j would damage the file', (value) => {
  const change = () => withVariables(KEPT, { DORVANE_LLM_KEY: value });
  try {
    expect(parseEnv(change())).toEqual({ ...parseEnv(KEPT), DORVANE_LLM_KEY: value });
  } catch (error) {
    expect(String(error)).toContain('Open the data folder');
  }
});
