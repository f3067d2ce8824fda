import { createContext } from 'react';
import type { InputEmitter } from '#/runtime';

/** What a screen and the layer or page inside it tell each other. Null where no screen has set it up. */
export const EmitterContext = createContext<InputEmitter | null>(null);
