import type { Page } from 'playwright-core';
import { expect } from 'vitest';
import { test } from './app';
import { Person } from './Person';

const ENOUGH = 6;

/** Somebody who films: a sample place where the device has no camera. */
class Filmer extends Person {
  async sets(key: string, value: string): Promise<void> {
    await this.page.evaluate(([name, text]) => localStorage.setItem(`plenoro/${name}`, text), [
      key,
      value,
    ] as const);
  }

  async opensCamera(): Promise<void> {
    await this.presses('to_SPACE_LOG');
    await this.sees('capture_guidance');
  }

  async films(): Promise<void> {
    await this.presses('record_button');
    await this.sees('stop_button');
  }
}

/** The captures on the device, as their records and the sizes of their files. */
async function captures(page: Page) {
  return page.evaluate(async () => {
    const database = await new Promise<IDBDatabase>((resolve, reject) => {
      const request = indexedDB.open('plenoro-files');
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => reject(request.error);
    });
    const entries = database.transaction('entries').objectStore('entries');
    const all = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve) => {
        request.onsuccess = () => resolve(request.result);
      });
    const [paths, values] = await Promise.all([all(entries.getAllKeys()), all(entries.getAll())]);
    const sizes = new Map(paths.map((path, at) => [String(path), Number(values[at]?.size)]));
    return Object.keys(localStorage)
      .map((key) => /^plenoro\/([\da-f]{8}-.*)$/.exec(key)?.[1])
      .filter((identifier) => identifier !== undefined)
      .map((identifier) => ({
        ...JSON.parse(localStorage.getItem(`plenoro/${identifier}`) ?? '{}'),
        video: sizes.get(`/documents/sessions/${identifier}/video.mp4`),
        sensors: sizes.get(`/documents/sessions/${identifier}/proto.prt`),
      }));
  });
}

test('filming a place leaves a capture on the device, whatever ends it', async ({ phone: { page } }) => {
  const person = new Filmer(page);
  await person.signsUp('filmer');
  await person.sees('screen_SPACE_FEED');
  await person.sets('ar.camera', 'off');
  await person.sets('flags-captureMinFrames', String(ENOUGH));
  await page.reload();

  await person.opensCamera();
  await person.films();
  await person.presses('stop_button');
  await person.sees('screen_NAME_SPACE');
  await person.reads('stopScanningReason: NORMAL');
  const [film] = await captures(page);
  expect(film).toMatchObject({ latitude: 52.52, longitude: 13.405, uploadAsDpb: true, name: null });
  expect(film.numFrames).toBeGreaterThanOrEqual(ENOUGH);
  expect(film.video).toBe(film.videoSize);
  expect(film.sensors).toBe(film.protoSize);
  expect(film.video).toBeGreaterThan(10_000);

  await page.reload();
  await person.sees('screen_SPACE_FEED');
  expect(await captures(page)).toEqual([film]);

  // The app is left in the midst of it.
  await person.opensCamera();
  await person.films();
  await page.evaluate(() => {
    Object.defineProperty(document, 'visibilityState', { value: 'hidden', configurable: true });
    document.dispatchEvent(new Event('visibilitychange'));
  });
  await person.sees('screen_NAME_SPACE');
  await person.reads('stopScanningReason: APP_INTERUPTED');
  expect(await captures(page)).toHaveLength(2);
  await page.reload();

  // Storage runs out.
  await person.opensCamera();
  await person.films();
  await page.evaluate(() => {
    navigator.storage.estimate = async () => ({ quota: 1000, usage: 999 });
  });
  await person.reads('stopScanningReason: STORAGE_EXCEEDED');
  expect(await captures(page)).toHaveLength(3);
  await page.reload();

  // Thrown away by the person, it is gone, and the camera is free again.
  await person.opensCamera();
  await person.films();
  await person.presses('close_capture_button');
  await page.getByText('Discard', { exact: true }).click();
  await person.sees('screen_SPACE_FEED');
  await expect.poll(async () => (await captures(page)).length).toBe(3);
  // No other screen gets the camera while this one still moves away.
  await page.getByTestId('space_log_screen').waitFor({ state: 'detached' });
  await person.opensCamera();
});

test('a camera that is refused says why, and can be tried again', async ({ phone: { page } }) => {
  const person = new Filmer(page);
  await person.signsUp('refuser');
  await person.sees('screen_SPACE_FEED');
  await page.evaluate(() => {
    const { mediaDevices } = navigator;
    const open = mediaDevices.getUserMedia.bind(mediaDevices);
    mediaDevices.getUserMedia = async () => {
      mediaDevices.getUserMedia = open;
      throw new DOMException('refused', 'NotAllowedError');
    };
  });
  await person.presses('to_SPACE_LOG');
  await person.sees('camera_failure');
  await person.reads('The camera was not allowed');
  await person.presses('retry_button');
  await person.sees('capture_guidance');
  await person.films();
  await page.keyboard.press('Escape');
  await page.getByText('Keep filming').click();
  await person.sees('stop_button');
});
