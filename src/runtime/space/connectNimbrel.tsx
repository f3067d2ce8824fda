import {
  type ComponentType,
  createContext,
  type ReactNode,
  useContext,
  useEffect,
  useMemo,
  useState,
} from 'react';
import type { InputEmitter } from '../input/InputEmitter';
import { LifecycleInputs } from '../input/inputs';
import type { Scene } from '../scene/Scene';
import type { LocalLayerSimulator } from '../simulation/LocalLayerSimulator';
import { nonNull } from '../utils/nonNull';
import type { NimbrelAPI } from './NimbrelAPI';

interface Connection {
  uapi: NimbrelAPI;
  simulator: Pick<LocalLayerSimulator, 'getScene' | 'emit'>;
}

const ConnectionContext = createContext<Connection | null>(null);

/** Lets descendant components read a layer's scene and emit actions. */
export function ConnectNimbrelProvider({ uapi, simulator, children }: Connection & { children?: ReactNode }) {
  const connection = useMemo(() => ({ uapi, simulator }), [uapi, simulator]);
  return <ConnectionContext value={connection}>{children}</ConnectionContext>;
}

type Emit = (action: string, payload?: unknown) => void;

/** Maps the scene to props. Returning nothing keeps the previous props. */
type SceneMapper<Props> = (scene: Scene, previous: Partial<Props>) => Props | null | undefined;

type InjectedKeys<SceneProps, EmitProps> = keyof SceneProps | keyof EmitProps | 'emitter';

/**
 * Injects scene-derived props and action emitters into a component. Props update at most once per frame, when the
 * scene changed. Renders nothing until they exist.
 */
export function connectNimbrel<SceneProps extends object = object, EmitProps extends object = object>(
  mapScene?: SceneMapper<SceneProps> | null,
  mapEmit?: ((emit: Emit, uapi: NimbrelAPI) => EmitProps) | null,
) {
  return <Props extends object>(Wrapped: ComponentType<Props>) => {
    return function Connected(props: Omit<Props, InjectedKeys<SceneProps, EmitProps>>) {
      const { uapi, simulator } = nonNull(useContext(ConnectionContext), 'No ConnectNimbrelProvider above');
      const [sceneProps, setSceneProps] = useState<SceneProps | null>(null);
      const emitProps = useMemo(
        () => mapEmit?.((action, payload) => simulator.emit(action, payload), uapi),
        [uapi, simulator],
      );

      useEffect(() => {
        if (!mapScene) return;
        let current: SceneProps | null = null;
        const update = uapi.inputEmitter.on(LifecycleInputs.UI_UPDATE, () => {
          const scene = simulator.getScene();
          if (current && !scene.hasAnyDirtiness()) return;
          const next = mapScene(scene, current ?? {});
          if (!next) return;
          current = next;
          setSceneProps(next);
        });
        return () => uapi.inputEmitter.remove(LifecycleInputs.UI_UPDATE, update);
      }, [uapi, simulator]);

      if (mapScene && !sceneProps) return null;
      const injected: { emitter: InputEmitter } = { emitter: uapi.inputEmitter };
      return <Wrapped {...({ ...props, ...sceneProps, ...emitProps, ...injected } as unknown as Props)} />;
    };
  };
}
