/*
 * Holds an emitter in state, so that re-renders of the container keep the same instance for its
 * consumers.
 */
import { type ReactNode, useState } from 'react';
import { InputEmitter } from '#/runtime';
import { EmitterContext } from './EmitterContext';

/** Provides a new emitter to its children. */
export function InputEmitterContainer({ children }: { children?: ReactNode }) {
  const [emitter] = useState(() => new InputEmitter());
  return <EmitterContext value={emitter}>{children}</EmitterContext>;
}
