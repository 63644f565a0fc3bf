import { Injectable, signal } from '@angular/core';
import { environment } from '@env/environment';
import { LiveMessage } from './live-record';
import { parseJson } from '../json';
import { monotonicNow } from '../monotonic-clock';
import { describeResponse } from '../server/describe-response';
import { warnOnce } from '../server/response-warnings';

/**
 * Names of the sockets. The app only reads `livetrack`: it ignores the messages of the other socket, and doesn't check
 * whether that socket is silent.
 */
type SocketName = 'livetrack' | 'alertsmanagerendpoint';

/** A screen or service that receives the live messages. */
export interface LiveConsumer {
  wsResponse(message: LiveMessage): void;
}

/** Milliseconds before each attempt to reconnect. The last value applies to all further attempts. */
const reconnectDelays = [1_000, 2_000, 5_000, 10_000, 30_000];

/**
 * In milliseconds: how long a socket may take to open, how long an open one may be silent before the request is sent
 * again, and how often this is checked.
 */
const timeouts = { opening: 30_000, silence: 60_000, checkInterval: 10_000 };

/**
 * Returns how long the first response may take, in milliseconds. A large fleet on a slow connection takes minutes, so
 * every attempt gets more time than the one before.
 */
function getFirstResponseTimeout(request: object, failedAttempts: number) {
  const isForOneVehicle = 'dashboardVin' in request && request.dashboardVin;
  return isForOneVehicle ? timeouts.opening : Math.min(120_000 * (failedAttempts + 1), 300_000);
}

interface Connection {
  socket: WebSocket;
  /** Sent when the socket opens, and again after a reconnect. */
  request: object;
  /**
   * When the request was sent, as a `monotonicNow()` time. Until the socket opens, this is when the socket was created.
   */
  requestedAt: number;
  /** Number of attempts in a row that delivered no vehicle data. */
  failedAttempts: number;
  /**
   * When a silent connection counts as lost, as a `monotonicNow()` time. A timer wouldn't be reliable, because timers
   * may stop while a device sleeps.
   */
  deadline: number;
  /** Whether a request was sent and no vehicle data has arrived since. */
  awaitsResponse: boolean;
  /** How long the first response took, in milliseconds. Later responses of a large fleet may take as long. */
  firstResponseDuration: number;
  /** Timer of the next check of an open socket, or of the next attempt to reconnect. */
  timer?: ReturnType<typeof setTimeout>;
}

/**
 * Manages the live sockets. Reconnects lost sockets until `disConnectSocket` is called. This includes connections that
 * were interrupted without a `close` event, which the browser still reports as open.
 */
@Injectable({ providedIn: 'root' })
export class WebsocketService {
  private readonly connections = new Map<SocketName, Connection>();
  private queuedLiveRequests: object[] = [];
  private consumer: LiveConsumer = { wsResponse: () => undefined };

  /**
   * Whether vehicle data is arriving. An open socket or other messages aren't enough, because they may come from a
   * gateway whose server is down.
   */
  readonly isReceiving = signal(false);

  /** Sets the consumer of all further messages. It replaces the previous one. */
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

  /** Sends a request to the live socket, or queues it until the socket is open. */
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

    // A replaced socket may still fire events. They are ignored.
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
   * Checks the live connection regularly. Repeats the request if the connection is silent, and replaces the socket if
   * the repeated request gets no response either.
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
