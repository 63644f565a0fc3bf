import { Injectable, signal } from '@angular/core';
import { environment } from '@env/environment';
import { LiveMessage } from './live-record';
import { parseJson } from '../json';
import { monotonicNow } from '../monotonic-clock';
import { describeResponse } from '../server/describe-response';
import { warnOnce } from '../server/response-warnings';

/** The server's socket endpoints. We only read messages from `livetrack`, and only check that socket for silence. */
type SocketName = 'livetrack' | 'alertsmanagerendpoint';

/** A screen or service that receives the live messages. */
export interface LiveConsumer {
  wsResponse(message: LiveMessage): void;
}

/**
 * Delay before each scheduled attempt to reopen a closed socket, in milliseconds. The last value applies to all further
 * attempts.
 */
const reconnectDelays = [1_000, 2_000, 5_000, 10_000, 30_000];

/**
 * In milliseconds:
 * - `opening`: how long a socket may take to open, and then to answer a request for a single vehicle
 * - `silence`: how long an open socket may stay silent before we repeat the request
 * - `checkInterval`: how often we check for either
 */
const timeouts = { opening: 30_000, silence: 60_000, checkInterval: 10_000 };

/**
 * Returns how long to wait for the first response, in milliseconds. A large fleet can take minutes on a slow
 * connection, so requests for a whole fleet get more time after each failed attempt, up to five minutes.
 */
function getFirstResponseTimeout(request: object, failedAttempts: number) {
  const isForOneVehicle = 'dashboardVin' in request && request.dashboardVin;
  return isForOneVehicle ? timeouts.opening : Math.min(120_000 * (failedAttempts + 1), 300_000);
}

interface Connection {
  socket: WebSocket;
  /** Sent whenever the socket opens, including after a reconnect, and repeated if the socket goes silent. */
  request: object;
  /**
   * When the request was first sent over this socket, as a `monotonicNow()` time. Until the socket opens, this is when
   * the socket was created.
   */
  requestedAt: number;
  /** Number of automatic reconnects since vehicle data last arrived. */
  failedAttempts: number;
  /**
   * When we stop waiting for a silent connection, as a `monotonicNow()` time. We then repeat the request, or replace
   * the socket if we're already waiting for a response. A single timer wouldn't be reliable, because timers may stop
   * while a device sleeps.
   */
  deadline: number;
  /** Whether we're still waiting for vehicle data in response to `request`. */
  awaitsResponse: boolean;
  /** How long the first response took, in milliseconds. With a large fleet, later responses may take just as long. */
  firstResponseDuration: number;
  /** Timer for the next silence check, or for the next reconnection attempt if the socket has closed. */
  timer?: ReturnType<typeof setTimeout>;
}

/**
 * Manages the live sockets, and keeps reconnecting lost ones until `disConnectSocket` is called. For `livetrack`, that
 * includes dead connections that the browser still reports as open because there was no `close` event.
 */
@Injectable({ providedIn: 'root' })
export class WebsocketService {
  private readonly connections = new Map<SocketName, Connection>();
  private queuedLiveRequests: object[] = [];
  private consumer: LiveConsumer = { wsResponse: () => undefined };

  /**
   * Whether the live socket is delivering vehicle data. An open socket or other messages don't prove that, because they
   * may come from a gateway whose backend is down.
   */
  readonly isReceiving = signal(false);

  /** Sends all further live messages to this consumer instead of the previous one. */
  setProductService(consumer: LiveConsumer) {
    this.consumer = consumer;
  }

  connectSocket(request: object, name: SocketName) {
    this.close(name);
    this.open(request, name, 0);
  }

  /** Connects a socket, unless it is already open or connecting. */
  connectIfClosed(request: object, name: SocketName) {
    const state = this.connections.get(name)?.socket.readyState ?? WebSocket.CLOSED;
    const isOpenOrConnecting = state <= WebSocket.OPEN;
    if (!isOpenOrConnecting) this.connectSocket(request, name);
  }

  /** Sends a request over the live socket. If the socket isn't open, queues the request until it is. */
  reSendRequest(request: object) {
    const socket = this.connections.get('livetrack')?.socket;
    if (socket?.readyState === WebSocket.OPEN) socket.send(JSON.stringify(request));
    else this.queuedLiveRequests.push(request);
  }

  /** Reconnects a lost socket immediately, without waiting for the next scheduled attempt. */
  retryNow(name: SocketName) {
    const connection = this.connections.get(name);
    if (connection?.socket.readyState !== WebSocket.CLOSED) return;
    clearTimeout(connection.timer);
    this.open(connection.request, name, connection.failedAttempts);
  }

  isAlive(name: SocketName) {
    return this.connections.get(name)?.socket.readyState === WebSocket.OPEN;
  }

  disConnectSocket(name: SocketName) {
    this.close(name);
    if (name === 'livetrack') this.queuedLiveRequests = [];
  }

  private close(name: SocketName) {
    const connection = this.connections.get(name);
    if (!connection) return;
    this.connections.delete(name);
    clearTimeout(connection.timer);
    connection.socket.close();
    if (name === 'livetrack') this.isReceiving.set(false);
  }

  private open(request: object, name: SocketName, failedAttempts: number) {
    const socket = new WebSocket(`${environment.serverUrl.websocket}/${name}`);
    const now = monotonicNow();
    const connection: Connection = {
      socket,
      request,
      requestedAt: now,
      failedAttempts,
      deadline: now + timeouts.opening,
      awaitsResponse: true,
      firstResponseDuration: 0,
    };
    this.connections.set(name, connection);
    if (name === 'livetrack') this.scheduleCheck(connection);

    // Ignore events from a socket that has since been closed or replaced.
    const isCurrent = () => this.connections.get(name) === connection;
    socket.onopen = () => {
      if (isCurrent()) this.sendRequests(connection, name);
    };
    socket.onmessage = ({ data }) => {
      if (isCurrent() && name === 'livetrack') this.handleMessage(connection, data);
    };
    socket.onclose = () => {
      if (isCurrent()) this.scheduleReconnect(connection, name);
    };
  }

  private sendRequests(connection: Connection, name: SocketName) {
    const { socket, request, failedAttempts } = connection;
    connection.requestedAt = monotonicNow();
    connection.deadline = connection.requestedAt + getFirstResponseTimeout(request, failedAttempts);
    socket.send(JSON.stringify(request));
    if (name !== 'livetrack') return;
    const queuedRequests = this.queuedLiveRequests;
    this.queuedLiveRequests = [];
    for (const queuedRequest of queuedRequests) socket.send(JSON.stringify(queuedRequest));
  }

  private handleMessage(connection: Connection, data: string) {
    const message = parseJson<LiveMessage>(data);
    if (!message) return;
    if (message.liveDatas) {
      const now = monotonicNow();
      connection.failedAttempts = 0;
      connection.awaitsResponse = false;
      connection.firstResponseDuration ||= now - connection.requestedAt;
      connection.deadline = now + timeouts.silence;
      this.isReceiving.set(true);
    }
    const isUnexpected = message.liveDatas === undefined;
    if (isUnexpected) warnOnce(`Unexpected live message: ${describeResponse(message)}. Expected "liveDatas".`);
    this.consumer.wsResponse(message);
  }

  private scheduleReconnect(connection: Connection, name: SocketName) {
    const { request, failedAttempts } = connection;
    if (name === 'livetrack') this.isReceiving.set(false);
    clearTimeout(connection.timer);
    const delay = reconnectDelays[Math.min(failedAttempts, reconnectDelays.length - 1)];
    connection.timer = setTimeout(() => this.open(request, name, failedAttempts + 1), delay);
  }

  /**
   * Checks the live connection at regular intervals. If it has gone silent, repeats the request, or replaces the socket
   * if we're already waiting for a response.
   */
  private scheduleCheck(connection: Connection) {
    connection.timer = setTimeout(() => {
      const isSilent = monotonicNow() >= connection.deadline;
      if (isSilent && connection.awaitsResponse) {
        this.close('livetrack');
        this.open(connection.request, 'livetrack', connection.failedAttempts + 1);
        return;
      }
      if (isSilent) this.repeatRequest(connection);
      this.scheduleCheck(connection);
    }, timeouts.checkInterval);
  }

  private repeatRequest(connection: Connection) {
    const maxResponseDuration = Math.min(2 * connection.firstResponseDuration, 4 * timeouts.silence);
    connection.awaitsResponse = true;
    connection.deadline = monotonicNow() + maxResponseDuration;
    connection.socket.send(JSON.stringify(connection.request));
  }
}
