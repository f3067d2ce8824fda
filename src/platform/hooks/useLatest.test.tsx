import { act, render } from '@testing-library/react';
import { memo, type RefObject, Suspense, startTransition, use, useLayoutEffect } from 'react';
import { expect, test } from 'vitest';
import { useLatest } from './useLatest';

interface Props {
  value: number;
  isLoading?: boolean;
  onEffect: (latest: Readonly<RefObject<number>>) => void;
}

const never = new Promise(() => {});
const Loading = () => use(never) as null;

function Child({ latest, onEffect }: Pick<Props, 'onEffect'> & { latest: Readonly<RefObject<number>> }) {
  useLayoutEffect(() => onEffect(latest));
  return null;
}

const Parent = memo(function Parent({ value, isLoading, onEffect }: Props) {
  const latest = useLatest(value);
  return isLoading ? <Loading /> : <Child latest={latest} onEffect={onEffect} />;
});

const Page = (props: Props) => (
  <Suspense>
    <Parent {...props} />
  </Suspense>
);

test('the ref has the value of the last committed render, in time for the effects of children', async () => {
  const seen: number[] = [];
  let ref: Readonly<RefObject<number>> | undefined;
  const onEffect: Props['onEffect'] = (latest) => {
    ref = latest;
    seen.push(latest.current);
  };
  const view = render(<Page value={1} onEffect={onEffect} />);
  view.rerender(<Page value={2} onEffect={onEffect} />);
  expect(seen).toEqual([1, 2]);
  // This render suspends, so the page keeps what it shows.
  await act(async () =>
    startTransition(() => view.rerender(<Page value={3} isLoading onEffect={onEffect} />)),
  );
  expect(ref?.current).toBe(2);
});
