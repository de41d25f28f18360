// What there is to say of something, on one line in the page's direction, with each part read in its own.
import { Fragment } from 'react';

export type Fact = string | false | null | undefined;

export function Facts({ of: facts }: { of: readonly Fact[] }) {
  return facts.filter(Boolean).map((fact, index) => (
    // The parts of a line keep their places.
    <Fragment key={index}>
      {index > 0 && ' · '}
      <bdi>{fact}</bdi>
    </Fragment>
  ));
}
