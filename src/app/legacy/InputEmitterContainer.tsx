import { type ReactNode, useState } from 'react';
import { InputEmitter } from '#/runtime';
import { EmitterContext } from './EmitterContext';

/** Gives everything below it one emitter of its own. */
export function InputEmitterContainer({ children }: { children?: ReactNode }) {
  const [emitter] = useState(() => new InputEmitter());
  return <EmitterContext value={emitter}>{children}</EmitterContext>;
}
