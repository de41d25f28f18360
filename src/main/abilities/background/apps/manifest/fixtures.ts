// Runs the worked examples that every manifest must bring, through the very planner and proof check that the agent uses.
import {
  asRecord,
  asString,
  isOneOf,
  toText,
  type UnknownRecord,
} from '../../../../../shared/basics/records.ts';
import type { AppIntegration } from '../integration.ts';
import { checkProof, planOperation } from '../planning.ts';
import { readAppState } from '../state.ts';
import { listIn } from './operations.ts';

const OUTCOMES = ['proved', 'unproved', 'refused'] as const;
type Outcome = (typeof OUTCOMES)[number];

interface FixtureResult {
  operation: string;
  expect: Outcome;
  passed: boolean;
  detail: string;
}

function runFixture(integration: AppIntegration, fixture: UnknownRecord): FixtureResult {
  const { expect, before, after, because } = fixture;
  const operation = toText(fixture.operation) || '?';
  if (!isOneOf(expect, OUTCOMES)) {
    const detail = `a fixture expects "${toText(expect)}", which is not proved, unproved or refused`;
    return { operation, expect: 'proved', passed: false, detail };
  }
  const result = (passed: boolean, detail: string): FixtureResult => ({ operation, expect, passed, detail });
  const planned = planOperation(integration, operation, asRecord(fixture.args));
  if (!planned.ok) {
    return expect === 'refused'
      ? result(true, `refused as the fixture expected — ${planned.refused}`)
      : result(
          false,
          `the fixture was expected to ${expect} but the arguments were refused: ${planned.refused}`,
        );
  }
  if (expect === 'refused') {
    const reason = asString(because) && ` (${asString(because)})`;
    return result(
      false,
      `the fixture expected these arguments to be refused and they were accepted${reason}`,
    );
  }
  const { operation: wanted, args } = planned.plan;
  const { proved, why } = checkProof(
    wanted.proves,
    args,
    readAppState(before),
    after ? readAppState(after) : null,
  );
  if (proved === (expect === 'proved')) return result(true, why);
  const said = proved ? 'proved' : 'unproved';
  return result(false, `the fixture expected ${expect} and the verifier said ${said} — ${why}`);
}

export function runFixtures(integration: AppIntegration, manifest: UnknownRecord): FixtureResult[] {
  return listIn(manifest, 'fixtures').map((fixture) => runFixture(integration, asRecord(fixture)));
}
