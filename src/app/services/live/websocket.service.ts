import { Injectable, signal } from '@angular/core';
import { environment } from '@env/environment';
import { LiveMessage } from './live-record';
import { parseJson } from '../json';
import { monotonicNow } from '../monotonic-clock';

type SocketName = 'livetrack' | 'alertsmanagerendpoint';

/** The screen or store that takes the live messages. */
export interface LiveConsumer {
  wsResponse(message: LiveMessage): void;
}

const retryAfter = [1_000, 2_000, 5_000, 10_000, 30_000];

/** Milliseconds for a new line, for silence on one that is live, and for the answer to who asks then. */
const patience = { first: 30_000, silence: 60_000, answer: 10_000 };

/** The same for the first answer. A whole fleet may be large and its line slow, so each try gets more than the last. */
function patienceFor(request: object, losses: number) {
  const isForOne = 'dashboardVin' in request && request.dashboardVin;
  return isForOne ? patience.first : Math.min(120_000 * (losses + 1), 300_000);
}

interface Connection {
  socket: WebSocket;
  /** What the server needs to hear again after a lost connection. */
  request: object;
  losses: number;
  /** By the stopwatch, which goes on while a device sleeps; timers may not. */
  trustedUntil: number;
  /** Whether the server owes an answer. */
  isAsked: boolean;
  /** How long its first answer took. That of a very large fleet on a slow line takes as long each time. */
  answeredIn: number;
  /** For the next look at an open line, or the next attempt at a lost one. */
  timer?: ReturnType<typeof setTimeout>;
}

/**
 * The named live sockets. A lost connection is taken up again until `disConnectSocket`, also when its line has died
 * without a word: browsers take such a socket for open.
 */
@Injectable({ providedIn: 'root' })
export class WebsocketService {
  private readonly connections = new Map<SocketName, Connection>();
  private waiting: object[] = [];
  private consumer: LiveConsumer = { wsResponse: () => undefined };

  /**
   * Whether vehicle data arrives. An open socket alone proves nothing, nor do other messages: a gateway may have no server
   * behind it.
   */
  readonly live = signal(false);

  /** The newest consumer gets every message from now on. */
  setProductService(consumer: LiveConsumer) {
    this.consumer = consumer;
  }

  connectSocket(request: object, name: SocketName) {
    this.close(name);
    this.open(request, name, 0);
  }

  /** Leaves a socket alone that is open or about to be. */
  wake(request: object, name: SocketName) {
    const state = this.connections.get(name)?.socket.readyState ?? WebSocket.CLOSED;
    if (state > WebSocket.OPEN) this.connectSocket(request, name);
  }

  /** Sent in order as soon as the socket is open. */
  reSendRequest(request: object) {
    const socket = this.connections.get('livetrack')?.socket;
    if (socket?.readyState === WebSocket.OPEN) socket.send(JSON.stringify(request));
    else this.waiting.push(request);
  }

  /** Ends the pause before the next attempt at a lost connection, because somebody is waiting. */
  retryNow(name: SocketName) {
    const connection = this.connections.get(name);
    if (connection?.socket.readyState !== WebSocket.CLOSED) return;
    clearTimeout(connection.timer);
    this.open(connection.request, name, connection.losses);
  }

  isAlive(name: SocketName) {
    return this.connections.get(name)?.socket.readyState === WebSocket.OPEN;
  }

  disConnectSocket(name: SocketName) {
    this.close(name);
    if (name === 'livetrack') this.waiting = [];
  }

  private close(name: SocketName) {
    const connection = this.connections.get(name);
    if (!connection) return;
    this.connections.delete(name);
    clearTimeout(connection.timer);
    connection.socket.close();
    if (name === 'livetrack') this.live.set(false);
  }

  private open(request: object, name: SocketName, losses: number) {
    const socket = new WebSocket(`${environment.serverUrl.websocket}/${name}`);
    let asked = monotonicNow();
    const trustedUntil = asked + patience.first;
    const connection: Connection = { socket, request, losses, trustedUntil, isAsked: true, answeredIn: 0 };
    const isCurrent = () => this.connections.get(name) === connection;
    this.connections.set(name, connection);
    if (name === 'livetrack') this.watch(connection);

    socket.onopen = () => {
      if (!isCurrent()) return;
      asked = monotonicNow();
      connection.trustedUntil = asked + patienceFor(request, losses);
      socket.send(JSON.stringify(request));
      if (name === 'livetrack') this.waiting.splice(0).forEach(waiting => socket.send(JSON.stringify(waiting)));
    };
    socket.onmessage = ({ data }) => {
      if (!isCurrent() || name !== 'livetrack') return;
      const message = parseJson<LiveMessage>(data);
      if (message?.liveDatas) {
        const now = monotonicNow();
        connection.losses = 0;
        connection.isAsked = false;
        connection.answeredIn ||= Math.min(now - asked, 2 * patience.silence);
        connection.trustedUntil = now + patience.silence;
        this.live.set(true);
      }
      if (message) this.consumer.wsResponse(message);
    };
    socket.onclose = () => {
      if (!isCurrent()) return;
      if (name === 'livetrack') this.live.set(false);
      clearTimeout(connection.timer);
      const pause = retryAfter[Math.min(connection.losses, retryAfter.length - 1)];
      connection.timer = setTimeout(() => this.open(request, name, connection.losses + 1), pause);
    };
  }

  /** Asks for an answer when the line is silent, and replaces the socket when none comes. */
  private watch(connection: Connection) {
    const { socket, request } = connection;
    connection.timer = setTimeout(() => {
      const isSilent = monotonicNow() >= connection.trustedUntil;
      if (isSilent && connection.isAsked) {
        this.close('livetrack');
        this.open(request, 'livetrack', connection.losses + 1);
        return;
      }
      if (isSilent) {
        connection.isAsked = true;
        connection.trustedUntil = monotonicNow() + 2 * connection.answeredIn;
        socket.send(JSON.stringify(request));
      }
      this.watch(connection);
    }, patience.answer);
  }
}
