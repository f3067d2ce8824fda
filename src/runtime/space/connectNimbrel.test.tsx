import { act, render, screen } from '@testing-library/react';
import { Text } from 'react-native';
import { expect, test, vi } from 'vitest';
import { InputEmitter } from '../input/InputEmitter';
import { Scene } from '../scene/Scene';
import { LocalLayerSimulator } from '../simulation/LocalLayerSimulator';
import { ConnectNimbrelProvider, connectNimbrel } from './connectNimbrel';

interface PanelProps {
  title: string;
  count: number;
  add: () => void;
}

function Panel({ title, count, add }: PanelProps) {
  return <Text onPress={add}>{`${title}: ${count}`}</Text>;
}

test('a connected component renders from the scene, updates only when it changes, and can emit actions', () => {
  const scene = new Scene();
  const simulator = new LocalLayerSimulator(scene);
  simulator.on('ADD', () => {
    scene.createEntity();
  });
  const mapScene = vi.fn((current: Scene) =>
    current._entities.size > 0 ? { count: current._entities.size } : null,
  );
  const Connected = connectNimbrel(mapScene, (emit) => ({ add: () => emit('ADD') }))<PanelProps>(Panel);
  const inputEmitter = new InputEmitter();
  const frame = () =>
    act(() => {
      inputEmitter.emit('LIFECYCLE_UI_UPDATE', { deltaTime: 0 });
      scene.clean();
    });

  const { unmount } = render(
    <ConnectNimbrelProvider uapi={{ inputEmitter } as never} simulator={simulator}>
      <Connected title="Things" />
    </ConnectNimbrelProvider>,
  );
  frame();
  expect(screen.queryByText(/Things/)).toBeNull();
  scene.createEntity();
  frame();
  screen.getByText('Things: 1').click();
  frame();
  expect(screen.queryByText('Things: 2')).not.toBeNull();
  frame();
  unmount();
  scene.createEntity();
  frame();
  expect(mapScene).toHaveBeenCalledTimes(3);
});
