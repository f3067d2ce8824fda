import type { ReactNode } from 'react';
import { useTypedMutation } from '../client/useTypedMutation';
import { ReprocessSpaceTrailer } from '../documents/spaces';

/** Asks the service to render the trailer of a space again. */
export function useReprocessSpaceTrailer() {
  const { send, loading, error } = useTypedMutation(ReprocessSpaceTrailer);
  return { loading, error, reprocessSpaceTrailer: (variables: { id: string }) => send({ variables }) };
}

interface Props {
  children: (result: ReturnType<typeof useReprocessSpaceTrailer>) => ReactNode;
}

export function ReprocessSpaceTrailerContainer({ children }: Props): ReactNode {
  return children(useReprocessSpaceTrailer());
}
