import { computed, effect, inject, linkedSignal, signal, Signal, untracked } from '@angular/core';
import { defer, of, repeat, timeout } from 'rxjs';
import { edition } from '@env/editions';
import { environment } from '@env/environment';
import { normalizeRecord, LiveFleet } from '@app/services/live/live-fleet';
import type { LiveMessage, LiveRecord } from '@app/services/live/live-record';
import { WebsocketService } from '@app/services/live/websocket.service';
import { post } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';

/** Milliseconds from a response to the next request, while the vehicle is polled. */
export const pollInterval = 10_000;

interface LatestRecord {
  record?: LiveRecord;
  /** Whether the vehicle has reported since it was selected. */
  isLive: boolean;
}

/**
 * Follows one vehicle as closely as its device can report. Its records come with the live fleet. They are polled if the
 * user has no fleet, or while the socket is down. A vehicle that another company shares is polled too, in the name of
 * the account that shares it (`sharedBy`).
 */
export function followVehicle(vehicle: Signal<LiveRecord | undefined>, sharedBy: Signal<string | undefined>) {
  const fleet = inject(LiveFleet);
  const server = inject(Server);
  const session = inject(Session);
  const websocket = inject(WebsocketService);

  const vin = computed(() => vehicle()?.vin ?? '');
  const fleetRecord = computed(() => fleet.getRecord(vin()));
  /** The last record that was polled, or came through a socket for this vehicle only. */
  const ownRecord = signal<LiveRecord | undefined>(undefined);
  const failed = signal(false);
  const foreignAccount = computed(() => (fleetRecord() ? undefined : sharedBy()));

  /** Returns whether the message contains the vehicle. */
  const receiveMessage = (message: LiveMessage | null) => {
    const record = message?.liveDatas?.[vin()];
    if (record) ownRecord.set(normalizeRecord(record));
    return !!record;
  };

  /** The newest of both records. */
  const latest = linkedSignal<{ vin: string; fleetRecord?: LiveRecord; ownRecord?: LiveRecord }, LatestRecord>({
    source: () => ({ vin: vin(), fleetRecord: fleetRecord(), ownRecord: ownRecord() }),
    computation: (source, previous) => {
      const isOtherVehicle = previous?.source.vin !== source.vin;
      if (!previous || isOtherVehicle) return { record: source.fleetRecord ?? untracked(vehicle), isLive: false };
      const changedKey = (['ownRecord', 'fleetRecord'] as const).find(
        key => source[key] && source[key] !== previous.source[key],
      );
      const record = changedKey ? source[changedKey] : previous.value.record;
      const hasReported = record?.timeStamp !== previous.value.record?.timeStamp;
      return { record, isLive: previous.value.isLive || hasReported };
    },
  });

  const buildRequest = (mode: 'liveTrackConnect' | 'liveTrackDisConnect') => {
    const { make, model, imeiNo } = latest().record!;
    const delay = session.getData('appSettings')?.liveTrackingDelay;
    const account = foreignAccount();
    const { companyId, userId } = account ? { companyId: account, userId: account } : session.user();
    return {
      dashboardVin: vin(),
      defaultInterval: delay,
      make,
      model,
      delay,
      ImeiNo: imeiNo,
      entryPoint: environment.app.entryPoint,
      Check: false,
      emailId: userId,
      branchID: companyId,
      companyID: companyId,
      mode,
    };
  };

  /** In some editions, the live socket sends only the vehicle that the user follows, not the fleet. */
  const hasOwnSocket = edition().liveSocket === 'followed';
  const isPolling = computed(() => {
    if (hasOwnSocket) return false;
    const isMissingInFleet = fleet.loaded() && !fleetRecord();
    return !!foreignAccount() || !websocket.live() || isMissingInFleet;
  });

  // Make the device report more often while the user follows the vehicle through the fleet's socket.
  effect(onCleanup => {
    if (!vin() || hasOwnSocket || foreignAccount() || !websocket.live()) return;
    untracked(() => websocket.reSendRequest(buildRequest('liveTrackConnect')));
    const endRequest = untracked(() => buildRequest('liveTrackDisConnect'));
    onCleanup(() => {
      if (websocket.isAlive('livetrack')) websocket.reSendRequest(endRequest);
    });
  });

  // Open a socket for this vehicle only.
  effect(onCleanup => {
    if (!vin() || !hasOwnSocket) return;
    const [startRequest, endRequest] = untracked(() => [
      buildRequest('liveTrackConnect'),
      buildRequest('liveTrackDisConnect'),
    ]);
    websocket.setProductService({ wsResponse: receiveMessage });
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
    const body = untracked(() => ({ ...buildRequest('liveTrackConnect'), vin: vin() }));
    const polling = defer(() => server.loadRecord<LiveMessage>(post('/Dashboarddata/vehicle', body)))
      .pipe(timeout({ first: 30_000, with: () => of(null) }), repeat({ delay: pollInterval }))
      .subscribe(message => failed.set(!receiveMessage(message)));
    onCleanup(() => {
      polling.unsubscribe();
      failed.set(false);
    });
  });

  return {
    record: computed(() => latest().record),
    isLive: computed(() => latest().isLive),
    /** Whether the last poll returned no record of the vehicle. */
    failed: failed.asReadonly(),
    /** Whether the vehicle's own socket is down, after the vehicle has reported through it. */
    isDisconnected: computed(() => hasOwnSocket && latest().isLive && !websocket.live()),
  };
}
