import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './app';
import { User } from './User';

const MIN_FRAMES = 6;

/** A user who records a sample place, as on a device without a camera. */
class CaptureUser extends User {
  constructor(page: Page) {
    super(page);
    // With software rendering on a busy machine, a recording takes long to start and to end.
    page.setDefaultTimeout(60_000);
  }

  async setStorageItem(key: string, value: string): Promise<void> {
    await this.page.evaluate(([name, storedValue]) => localStorage.setItem(`plenoro/${name}`, storedValue), [
      key,
      value,
    ] as const);
  }

  /**
   * Until the next page load, the browser reports the phone's turning only after a request within a press, and never
   * that positions are allowed. Safari on iPhones does both.
   */
  async simulateIPhone(): Promise<void> {
    await this.page.evaluate(() => {
      const turn = () => {
        const alpha = (performance.now() / 50) % 360;
        window.dispatchEvent(new DeviceOrientationEvent('deviceorientation', { alpha, beta: 90, gamma: 0 }));
      };
      Object.assign(DeviceOrientationEvent, {
        requestPermission: async () => {
          if (window.event?.type !== 'click') throw new DOMException('Not in a press', 'NotAllowedError');
          setInterval(turn, 500);
          return 'granted';
        },
      });
      const { query } = Permissions.prototype;
      Permissions.prototype.query = async function (permission) {
        const status = await query.call(this, permission);
        if (permission.name === 'geolocation') Object.defineProperty(status, 'state', { value: 'prompt' });
        return status;
      };
    });
  }

  async startRecording(): Promise<void> {
    await this.press('record_button');
    await this.waitFor('stop_button');
  }
}

/** Returns the metadata, sensor data and video size of the captures on the device. */
async function readCaptures(page: Page) {
  return page.evaluate(async () => {
    const database = await new Promise<IDBDatabase>((resolve, reject) => {
      const request = indexedDB.open('plenoro-files');
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => reject(request.error);
    });
    const transaction = database.transaction(['entries', 'parts']);
    const entries = transaction.objectStore('entries');
    const toPromise = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve) => {
        request.onsuccess = () => resolve(request.result);
      });
    const [paths, values] = await Promise.all([toPromise(entries.getAllKeys()), toPromise(entries.getAll())]);
    const files = new Map(paths.map((path, index) => [String(path), values[index]]));
    const readText = async (path: string) => {
      const { id } = files.get(path);
      const chunks = transaction.objectStore('parts').getAll(IDBKeyRange.bound([id], [id, []]));
      return new Blob(await toPromise(chunks)).text();
    };
    const identifiers = Object.keys(localStorage)
      .map((key) => /^plenoro\/([\da-f]{8}-.*)$/.exec(key)?.[1])
      .filter((identifier) => identifier !== undefined);
    return Promise.all(
      identifiers.map(async (identifier) => ({
        ...JSON.parse(localStorage.getItem(`plenoro/${identifier}`) ?? '{}'),
        video: files.get(`/documents/sessions/${identifier}/video.mp4`).size,
        sensors: await readText(`/documents/sessions/${identifier}/proto.prt`),
      })),
    );
  });
}

test('a capture is stored on the device however the recording ends', async ({ phone: { page } }) => {
  const user = new CaptureUser(page);
  await user.signUp('recorder');
  await user.waitFor('screen_SPACE_FEED');
  await user.setStorageItem('ar.camera', 'off');
  await user.setStorageItem('flags-captureMinFrames', String(MIN_FRAMES));
  await page.reload();
  await user.simulateIPhone();

  await user.openCamera();
  await user.startRecording();
  await user.press('stop_button');
  await user.waitFor('screen_NAME_SPACE');
  await user.waitFor('space_name_input');
  const [video] = await readCaptures(page);
  expect(video).toMatchObject({ latitude: 52.52, longitude: 13.405, uploadAsDpb: true, name: null });
  expect(video.numFrames).toBeGreaterThanOrEqual(MIN_FRAMES);
  expect(video.video).toBe(video.videoSize);
  expect(video.sensors).toHaveLength(video.protoSize);
  expect(video.video).toBeGreaterThan(10_000);
  const poses = [...video.sensors.matchAll(/"pose":\[(.*?)\]/g)].map(([, numbers]) => numbers.split(','));
  // The user only turned the phone.
  expect(poses.at(-1)[4]).not.toBe(poses[0][4]);

  await page.reload();
  await user.waitFor('screen_SPACE_FEED');
  expect(await readCaptures(page)).toEqual([video]);

  // The app goes to the background during the recording.
  await user.openCamera();
  await user.startRecording();
  await page.evaluate(() => {
    Object.defineProperty(document, 'visibilityState', { value: 'hidden', configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  });
  await user.waitFor('screen_NAME_SPACE');
  await user.waitForText('the app has been backgrounded');
  expect(await readCaptures(page)).toHaveLength(2);
  await page.reload();

  // Storage runs out.
  await user.openCamera();
  await user.startRecording();
  await page.evaluate(() => {
    navigator.storage.estimate = async () => ({ quota: 1000, usage: 999 });
  });
  await user.waitForText('due to available storage space');
  expect(await readCaptures(page)).toHaveLength(3);
  await page.reload();

  // A discarded capture is deleted, and the camera is released.
  await user.openCamera();
  await user.startRecording();
  await user.press('close_capture_button');
  await page.getByText('Discard', { exact: true }).click();
  await user.waitFor('screen_SPACE_FEED');
  await expect.poll(async () => (await readCaptures(page)).length).toBe(3);
  // The camera is not available again until this screen has unmounted.
  await page.getByTestId('space_log_screen').waitFor({ state: 'detached' });
  await user.openCamera();
});

test('a recording that cannot be stored to its end stops at once, and keeps what was stored', async ({
  phone: { page },
}) => {
  const user = new CaptureUser(page);
  await user.simulateCamera();
  await user.signUp('hoarder');
  await user.waitFor('screen_SPACE_FEED');
  await user.openCamera();
  /** Lets the device store this many chunks of video. */
  const limitStorage = (chunks: number) =>
    page.evaluate((limit) => {
      const { put } = IDBObjectStore.prototype;
      let stored = 0;
      IDBObjectStore.prototype.put = function (...entry) {
        // The sensor data comes in shorter chunks.
        const isVideo = entry[0] instanceof ArrayBuffer && entry[0].byteLength > 10_000;
        if (isVideo && ++stored > limit) throw new DOMException('full', 'QuotaExceededError');
        return put.apply(this, entry);
      };
    }, chunks);

  await limitStorage(0);
  await user.press('record_button');
  await user.waitForText('Nothing was recorded');
  await page.getByText('OK', { exact: true }).click();
  await expect.poll(() => readCaptures(page)).toEqual([]);

  await page.reload();
  await user.openCamera();
  await limitStorage(1);
  await user.press('record_button');
  await user.waitForText('The part until then was saved');
  const [capture] = await readCaptures(page);
  expect(capture.video).toBeGreaterThan(10_000);
});

test('a denied camera can be retried, and one that another app takes pauses the recording', async ({
  phone: { page },
}) => {
  const user = new CaptureUser(page);
  await user.signUp('refuser');
  await user.waitFor('screen_SPACE_FEED');
  await page.evaluate(() => {
    const { mediaDevices } = navigator;
    const open = mediaDevices.getUserMedia.bind(mediaDevices);
    // The first request is the feed's permission check; the second is the capture screen's.
    let requests = 0;
    mediaDevices.getUserMedia = async (constraints) => {
      if (++requests === 2) throw new DOMException('refused', 'NotAllowedError');
      return open(constraints);
    };
  });
  await user.press('middle_button');
  await user.waitFor('camera_failure');
  await user.waitForText('The camera was not allowed');
  const camera = await page.evaluateHandle(() => {
    const { mediaDevices } = navigator;
    const open = mediaDevices.getUserMedia.bind(mediaDevices);
    const opened: { track?: MediaStreamTrack } = {};
    mediaDevices.getUserMedia = async (constraints) => {
      const stream = await open(constraints);
      [opened.track] = stream.getVideoTracks();
      Object.defineProperty(opened.track, 'muted', { value: true });
      return stream;
    };
    return opened;
  });
  await user.press('retry_button');
  // Another app already has the camera.
  await user.waitForText('Paused until the camera is back');
  await camera.evaluate(({ track }) => track?.dispatchEvent(new Event('unmute')));
  await page.getByText('Paused until the camera is back').waitFor({ state: 'detached' });
  await user.startRecording();

  // Another app takes the camera for a while.
  const countFrames = async () => Number(await page.getByTestId('frame_count').innerText());
  await camera.evaluate(({ track }) => track?.dispatchEvent(new Event('mute')));
  await user.waitForText('Paused until the camera is back');
  const frames = await countFrames();
  await camera.evaluate(({ track }) => track?.dispatchEvent(new Event('unmute')));
  await expect.poll(countFrames).toBeGreaterThan(frames);
  await page.keyboard.press('Escape');
  await page.getByText('Keep recording').click();
  await user.waitFor('stop_button');

  // A notification ends the recording only if the user agrees, and its banner leaves the close button free.
  const { y, height } = (await page.getByTestId('close_capture_button').boundingBox()) ?? { y: 0, height: 0 };
  const openNotification = async (title: string) => {
    await user.receivePush(title, 'refuser');
    const banner = page.getByRole('button', { name: title });
    await expect.poll(async () => (await banner.boundingBox())?.y).toBeGreaterThanOrEqual(y + height);
    await banner.click();
  };
  await openNotification('Hello');
  await page.getByText('Keep recording').click();
  await user.waitFor('stop_button');
  await openNotification('Hello again');
  await page.getByText('Stop', { exact: true }).click();
  await user.waitFor('screen_PROFILE');
  await expect.poll(async () => (await readCaptures(page))[0]?.video).toBeGreaterThan(0);
});

test('the camera opens although the device never finds its position', async ({ phone: { page } }) => {
  const user = new CaptureUser(page);
  await page.context().setGeolocation(null);
  await page.addInitScript(() => localStorage.setItem('plenoro/ar.camera', 'off'));
  await user.logIn();
  await user.openCamera();
});

test('the minimap, the brightness and the tips help on the screen and never reach the video', async ({
  phone: { page },
}) => {
  const user = new CaptureUser(page);
  await page.addInitScript(() => {
    localStorage.setItem('plenoro/ar.camera', 'off');
    const capture = HTMLCanvasElement.prototype.captureStream;
    HTMLCanvasElement.prototype.captureStream = function (...rate) {
      this.id = 'recorded';
      document.head.append(this);
      return capture.apply(this, rate);
    };
  });
  /** The average brightness of an image URL, or of the frame that was last recorded. */
  const brightness = (url?: string) =>
    page.evaluate(async (source) => {
      const image = source ? new Image() : (document.getElementById('recorded') as HTMLCanvasElement);
      if (image instanceof Image) {
        image.src = source as string;
        await image.decode();
      }
      const context = new OffscreenCanvas(32, 32).getContext('2d') as OffscreenCanvasRenderingContext2D;
      context.drawImage(image, 0, 0, 32, 32);
      const { data } = context.getImageData(0, 0, 32, 32);
      return data.reduce((sum, value, i) => sum + (i % 4 < 3 ? value : 0), 0);
    }, url);
  const screenBrightness = async () =>
    brightness(`data:image/png;base64,${(await page.screenshot()).toString('base64')}`);

  const flags = ['useNewARViewOnAndroid', 'enableInteractiveCaptureTips', 'enableVideoCaptureTips'];
  for (const flag of flags) await user.setFlag(flag, false);
  await user.logIn();
  await user.openCamera();
  await user.startRecording();
  await user.waitForText('Walk slowly around the place');
  for (const id of ['video_tip', 'capture_tip', 'minimap', 'brightness_button']) {
    expect(await page.getByTestId(id).count(), id).toBe(0);
  }

  for (const flag of flags) await user.setFlag(flag, true);
  await page.reload();
  await user.openCamera();
  await user.press('skip_video_tip_button');
  await page.getByTestId('video_tip').waitFor({ state: 'detached' });
  await user.startRecording();
  await user.press('skip_tip_button');
  await user.waitFor('minimap');
  const [screen, video] = [await screenBrightness(), await brightness()];
  await user.press('minimap_button', 'brightness_button');
  await page.getByTestId('minimap').waitFor({ state: 'detached' });
  await expect.poll(screenBrightness, { timeout: 15_000 }).toBeLessThan(screen * 0.7);
  expect(Math.abs((await brightness()) - video)).toBeLessThan(video * 0.05);
});

/** From the next page load on, the camera shows red frames, and blue ones of another size after `turnPhone()`. */
function simulateTurningCamera(): void {
  const canvas = document.createElement('canvas');
  const context = canvas.getContext('2d') as CanvasRenderingContext2D;
  let frame = { width: 360, height: 640, color: '#f00' };
  Object.assign(window, {
    turnPhone() {
      frame = { width: 640, height: 360, color: '#00f' };
    },
  });
  navigator.mediaDevices.getUserMedia = async () => {
    setInterval(() => {
      [canvas.width, canvas.height, context.fillStyle] = [frame.width, frame.height, frame.color];
      context.fillRect(0, 0, frame.width, frame.height);
    }, 100);
    return canvas.captureStream();
  };
}

test('a phone that is turned while it records makes a trailer that plays to its end', async ({
  phone: { page },
}) => {
  const user = new CaptureUser(page);
  await page.addInitScript(() => localStorage.setItem('plenoro/flags-captureMinFrames', '6'));
  await page.addInitScript(simulateTurningCamera);
  await user.setFlag('enableFTUENotifPrompt', false);
  await user.logIn('harbour_walks');
  await user.openCamera();
  await user.startRecording();
  const recordFrames = async () => {
    const count = async () => Number(await page.getByTestId('frame_count').innerText());
    const before = await count();
    // With software rendering, the encoder starts slowly.
    await expect.poll(count, { timeout: 60_000 }).toBeGreaterThan(before + 10);
  };
  await recordFrames();
  await page.evaluate('turnPhone()');
  await recordFrames();
  await user.press('stop_button');
  await user.nameCapture('Spinning', 'Garden gate');
  const upload = page.waitForRequest(/uploads.*video\.mp4/);
  await user.press('upload_now_button');
  const [, sessionID] = /video_upload\/([^/]+)/.exec((await upload).url()) ?? [];
  await user.waitForProcessing('harbour_walks');

  /** The colours in the middle of the thumbnail, and of the trailer's last frame. */
  const colors = await page.evaluate(async (id) => {
    const thumbnail = new Image();
    thumbnail.src = `/image/${id}/thumbnail.png`;
    await thumbnail.decode();
    const trailer = document.createElement('video');
    Object.assign(trailer, { src: `/stream/${id}.m3u8`, muted: true });
    const ended = new Promise((resolve, reject) => {
      trailer.onended = resolve;
      trailer.onerror = () => reject(new Error(trailer.error?.message));
    });
    await trailer.play();
    await ended;
    return [thumbnail, trailer].map((source) => {
      const context = new OffscreenCanvas(3, 3).getContext('2d') as OffscreenCanvasRenderingContext2D;
      context.drawImage(source, 0, 0, 3, 3);
      const [red = 0, , blue = 0] = context.getImageData(1, 1, 1, 1).data;
      return red > blue ? 'red' : 'blue';
    });
  }, sessionID);
  expect(colors).toEqual(['red', 'blue']);
});
