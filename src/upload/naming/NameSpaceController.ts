import { type ReactNode, useState } from 'react';

export const MAX_NAME_LENGTH = 60;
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
  setName(name: string): unknown;
  children(field: NameField): ReactNode;
}

/** Holds the name that is being typed, and submits it trimmed. */
export function NameSpaceController({ defaultName, setName, children }: Props) {
  const [typed, setTyped] = useState<string>();
  const name = typed ?? defaultName ?? '';
  const [error, setError] = useState<string | null>(null);
  return children({
    name,
    error,
    onChangeName(text) {
      setTyped(text);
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
