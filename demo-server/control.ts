import type { LiveMessage, LiveRecord } from '@app/services/live/live-record';
import { updateDurations } from './world/driving.ts';
import { addCompany, addFleet } from './world/fleet.ts';
import { addMarkup } from './world/markup.ts';
import { addStudents } from './world/school-beginnings.ts';
import type { World } from './world.ts';

interface ReceivedRequest {
  method: string;
  path: string;
  query: unknown;
  body: unknown;
}

/** What becomes of the next requests on a path, in place of the usual answer. */
interface Exception {
  path: string;
  status?: number;
  body?: unknown;
  milliseconds?: number;
  times: number;
}

/** What the control reaches in the running server. */
interface Host {
  restart(): void;
  world(): World;
  dropSockets(): void;
  push(message: LiveMessage): void;
  move(isMoving: boolean): void;
}

/**
 * Lets tests and people change what the server does. People call an operation by HTTP, with its arguments as a
 * JSON list: `curl localhost:4300/demo/fail -d '["/login/test", 503]'`.
 *
 * A path names whole segments of an address, wherever they stand: "/login/checkcompany" covers all numbers.
 */
export function createControl(host: Host) {
  let exceptions: Exception[] = [];
  let received: ReceivedRequest[] = [];
  let settings: object = {};
  let refusesSockets = false;

  const operations = {
    /** The world as it was at the start, and no exceptions. */
    reset() {
      exceptions = [];
      received = [];
      settings = {};
      refusesSockets = false;
      host.restart();
    },
    fail(path: string, status = 500, times = Infinity) {
      exceptions.push({ path, status, body: '', times });
    },
    answer(path: string, body: unknown, times = Infinity) {
      exceptions.push({ path, status: 200, body, times });
    },
    delay(path: string, milliseconds: number, times = Infinity) {
      exceptions.push({ path, milliseconds, times });
    },
    /** The usual answers again. */
    recover() {
      exceptions = [];
    },
    /** Lays settings over those of the app, so that one build serves any edition: `{ app: { appName: 'FMS' } }`. */
    settings(overlay: object) {
      settings = overlay;
    },
    /** The requests received on a path, oldest first. */
    requests: (path = '') => received.filter(request => covers(path, request.path)),
    /** Closes the live sockets; new ones are refused until this is called with false. */
    refuseSockets(refuse = true) {
      refusesSockets = refuse;
      if (refuse) host.dropSockets();
    },
    /** Sends a message to everybody on the live socket, whatever it holds. */
    pushMessage: (message: LiveMessage) => host.push(message),
    /** Changes a vehicle's live record and tells those who follow the company. */
    changeLiveRecord(plateNo: string, change: Partial<LiveRecord>) {
      const vehicle = host.world().vehicles.find(({ record }) => record.plateNo === plateNo);
      if (!vehicle) throw new Error(`There is no vehicle ${plateNo}`);
      Object.assign(vehicle.record, change);
      host.world().events.emit('vehicleReported', vehicle);
    },
    /** Lets time pass at once: vehicles drive and report. */
    passTime(seconds: number) {
      for (let passed = 0; passed < seconds; passed++) host.world().events.emit('timePassed', 1);
    },
    /** Lets time pass by itself, or stops it. */
    runClock: (isMoving = true) => host.move(isMoving),
    /** Adds the company "bench", whose fleet is too large for every day. Its login is like that of the others. */
    addLargeFleet(vehicles = 10_000, reportsPerSecond = 20) {
      const world = host.world();
      addCompany(world, 'bench', 'Benchmark').reportsPerSecond = reportsPerSecond;
      addFleet(world, 'bench', vehicles);
      // It takes some seconds the first time, for which no login should wait.
      world.fleet('bench').forEach(updateDurations);
    },
    /** Adds names with markup to the world. */
    addMarkup: () => addMarkup(host.world()),
    /** Adds pupils to the school, with their parents and tags. */
    addStudents: (count = 3000) => addStudents(host.world(), count),
  };

  return {
    operations,
    settings: () => settings,
    refusesSockets: () => refusesSockets,
    /** Records a request, and finds what is to happen instead of the usual answer. */
    receive(request: ReceivedRequest) {
      received.push(request);
      const found = exceptions.filter(({ path, times }) => times > 0 && covers(path, request.path));
      const answering = found.findLast(({ status }) => status !== undefined);
      const delaying = found.findLast(({ milliseconds }) => milliseconds !== undefined);
      for (const exception of [answering, delaying]) if (exception) exception.times--;
      return { status: answering?.status, body: answering?.body, milliseconds: delaying?.milliseconds };
    },
  };
}

export type Demo = ReturnType<typeof createControl>['operations'];

const covers = (path: string, address: string) => `${address}/`.includes(`${path.replace(/\/$/, '')}/`);
