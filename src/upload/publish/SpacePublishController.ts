import { type ReactNode, useState } from 'react';

interface Props {
  published: boolean;
  publishFlow: boolean;
  children(state: { readyToShare: boolean; onSpacePublish(leave: () => void): void }): ReactNode;
}

/** Holds the success state of the publish screen. Only the publish flow goes on to sharing. */
export function SpacePublishController({ published, publishFlow, children }: Props) {
  const [readyToShare, setReadyToShare] = useState(false);
  if (published && publishFlow && !readyToShare) setReadyToShare(true);
  return children({
    readyToShare,
    onSpacePublish: (leave) => (publishFlow ? setReadyToShare(true) : leave()),
  });
}
