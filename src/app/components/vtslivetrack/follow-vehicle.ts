import { computed, effect, inject, linkedSignal, signal, Signal, untracked } from '@angular/core';
import { defer, of, repeat, timeout } from 'rxjs';
import { edition } from '@env/editions';
import { environment } from '@env/environment';
import { normalizeInPlace, LiveFleet } from '@app/services/live/live-fleet';
import type { LiveMessage, LiveRecord } from '@app/services/live/live-record';
import { WebsocketService } from '@app/services/live/websocket.service';
import { post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';

/** How long to wait after a response before polling again, in milliseconds. */
export const pollInterval = 10_000;
/** How long to wait for a response before a poll counts as failed, in milliseconds. */
const pollTimeout = 30_000;

/** A vehicle's latest records: one from the live fleet, and one received just for this vehicle. */
interface VehicleRecords {
  vin: string;
  fleetRecord?: LiveRecord;
  /**
   * Received by polling for this vehicle, or through a socket of its own. After a switch to another vehicle, the
   * previous vehicle's record stays here until a new one arrives.
   */
  separateRecord?: LiveRecord;
}

interface VehicleState {
  record?: LiveRecord;
  /** Whether a new report has arrived since we started following the vehicle. */
  isLive: boolean;
}

/**
 * Returns the live state of one vehicle. In most editions, the state comes from the live fleet, and we make the device
 * report more often. If the fleet doesn't contain the vehicle, or while the fleet's socket is down, we poll for the
 * vehicle instead. The other editions open a socket just for this vehicle.
 *
 * If another company has shared a vehicle that isn't in the user's own fleet, requests use that company's account
 * (`sharedBy`).
 */
export function followVehicle(vehicle: Signal<LiveRecord | undefined>, sharedBy: Signal<string | undefined>) {
  const fleet = inject(LiveFleet);
  const server = inject(Server);
  const session = inject(Session);
  const websocket = inject(WebsocketService);

  const vin = computed(() => vehicle()?.vin ?? '');
  const fleetRecord = computed(() => fleet.getRecord(vin()));
  const separateRecord = signal<LiveRecord | undefined>(undefined);
  const sharingAccount = computed(() => (fleetRecord() ? undefined : sharedBy()));
  const hasPollFailed = signal(false);

  const vehicleState = linkedSignal<VehicleRecords, VehicleState>({
    source: () => ({ vin: vin(), fleetRecord: fleetRecord(), separateRecord: separateRecord() }),
    computation: (records, previous) => {
      const isSameVehicle = previous?.source.vin === records.vin;
      if (!isSameVehicle) return { record: records.fleetRecord ?? untracked(vehicle), isLive: false };
      const { record: previousRecord, isLive: wasLive } = previous.value;
      const record = findNewRecord(records, previous.source) ?? previousRecord;
      const hasReported = record?.timeStamp !== previousRecord?.timeStamp;
      return { record, isLive: wasLive || hasReported };
    },
  });

  /** Stores the followed vehicle's record. Returns `false` if the message doesn't contain one. */
  const storeRecord = (message: LiveMessage | null) => {
    const record = message?.liveDatas?.[vin()];
    if (record) separateRecord.set(normalizeInPlace(record));
    return !!record;
  };

  const buildRequestBody = (mode: 'liveTrackConnect' | 'liveTrackDisConnect') => {
    const { make, model, imeiNo } = vehicleState().record!;
    const reportInterval = session.getData('appSettings')?.liveTrackingDelay;
    const accountId = sharingAccount();
    const { companyId, userId } = accountId ? { companyId: accountId, userId: accountId } : session.user();
    return {
      dashboardVin: vin(),
      defaultInterval: reportInterval,
      make,
      model,
      delay: reportInterval,
      ImeiNo: imeiNo,
      entryPoint: environment.app.entryPoint,
      Check: false,
      emailId: userId,
      branchID: companyId,
      companyID: companyId,
      mode,
    };
  };

  /** Whether the live socket only covers the followed vehicle. In most editions, it covers the whole fleet. */
  const hasSeparateSocket = edition().liveSocket === 'followed';
  const isPolling = computed(() => {
    if (hasSeparateSocket) return false;
    const isMissingInFleet = fleet.loaded() && !fleetRecord();
    return !!sharingAccount() || !websocket.isReceiving() || isMissingInFleet;
  });

  // While we follow the vehicle through the fleet's socket, make its device report more often.
  effect(onCleanup => {
    if (!vin() || hasSeparateSocket || sharingAccount() || !websocket.isReceiving()) return;
    untracked(() => websocket.reSendRequest(buildRequestBody('liveTrackConnect')));
    const endRequest = untracked(() => buildRequestBody('liveTrackDisConnect'));
    onCleanup(() => {
      if (websocket.isAlive('livetrack')) websocket.reSendRequest(endRequest);
    });
  });

  // In editions without a socket for the whole fleet, open one for this vehicle.
  effect(onCleanup => {
    if (!vin() || !hasSeparateSocket) return;
    const startRequest = untracked(() => buildRequestBody('liveTrackConnect'));
    const endRequest = untracked(() => buildRequestBody('liveTrackDisConnect'));
    websocket.setProductService({ wsResponse: storeRecord });
    websocket.connectSocket(
      { ...startRequest, ImeiNo: '', emailId: startRequest.companyID, mode: 'dashboardData' },
      'livetrack',
    );
    onCleanup(() => {
      if (websocket.isAlive('livetrack')) websocket.reSendRequest(endRequest);
      websocket.disConnectSocket('livetrack');
    });
  });

  // Poll for the vehicle's record while the fleet's socket doesn't deliver it.
  effect(onCleanup => {
    if (!vin() || !isPolling()) return;
    const body = untracked(() => ({ ...buildRequestBody('liveTrackConnect'), vin: vin() }));
    const polling = defer(() => server.loadRecord<LiveMessage>(post('/Dashboarddata/vehicle', body)))
      .pipe(timeout({ first: pollTimeout, with: () => of(null) }), repeat({ delay: pollInterval }))
      .subscribe(message => {
        const hasRecord = storeRecord(message);
        hasPollFailed.set(!hasRecord);
      });
    onCleanup(() => {
      polling.unsubscribe();
      hasPollFailed.set(false);
    });
  });

  return {
    record: computed(() => vehicleState().record),
    isLive: computed(() => vehicleState().isLive),
    /** Whether the last poll failed to return a record for the vehicle. */
    hasPollFailed: hasPollFailed.asReadonly(),
    /** Whether the vehicle's own socket is down. Stays `false` until the vehicle has reported through it. */
    isDisconnected: computed(() => hasSeparateSocket && vehicleState().isLive && !websocket.isReceiving()),
  };
}

/** Returns the record that is new since `previous`, if any. */
function findNewRecord({ separateRecord, fleetRecord }: VehicleRecords, previous: VehicleRecords) {
  if (separateRecord && separateRecord !== previous.separateRecord) return separateRecord;
  if (fleetRecord && fleetRecord !== previous.fleetRecord) return fleetRecord;
  return undefined;
}
