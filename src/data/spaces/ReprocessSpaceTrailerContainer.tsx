import type { ReactNode } from 'react';
import { type ChangeResult, useChange } from '../client/useChange';
import { ReprocessSpaceTrailer } from '../documents/spaces';

interface Props {
  children: (args: {
    loading: boolean;
    error: Error | undefined;
    reprocessSpaceTrailer: (variables: { id: string }) => ChangeResult<{ reprocessSpaceTrailer: unknown }>;
  }) => ReactNode;
}

/** Has the trailer of a space rendered again. */
export function ReprocessSpaceTrailerContainer({ children }: Props): ReactNode {
  const { send, loading, error } = useChange(ReprocessSpaceTrailer);
  return children({ loading, error, reprocessSpaceTrailer: (variables) => send({ variables }) });
}
