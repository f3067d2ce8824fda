import { type ReactNode, useState } from 'react';
import type { Navigator } from '#/core/types/Navigator';

export const MAX_NAME_LENGTH = 60;
/** The service's limit. The automatic name of a remix can exceed `MAX_NAME_LENGTH`. */
export const MAX_STORED_NAME_LENGTH = 200;
/** @public */
export const NO_NAME_ERROR = 'A name must be given';
/** @public */
export const UPDATE_ERROR = 'Error updating name';

export interface NameField {
  name: string;
  error: string | null;
  onChangeName(name: string): void;
  submitName(): Promise<void>;
}

interface Props {
  defaultName?: string | null;
  /** Kept in the screen's props, where it outlives a notification that covers the screen. */
  typedName: string | undefined;
  navigator: Pick<Navigator<{ typedName?: string }>, 'setScreenProps'>;
  setName(name: string): unknown;
  children(field: NameField): ReactNode;
}

/** The field for a name, which is submitted trimmed. */
export function NameSpaceController({ defaultName, typedName, navigator, setName, children }: Props) {
  const name = typedName ?? defaultName ?? '';
  const [error, setError] = useState<string | null>(null);
  return children({
    name,
    error,
    onChangeName(text) {
      navigator.setScreenProps({ typedName: text });
      setError(null);
    },
    async submitName() {
      const trimmed = name.trim();
      setError(trimmed ? null : NO_NAME_ERROR);
      if (!trimmed) return;
      try {
        await setName(trimmed);
      } catch {
        setError(UPDATE_ERROR);
      }
    },
  });
}
