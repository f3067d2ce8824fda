/*
 * Runs the sample scene on the AR view without a layer or runtime. Once the models have loaded, a
 * frame loop sends each step's texts to the view. Meanwhile the camera's last transform is
 * remembered, so that the first floor found can be judged and the scene put in front of the
 * person.
 */
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import { OXLARView, OxlView } from '#/platform/ar';
import { frames } from '#/platform/frames';
import { SampleScene } from './SampleScene';
import { sampleModels } from './sampleModels';

const ROOM = 'trial';
const DISTANCE = 1.3;

/** Draws a sample scene over a sample place, from the same texts that a running layer sends. */
export default function ScenePage() {
  useEffect(() => {
    let scene: SampleScene | undefined;
    sampleModels().then((models) => {
      scene = new SampleScene(models);
    });
    OxlView.startARWithConfiguration();
    OxlView.createScene(ROOM, 'MAP', 'SCENE');
    let camera: ArrayLike<number> = [];
    const subscriptions = [
      OxlView.onDidUpdateFrame(({ worldTransform }) => {
        camera = worldTransform;
      }),
      // The scene goes onto the first floor that is found, before the person.
      OxlView.onDidAddAnchors(({ anchors: [plane] }) => {
        // The matrix is stored by columns: 12 to 14 are the position, 8 and 10 the horizontal part
        // of the axis pointing backwards.
        const [x = 0, eyes = 0, z = 0, backX = 0, backZ = 1] = [12, 13, 14, 8, 10].map((i) => camera[i]);
        const floor = plane?.worldTransform[13] ?? 0;
        // Demanding 1.3 below the camera rules out tables and seats.
        const isFloor = plane?.props.alignment === 'horizontal' && eyes - floor > 1.3;
        if (!isFloor || !scene || isPlaced) return;
        isPlaced = true;
        // Minus the backward axis is ahead: at the origin with backZ = 1, the scene lands at z =
        // -1.3 with no turn, its front towards the person.
        scene.standAt(x - backX * DISTANCE, floor, z - backZ * DISTANCE, Math.atan2(backX, backZ));
      }),
    ];
    let isPlaced = false;
    let handle = 0;
    let start = 0;
    const step = (time: number) => {
      handle = frames.request(step);
      if (!scene) return;
      // Time counts from the first frame that has a scene, so loading doesn't eat into the
      // animation.
      start ||= time;
      const { materials, scene: changes } = scene.step((time - start) / 1000);
      OxlView.updateView(ROOM, materials, changes);
    };
    handle = frames.request(step);
    return () => {
      // Stops the loop first, so no update reaches a deleted scene.
      frames.cancel(handle);
      for (const subscription of subscriptions) subscription.remove();
      OxlView.deleteScene(ROOM);
      OxlView.stopAR();
    };
  }, []);
  return <OXLARView style={StyleSheet.absoluteFill} />;
}
