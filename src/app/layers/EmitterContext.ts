import { createContext } from 'react';
import type { InputEmitter } from '#/runtime';

/** The emitter shared by a screen and its layer or page. Null without a provider. */
export const EmitterContext = createContext<InputEmitter | null>(null);
