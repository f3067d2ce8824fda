import {
  DirectionalLight,
  HemisphereLight,
  NeutralToneMapping,
  type Object3D,
  PCFShadowMap,
  PerspectiveCamera,
  PMREMGenerator,
  Scene,
  type Texture,
  Vector3,
  WebGLRenderer,
} from 'three';

const SUN = 2.1;
const SKY = 0.15;
/** Half the width of the square around the camera in which things have shadows, in metres. */
const SHADOW_REACH = 4;
/** The sun moves with the camera in steps, or the edges of all shadows would swim. */
const SHADOW_STEP = 1;

const SHARPEST = 2;
const COARSEST = 0.75;
/** Frames between two looks at the speed. */
const WATCHED_FRAMES = 40;

/** The picture of a 3D view: its canvas, its camera and the light in which everything stands. */
export class Stage {
  readonly canvas = document.createElement('canvas');
  readonly renderer: WebGLRenderer;
  readonly scene = new Scene();
  readonly camera = new PerspectiveCamera(62, 1, 0.05, 2000);
  readonly sun = new DirectionalLight(0xfff4e6, SUN);
  private readonly sky = new HemisphereLight(0xffffff, 0x8a8178, SKY);
  private readonly sunTarget = new Vector3(Number.NaN);
  private width = 1;
  private height = 1;
  private sharpness = Math.min(SHARPEST, devicePixelRatio || 1);
  private frames = 0;
  private since = 0;

  constructor() {
    this.renderer = new WebGLRenderer({
      canvas: this.canvas,
      antialias: true,
      alpha: true,
      powerPreference: 'high-performance',
    });
    this.renderer.toneMapping = NeutralToneMapping;
    this.renderer.setClearColor(0x000000, 0);
    this.renderer.shadowMap.enabled = true;
    this.renderer.shadowMap.type = PCFShadowMap;
    // Shadows are drawn anew only when something has moved.
    this.renderer.shadowMap.autoUpdate = false;
    Object.assign(this.canvas.style, { display: 'block', width: '100%', height: '100%' });

    const { shadow } = this.sun;
    this.sun.castShadow = true;
    shadow.mapSize.set(1024, 1024);
    shadow.radius = 5;
    shadow.normalBias = 0.02;
    shadow.intensity = 0.5;
    Object.assign(shadow.camera, {
      left: -SHADOW_REACH,
      right: SHADOW_REACH,
      top: SHADOW_REACH,
      bottom: -SHADOW_REACH,
      near: 0.5,
      far: 20,
    });
    this.scene.matrixWorldAutoUpdate = false;
    this.add(this.sky, this.sun, this.sun.target);
  }

  add(...objects: Object3D[]): void {
    this.scene.add(...objects);
    for (const object of objects) object.updateMatrixWorld(true);
  }

  /** Fits the picture to the space that it is shown in, in CSS pixels. */
  resize(width: number, height: number): void {
    if (!width || !height || (width === this.width && height === this.height)) return;
    this.width = width;
    this.height = height;
    this.camera.aspect = width / height;
    this.camera.updateProjectionMatrix();
    this.fit();
  }

  /** Half the height of the picture in real pixels. */
  get halfHeight(): number {
    return this.canvas.height / 2;
  }

  /** Lights everything by what stands around a point: reflections and soft light come from there. */
  surroundBy(surroundings: Scene, from: Vector3, strength: number): void {
    const generator = new PMREMGenerator(this.renderer);
    const before = this.scene.environment as Texture | null;
    this.scene.environment = generator.fromScene(surroundings, 0.02, 0.05, 1000, {
      size: 128,
      position: from,
    }).texture;
    this.scene.environmentIntensity = strength;
    before?.dispose();
    generator.dispose();
  }

  setLight(brightness: number): void {
    this.sun.intensity = SUN * brightness;
    this.sky.intensity = SKY * brightness;
  }

  /** `time` in milliseconds; `moved`: whether anything but the camera has. */
  render(time: number, moved: boolean): void {
    this.moveSun(moved);
    this.renderer.render(this.scene, this.camera);
    this.watchSpeed(time);
  }

  dispose(): void {
    this.scene.environment?.dispose();
    this.renderer.dispose();
    this.canvas.remove();
  }

  private fit(): void {
    this.renderer.setPixelRatio(this.sharpness);
    this.renderer.setSize(this.width, this.height, false);
  }

  private moveSun(moved: boolean): void {
    const { camera, sun, sunTarget } = this;
    const x = Math.round(camera.position.x / SHADOW_STEP) * SHADOW_STEP;
    const z = Math.round(camera.position.z / SHADOW_STEP) * SHADOW_STEP;
    if (x !== sunTarget.x || z !== sunTarget.z) {
      sunTarget.set(x, 0, z);
      sun.target.position.copy(sunTarget);
      sun.position.set(x + 1.6, 9, z + 2.2);
      sun.updateMatrixWorld(true);
      sun.target.updateMatrixWorld(true);
    } else if (!moved) return;
    this.renderer.shadowMap.needsUpdate = true;
  }

  /** Gives up sharpness where the device cannot keep pace. */
  private watchSpeed(time: number): void {
    if (this.frames++ === 0) this.since = time;
    if (this.frames <= WATCHED_FRAMES) return;
    const frame = (time - this.since) / WATCHED_FRAMES;
    this.frames = 0;
    const most = Math.min(SHARPEST, devicePixelRatio || 1);
    const wanted = frame > 22 ? this.sharpness * 0.8 : this.sharpness;
    const sharpness = Math.max(Math.min(COARSEST, most), Math.min(most, wanted));
    if (Math.abs(sharpness - this.sharpness) < 0.05) return;
    this.sharpness = sharpness;
    this.fit();
  }
}
