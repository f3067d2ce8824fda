import { Component, registryInstance } from '#/runtime';

interface BillboardState {
  scaleAtOneMeterAway: number;
  maxScale: number;
  minScale: number;
  isGrayedOutScale: boolean;
}

/** Keeps its entity facing the camera at a readable size. */
export class BillboardComponent extends Component<BillboardState> {
  static readonly className = 'BillboardComponent';

  constructor(
    state: BillboardState = {
      scaleAtOneMeterAway: 0.04,
      maxScale: 0.4,
      minScale: 0.03,
      isGrayedOutScale: false,
    },
  ) {
    super(state);
  }
}

registryInstance.register(
  BillboardComponent,
  (serializer, component) => {
    const { scaleAtOneMeterAway, maxScale, minScale, isGrayedOutScale } = component.state();
    serializer.serializeNumber('scaleAtOneMeterAway', scaleAtOneMeterAway);
    serializer.serializeNumber('maxScale', maxScale);
    serializer.serializeNumber('minScale', minScale);
    serializer.serializeBoolean('isGrayedOutScale', isGrayedOutScale);
  },
  (deserializer) =>
    new BillboardComponent({
      scaleAtOneMeterAway: deserializer.deserializeNumber('scaleAtOneMeterAway'),
      maxScale: deserializer.deserializeNumber('maxScale'),
      minScale: deserializer.deserializeNumber('minScale'),
      isGrayedOutScale: deserializer.deserializeBoolean('isGrayedOutScale'),
    }),
);
