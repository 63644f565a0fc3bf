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

/** Milliseconds from a response to the next request, while the vehicle is polled. */
export const pollInterval = 10_000;
/** Milliseconds after which a poll without a response counts as failed. */
const pollTimeout = 30_000;

/** The last records of a vehicle: one from the live fleet, and one that was received for this vehicle only. */
interface VehicleRecords {
  vin: string;
  fleetRecord?: LiveRecord;
  /** Record from a poll of this vehicle, or from a separate socket for it. */
  separateRecord?: LiveRecord;
}

interface VehicleState {
  record?: LiveRecord;
  /** Whether the vehicle has reported since it was selected. */
  isLive: boolean;
}

/**
 * Returns the live state of one vehicle, and makes its device report more often. The records come from the live fleet.
 * If the fleet doesn't contain the vehicle, or while the fleet's socket is down, the vehicle is polled. If another
 * company has shared the vehicle, the requests contain the account of that company (`sharedBy`).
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

  /** Stores the vehicle's record from a message. Returns whether the message contains one. */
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

  /** Whether the live socket is for the followed vehicle only. In most editions, it is for the whole fleet. */
  const hasSeparateSocket = edition().liveSocket === 'followed';
  const isPolling = computed(() => {
    if (hasSeparateSocket) return false;
    const isMissingInFleet = fleet.loaded() && !fleetRecord();
    return !!sharingAccount() || !websocket.isReceiving() || isMissingInFleet;
  });

  // Make the device report more often while the user follows the vehicle through the fleet's socket.
  effect(onCleanup => {
    if (!vin() || hasSeparateSocket || sharingAccount() || !websocket.isReceiving()) return;
    untracked(() => websocket.reSendRequest(buildRequestBody('liveTrackConnect')));
    const endRequest = untracked(() => buildRequestBody('liveTrackDisConnect'));
    onCleanup(() => {
      if (websocket.isAlive('livetrack')) websocket.reSendRequest(endRequest);
    });
  });

  // Open a separate socket for this vehicle.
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

  // Poll the vehicle.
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
    /** Whether the last poll returned no record of the vehicle. */
    hasPollFailed: hasPollFailed.asReadonly(),
    /** Whether the separate socket is down, after the vehicle has reported through it. */
    isDisconnected: computed(() => hasSeparateSocket && vehicleState().isLive && !websocket.isReceiving()),
  };
}

/** Returns the record that has been received since the `previous` records, if any. */
function findNewRecord({ separateRecord, fleetRecord }: VehicleRecords, previous: VehicleRecords) {
  if (separateRecord && separateRecord !== previous.separateRecord) return separateRecord;
  if (fleetRecord && fleetRecord !== previous.fleetRecord) return fleetRecord;
  return undefined;
}
