import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import { OXLARView, OxlView } from '#/platform/ar';
import { frames } from '#/platform/frames';
import { SampleScene } from './SampleScene';
import { sampleModels } from './sampleModels';

const ROOM = 'trial';

/** Draws a sample scene over a sample place, from the same texts that a running layer sends. */
export default function ScenePage() {
  useEffect(() => {
    let scene: SampleScene | undefined;
    sampleModels().then((models) => {
      scene = new SampleScene(models);
    });
    OxlView.startARWithConfiguration();
    OxlView.createScene(ROOM, 'MAP', 'SCENE');
    let handle = 0;
    let start = 0;
    const step = (time: number) => {
      handle = frames.request(step);
      if (!scene) return;
      start ||= time;
      const { materials, scene: changes } = scene.step((time - start) / 1000);
      OxlView.updateView(ROOM, materials, changes);
    };
    handle = frames.request(step);
    return () => {
      frames.cancel(handle);
      OxlView.deleteScene(ROOM);
      OxlView.stopAR();
    };
  }, []);
  return <OXLARView style={StyleSheet.absoluteFill} />;
}
