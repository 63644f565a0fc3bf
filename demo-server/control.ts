import type { LiveMessage, LiveRecord } from '@app/services/live/live-record';
import { addStudents } from './world/create-school.ts';
import { updateDurations } from './world/driving.ts';
import { addCompany, addFleet } from './world/fleet.ts';
import { addMarkup } from './world/markup.ts';
import type { World } from './world.ts';

interface ReceivedRequest {
  method: string;
  path: string;
  query: unknown;
  body: unknown;
}

/** Replaces or delays the responses to upcoming requests for a path. */
interface ResponseOverride {
  path: string;
  /** Leave this out to send the normal response, e.g. when only delaying it. */
  status?: number;
  body?: unknown;
  /** Milliseconds */
  delay?: number;
  /** How many more requests the override applies to. */
  remainingUses: number;
}

/** What the operations need from the running server. */
interface ServerControls {
  restart(): void;
  world(): World;
  closeSockets(): void;
  sendToSockets(message: LiveMessage): void;
  setClockRunning(isRunning: boolean): void;
}

/**
 * Creates the operations that simulate failures and events. Tests call them as methods of `demo`. They are also
 * available over HTTP, with the arguments as a JSON array: `curl localhost:4300/demo/fail -d '["/login/test", 503]'`.
 *
 * An operation's `path` can be any part of the requested path, as long as it consists of whole segments. For example,
 * "/login/checkcompany" matches "/fleettracking/login/checkcompany/9000000012".
 */
export function createControl(server: ServerControls) {
  let overrides: ResponseOverride[] = [];
  let receivedRequests: ReceivedRequest[] = [];
  let settingsOverlay: object = {};
  let areSocketsRefused = false;

  const operations = {
    /** Restores the initial data and normal responses. */
    reset() {
      overrides = [];
      receivedRequests = [];
      settingsOverlay = {};
      areSocketsRefused = false;
      server.restart();
    },

    /** Makes the next `times` requests for a path fail, or all of them by default. */
    fail(path: string, status = 500, times = Infinity) {
      overrides.push({ path, status, body: '', remainingUses: times });
    },

    /** Responds to the next `times` requests for a path with `body`, or to all of them by default. */
    respondWith(path: string, body: unknown, times = Infinity) {
      overrides.push({ path, status: 200, body, remainingUses: times });
    },

    delay(path: string, milliseconds: number, times = Infinity) {
      overrides.push({ path, delay: milliseconds, remainingUses: times });
    },

    /** Undoes `fail`, `respondWith` and `delay`, but keeps the data. */
    recover() {
      overrides = [];
    },

    /** Overrides app settings, e.g. `{ app: { appName: 'FMS' } }` to switch to another edition. */
    settings(overlay: object) {
      settingsOverlay = overlay;
    },

    /** Returns the requests received for a path (by default, for any path), oldest first. */
    requests: (path = '') => receivedRequests.filter(request => includesPath(request.path, path)),

    /** Closes the live sockets and refuses new ones. Pass `false` to accept connections again. */
    refuseSockets(refuse = true) {
      areSocketsRefused = refuse;
      if (refuse) server.closeSockets();
    },

    /** Sends any message to all live sockets. */
    pushMessage: (message: LiveMessage) => server.sendToSockets(message),

    /** Changes a vehicle's live record and pushes it to the clients that follow the vehicle. */
    changeLiveRecord(plateNo: string, change: Partial<LiveRecord>) {
      const vehicle = server.world().vehicles.find(({ record }) => record.plateNo === plateNo);
      if (!vehicle) throw new Error(`There is no vehicle ${plateNo}`);
      Object.assign(vehicle.record, change);
      server.world().events.emit('vehicleChanged', vehicle);
    },

    /** Fast-forwards the simulation: vehicles drive and report as if this many seconds had passed. */
    passTime(seconds: number) {
      for (let second = 0; second < seconds; second++) server.world().events.emit('timePassed', 1);
    },

    /** Starts or stops the clock. While it runs, vehicles drive and report in real time. */
    runClock: (isRunning = true) => server.setClockRunning(isRunning),

    /**
     * Adds the company "bench" with a very large fleet. Log in as user "bench", with the usual password for fleet
     * owners.
     */
    addLargeFleet(vehicleCount = 10_000, reportsPerSecond = 20) {
      const world = server.world();
      addCompany(world, 'bench', 'Benchmark').reportsPerSecond = reportsPerSecond;
      addFleet(world, 'bench', vehicleCount);
      // Calculating the durations for the first time takes several seconds. Do it here, so the first login doesn't have
      // to wait.
      world.fleet('bench').forEach(updateDurations);
    },

    /** Adds HTML to some names and notes, to check that the app displays it as plain text. */
    addMarkup: () => addMarkup(server.world()),

    /** Adds students to the school, with their parents and tags. */
    addStudents: (count = 3000) => addStudents(server.world(), count),
  };

  return {
    operations,
    getSettingsOverlay: () => settingsOverlay,
    refusesSockets: () => areSocketsRefused,

    recordRequest(request: ReceivedRequest) {
      receivedRequests.push(request);
    },

    /**
     * Returns how to override the response to a request, if at all. A replacement and a delay can come from different
     * overrides and apply together. For each of them, the newest matching override wins, and only that one counts as
     * used.
     */
    useOverrides(requestPath: string): Pick<ResponseOverride, 'status' | 'body' | 'delay'> {
      const matchingOverrides = overrides.filter(
        ({ path, remainingUses }) => remainingUses > 0 && includesPath(requestPath, path),
      );
      const replacement = matchingOverrides.findLast(({ status }) => status !== undefined);
      const delay = matchingOverrides.findLast(({ delay }) => delay !== undefined);
      if (replacement) replacement.remainingUses--;
      if (delay) delay.remainingUses--;
      return { status: replacement?.status, body: replacement?.body, delay: delay?.delay };
    },
  };
}

export type Control = ReturnType<typeof createControl>;
export type Demo = Control['operations'];

/** Whether `path` contains `part` as whole segments: "/login/test" includes "/login", but not "/log". */
const includesPath = (path: string, part: string) => `${path}/`.includes(`${part.replace(/\/$/, '')}/`);
