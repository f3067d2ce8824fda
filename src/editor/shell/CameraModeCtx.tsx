import { createContext, type ReactNode, useMemo } from 'react';

/** `Fly` looks around from the eye; `Inspector` orbits a target. */
export const CameraModes = { Fly: 'Fly', Inspector: 'Inspector' } as const;
type CameraMode = keyof typeof CameraModes;

interface CameraModeValue {
  mode: CameraMode;
  /** Whether the view has camera modes at all. */
  enabled: boolean;
  toggleMode(): void;
}

export const CameraModeCtx = createContext<CameraModeValue>({
  mode: CameraModes.Inspector,
  enabled: false,
  toggleMode() {},
});

type Props = Omit<CameraModeValue, 'enabled'> & { enabled?: boolean; children?: ReactNode };

/** Mounted by a view that has its own camera controls and owns the mode. */
export function CameraModeCtxProvider({ mode, enabled = true, toggleMode, children }: Props) {
  const value = useMemo(() => ({ mode, enabled, toggleMode }), [mode, enabled, toggleMode]);
  return <CameraModeCtx value={value}>{children}</CameraModeCtx>;
}
