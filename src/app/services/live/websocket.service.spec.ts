import { TestBed } from '@angular/core/testing';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { WebsocketService } from './websocket.service';

/** A fake socket. The test plays the part of the server. */
class Line {
  static readonly OPEN = 1;
  static readonly CLOSED = 3;
  readyState = 0;
  readonly sent: string[] = [];
  onopen = () => {};
  onclose = () => {};
  onmessage = (_message: { data: string }) => {};

  constructor() {
    lines.push(this);
  }
  send(text: string) {
    this.sent.push(text);
    if (isServerThere) this.tell(fleet);
  }
  close() {
    this.readyState = 2;
  }
  open() {
    this.readyState = Line.OPEN;
    this.onopen();
  }
  tell(data: string) {
    this.onmessage({ data });
  }
  lose() {
    this.readyState = Line.CLOSED;
    this.onclose();
  }
}

const fleet = '{"liveDatas":{}}';
const lines: Line[] = [];
let isServerThere: boolean;
let service: WebsocketService;
const wsResponse = vi.fn();

beforeEach(() => {
  vi.useFakeTimers();
  vi.stubGlobal('WebSocket', Line);
  lines.length = 0;
  isServerThere = true;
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
  lines[0].open();
  expect(service.live()).toBe(true);
  isServerThere = false;
  vi.advanceTimersByTime(60_000);
  expect(service.live()).toBe(true);
  vi.advanceTimersByTime(20_000);
  expect(service.live()).toBe(false);
  expect(lines.map(({ sent }) => sent.length)).toEqual([2, 0]);

  wsResponse.mockClear();
  lines[0].tell('{"late":true}');
  lines[0].lose();
  vi.advanceTimersByTime(10_000);
  expect(wsResponse).not.toHaveBeenCalled();
  isServerThere = true;
  lines[1].open();
  expect(lines[1].sent).toEqual(['{"all":"vehicles"}']);
  expect([service.live(), lines.length]).toEqual([true, 2]);
});

it('a silent socket is kept if the server responds, also after a reconnect', () => {
  lines[0].open();
  lines[0].lose();
  vi.advanceTimersByTime(1000);
  lines[1].open();
  for (let minute = 0; minute < 60; minute++) {
    vi.advanceTimersByTime(60_000);
    expect(service.live()).toBe(true);
  }
  expect(lines).toHaveLength(2);
  expect(lines[1].sent).toHaveLength(1 + 60);
});

it('a slow socket is kept if every response takes long', () => {
  isServerThere = false;
  lines[0].open();
  for (let round = 0; round < 10; round++) {
    vi.advanceTimersByTime(115_000);
    lines[0].tell(fleet);
    vi.advanceTimersByTime(65_000);
    expect([service.live(), lines.length]).toEqual([true, 1]);
  }
  expect(lines[0].sent).toHaveLength(1 + 10);
});

it('a lost socket is detected soon after the device wakes up', () => {
  lines[0].open();
  isServerThere = false;
  vi.setSystemTime(Date.now() + 8 * 3_600_000);
  vi.advanceTimersByTime(20_000);
  expect([service.live(), lines.length]).toEqual([false, 2]);
});

it("correcting the system clock doesn't delay the detection of a lost socket", () => {
  lines[0].open();
  isServerThere = false;
  vi.setSystemTime(Date.now() - 3_600_000);
  vi.advanceTimersByTime(90_000);
  expect([service.live(), lines.length]).toEqual([false, 2]);
});

it("a socket without vehicle data isn't live, and is replaced", () => {
  isServerThere = false;
  lines[0].open();
  for (const nonsense of ['Bad gateway', 'null', '{"message":"Internal server error"}']) lines[0].tell(nonsense);
  expect([service.isAlive('livetrack'), service.live()]).toEqual([true, false]);
  vi.advanceTimersByTime(120_000);
  expect(lines).toHaveLength(2);
});

it('only requests for a whole fleet get more time with each attempt', () => {
  isServerThere = false;
  const secondsToNext = (isOpening: boolean) => {
    const [begin, before] = [Date.now(), lines.length];
    if (isOpening) lines.at(-1)!.open();
    while (lines.length === before) vi.advanceTimersByTime(1000);
    return (Date.now() - begin) / 1000;
  };
  expect([false, false, true, true].map(secondsToNext)).toEqual([30, 30, 300, 300]);
  service.connectSocket({ dashboardVin: '' }, 'livetrack');
  expect([true, true, true, false].map(secondsToNext)).toEqual([120, 240, 300, 30]);
  service.connectSocket({ dashboardVin: 'BUS1' }, 'livetrack');
  expect([true, true, false, true].map(secondsToNext)).toEqual([30, 30, 30, 30]);
});
