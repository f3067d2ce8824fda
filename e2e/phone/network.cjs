/* React Native's and Expo's own `fetch`, `Response`, `Blob` and so on, over doubles of the native requests. */
const { jest } = require('@jest/globals');

const { modules, SharedObject } = globalThis.expo;
const { AbortController: NodeAbortController } = globalThis;

class NativeResponse extends SharedObject {
  get status() {
    return this.received.status;
  }
  get statusText() {
    return this.received.statusText;
  }
  get url() {
    return this.received.url;
  }
  get redirected() {
    return this.received.redirected;
  }
  get _rawHeaders() {
    return [...this.received.headers];
  }
  text() {
    return this.received.text();
  }
  arrayBuffer() {
    return this.received.arrayBuffer();
  }
  async startStreaming() {
    this.stream().then(
      () => this.emit('didComplete'),
      (error) => this.emit('didFailWithError', error.message),
    );
    return null;
  }
  async stream() {
    for await (const chunk of this.received.body ?? []) this.emit('didReceiveResponseData', chunk);
  }
  cancelStreaming() {}
}

class NativeRequest extends SharedObject {
  controller = new NodeAbortController();

  constructor(response) {
    super();
    this.response = response;
  }
  async start(url, { method, headers }, body) {
    const { signal } = this.controller;
    this.response.received = await nodeFetch(url, { method, headers, body, signal });
  }
  cancel() {
    this.controller.abort();
  }
}

modules.ExpoFetchModule = { NativeRequest, NativeResponse };

// Expo's preset has installed its `fetch`. The rest is still that of Node.js, which can do more.
const { Headers, Request, Response } = require('whatwg-fetch');
const { AbortController, AbortSignal } = require('abort-controller');
const { default: Blob } = jest.requireActual('react-native/Libraries/Blob/Blob');
Object.assign(globalThis, { Headers, Request, Response, AbortController, AbortSignal, Blob });
