/*
 * Drives `WebsocketService` through a fake socket and fake timers, to check when it reports live
 * data and when it replaces a socket. Connecting before each test puts an unopened socket at
 * `sockets[0]`, and replacements are added after it. The tests open or interrupt these sockets,
 * turn the server's responses on or off with `isServerRunning`, and move time forward by hand.
 */
import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { WebsocketService } from './websocket.service';

/** Simulates a socket and its server, which responds to every request while `isServerRunning`. */
class FakeSocket {
  /**
   * The fake replaces the global `WebSocket`, so code that compares `readyState` with
   * `WebSocket.OPEN` or `WebSocket.CLOSED` finds the standard values here.
   */
  static readonly OPEN = 1;
  static readonly CLOSED = 3;
  readyState = 0;
  readonly sent: string[] = [];
  onopen = () => {};
  onclose = () => {};
  onmessage = (_message: { data: string }) => {};

  constructor() {
    sockets.push(this);
  }
  send(text: string) {
    this.sent.push(text);
    // Responds before `send` returns, so a test can check the result right after `open`.
    if (isServerRunning) this.receive(fleetMessage);
  }
  close() {
    // Only starts closing, like a real socket. `onclose` isn't called until a test calls
    // `disconnect`.
    this.readyState = 2;
  }
  open() {
    this.readyState = FakeSocket.OPEN;
    this.onopen();
  }
  receive(data: string) {
    this.onmessage({ data });
  }
  disconnect() {
    this.readyState = FakeSocket.CLOSED;
    this.onclose();
  }
}

const fleetMessage = '{"liveDatas":{}}';
const sockets: FakeSocket[] = [];
let isServerRunning: boolean;
let service: WebsocketService;
const wsResponse = vi.fn();

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('WebSocket', FakeSocket);
  sockets.length = 0;
  isServerRunning = true;
  service = TestBed.inject(WebsocketService);
  service.setProductService({ wsResponse });
  service.connectSocket({ all: 'vehicles' }, 'livetrack');
});
afterEach(() => {
  service.disConnectSocket('livetrack');
  vi.unstubAllGlobals();
  vi.useRealTimers();
});

it('a socket that was interrupted without a close event is replaced and ignored', () => {
  sockets[0].open();
  expect(service.isReceiving()).toBe(true);
  isServerRunning = false;
  vi.advanceTimersByTime(60_000);
  expect(service.isReceiving()).toBe(true);
  vi.advanceTimersByTime(20_000);
  expect(service.isReceiving()).toBe(false);
  // The first socket sent its request on opening and one more that went unanswered. The
  // replacement hasn't opened yet.
  expect(sockets.map(({ sent }) => sent.length)).toEqual([2, 0]);

  wsResponse.mockClear();
  // Late events from the replaced socket must neither reach `wsResponse` nor cause a third socket.
  sockets[0].receive('{"late":true}');
  sockets[0].disconnect();
  vi.advanceTimersByTime(10_000);
  expect(wsResponse).not.toHaveBeenCalled();
  isServerRunning = true;
  sockets[1].open();
  expect(sockets[1].sent).toEqual(['{"all":"vehicles"}']);
  expect([service.isReceiving(), sockets.length]).toEqual([true, 2]);
});

it('a silent socket is kept if the server responds, also after a reconnect', () => {
  sockets[0].open();
  sockets[0].disconnect();
  vi.advanceTimersByTime(1000);
  sockets[1].open();
  for (let minute = 0; minute < 60; minute++) {
    vi.advanceTimersByTime(60_000);
    expect(service.isReceiving()).toBe(true);
  }
  expect(sockets).toHaveLength(2);
  expect(sockets[1].sent).toHaveLength(1 + 60);
});

it('a slow socket is kept if every response takes long', () => {
  isServerRunning = false;
  sockets[0].open();
  // From the second round on, responses are 65 + 115 = 180 seconds apart, though 80 seconds of
  // silence were enough to lose the socket in the first test.
  for (let round = 0; round < 10; round++) {
    vi.advanceTimersByTime(115_000);
    sockets[0].receive(fleetMessage);
    vi.advanceTimersByTime(65_000);
    expect([service.isReceiving(), sockets.length]).toEqual([true, 1]);
  }
  expect(sockets[0].sent).toHaveLength(1 + 10);
});

it('a lost socket is detected soon after the device wakes up', () => {
  sockets[0].open();
  isServerRunning = false;
  // Moves the clock without running any timers, much like a device that sleeps for 8 hours.
  vi.setSystemTime(Date.now() + 8 * 3_600_000);
  vi.advanceTimersByTime(20_000);
  expect([service.isReceiving(), sockets.length]).toEqual([false, 2]);
});

it("correcting the system clock doesn't delay the detection of a lost socket", () => {
  sockets[0].open();
  isServerRunning = false;
  // With the clock an hour back, a deadline that relied on it alone would pass an hour late.
  vi.setSystemTime(Date.now() - 3_600_000);
  vi.advanceTimersByTime(90_000);
  expect([service.isReceiving(), sockets.length]).toEqual([false, 2]);
});

it("a socket without vehicle data isn't live, and is replaced", () => {
  isServerRunning = false;
  sockets[0].open();
  for (const invalidMessage of ['Bad gateway', 'null', '{"message":"Internal server error"}'])
    sockets[0].receive(invalidMessage);
  expect([service.isAlive('livetrack'), service.isReceiving()]).toEqual([true, false]);
  vi.advanceTimersByTime(120_000);
  expect(sockets).toHaveLength(2);
});

it('only requests for a whole fleet get more time with each attempt', () => {
  isServerRunning = false;
  /**
   * Returns how many seconds pass before the service replaces the current socket. With `opensFirst`, the socket opens
   * but never gets a response.
   */
  const measureTimeout = (opensFirst: boolean) => {
    const startTime = Date.now();
    const socketCount = sockets.length;
    if (opensFirst) sockets.at(-1)!.open();
    while (sockets.length === socketCount) vi.advanceTimersByTime(1000);
    return (Date.now() - startTime) / 1000;
  };
  // The two sockets that never open are given up after 30 seconds but still count as attempts, so
  // the third already gets 300.
  expect([false, false, true, true].map(measureTimeout)).toEqual([30, 30, 300, 300]);
  service.connectSocket({ dashboardVin: '' }, 'livetrack');
  // A new request starts again at 120 seconds. An empty `dashboardVin` gets the growing time of a
  // whole fleet, while `BUS1` below stays at 30.
  expect([true, true, true, false].map(measureTimeout)).toEqual([120, 240, 300, 30]);
  service.connectSocket({ dashboardVin: 'BUS1' }, 'livetrack');
  expect([true, true, false, true].map(measureTimeout)).toEqual([30, 30, 30, 30]);
});
