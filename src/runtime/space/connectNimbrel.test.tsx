import { act, render, screen } from '@testing-library/react';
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
  return (
    <button type="button" onClick={add}>
      {`${title}: ${count}`}
    </button>
  );
}

test('a panel is drawn from the scene, only in frames that changed it, and can act on it', () => {
  const scene = new Scene();
  const simulator = new LocalLayerSimulator(scene);
  simulator.on('ADD', () => {
    scene.createEntity();
  });
  const mapScene = vi.fn((read: Scene) => (read._entities.size > 0 ? { count: read._entities.size } : null));
  const Connected = connectNimbrel(mapScene, (emit) => ({ add: () => emit('ADD') }))<PanelProps>(Panel);
  const inputEmitter = new InputEmitter();
  const frame = () =>
    act(() => {
      inputEmitter.emit('LIFECYCLE_UI_UPDATE');
      scene.clean();
    });

  const { unmount } = render(
    <ConnectNimbrelProvider uapi={{ inputEmitter } as never} simulator={simulator}>
      <Connected title="Things" />
    </ConnectNimbrelProvider>,
  );
  frame();
  expect(screen.queryByRole('button')).toBeNull();
  scene.createEntity();
  frame();
  screen.getByRole('button').click();
  frame();
  expect(screen.getByRole('button').textContent).toBe('Things: 2');
  frame();
  unmount();
  scene.createEntity();
  frame();
  expect(mapScene).toHaveBeenCalledTimes(3);
});
