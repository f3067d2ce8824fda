import type { ReactNode } from 'react';

/** Wraps a data hook in a component that takes its options as props and passes its result to a child function. */
export function containerOf<Result, Options extends object = object>(useData: (options: Options) => Result) {
  // biome-ignore lint/correctness/noComponentHookFactories: called once per container, at module level
  return function Container(props: Options & { children: (result: Result) => ReactNode }): ReactNode {
    const { children, ...options } = props;
    return children(useData(options as Options));
  };
}
