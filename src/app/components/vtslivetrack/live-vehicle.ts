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

/** Milliseconds between an answer and the next request, while the socket is down. */
export const pollInterval = 10_000;

interface Told {
  record?: LiveRecord;
  /** Whether the vehicle has reported since somebody follows it. */
  isLive: boolean;
}

/**
 * Follows one vehicle as closely as its device can report. It comes with the live fleet; whoever has no fleet, or no
 * socket at the moment, asks for it again and again. So does a user for the vehicle of another company, in the name of
 * the account that shares it.
 */
export function followVehicle(chosen: Signal<LiveRecord | undefined>, sharedBy: Signal<string | undefined>) {
  const fleet = inject(LiveFleet);
  const server = inject(Server);
  const session = inject(Session);
  const websocket = inject(WebsocketService);

  const vin = computed(() => chosen()?.vin ?? '');
  const inFleet = computed(() => fleet.record(vin()));
  /** What only this screen was told. */
  const received = signal<LiveRecord | undefined>(undefined);
  const failed = signal(false);
  const foreignAccount = computed(() => (inFleet() ? undefined : sharedBy()));

  const take = (message: LiveMessage | null) => {
    const record = message?.liveDatas?.[vin()];
    if (record) received.set(normalizeRecord(record));
    return !!record;
  };

  const told = linkedSignal<{ vin: string; inFleet?: LiveRecord; received?: LiveRecord }, Told>({
    source: () => ({ vin: vin(), inFleet: inFleet(), received: received() }),
    computation: (now, before) => {
      if (!before || before.source.vin !== now.vin) return { record: now.inFleet ?? untracked(chosen), isLive: false };
      const newer = (['received', 'inFleet'] as const).find(way => now[way] && now[way] !== before.source[way]);
      const record = newer ? now[newer] : before.value.record;
      return { record, isLive: before.value.isLive || record?.timeStamp !== before.value.record?.timeStamp };
    },
  });

  const request = (mode: 'liveTrackConnect' | 'liveTrackDisConnect') => {
    const { make, model, imeiNo } = told().record!;
    const delay = session.data('appSettings')?.liveTrackingDelay;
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

  const isOwnSocket = edition().liveSocket === 'followed';
  const isPolling = computed(
    () => !isOwnSocket && (!!foreignAccount() || !websocket.live() || (fleet.loaded() && !inFleet())),
  );

  effect(stop => {
    if (!vin() || isOwnSocket || foreignAccount() || !websocket.live()) return;
    untracked(() => websocket.reSendRequest(request('liveTrackConnect')));
    const end = untracked(() => request('liveTrackDisConnect'));
    stop(() => {
      if (websocket.isAlive('livetrack')) websocket.reSendRequest(end);
    });
  });

  effect(stop => {
    if (!vin() || !isOwnSocket) return;
    const [begin, end] = untracked(() => [request('liveTrackConnect'), request('liveTrackDisConnect')]);
    websocket.setProductService({ wsResponse: take });
    websocket.connectSocket({ ...begin, ImeiNo: '', emailId: begin.companyID, mode: 'dashboardData' }, 'livetrack');
    stop(() => {
      if (websocket.isAlive('livetrack')) websocket.reSendRequest(end);
      websocket.disConnectSocket('livetrack');
    });
  });

  effect(stop => {
    if (!vin() || !isPolling()) return;
    const body = untracked(() => ({ ...request('liveTrackConnect'), vin: vin() }));
    const asking = defer(() => server.record<LiveMessage>(post('/Dashboarddata/vehicle', body)))
      .pipe(timeout({ first: 30_000, with: () => of(null) }), repeat({ delay: pollInterval }))
      .subscribe(answer => failed.set(!take(answer)));
    stop(() => {
      asking.unsubscribe();
      failed.set(false);
    });
  });

  return {
    record: computed(() => told().record),
    isLive: computed(() => told().isLive),
    /** Whether the server had nothing to tell when it was last asked. */
    failed: failed.asReadonly(),
    /** Whether the only way on which the vehicle reports is down. */
    isCut: computed(() => isOwnSocket && told().isLive && !websocket.live()),
  };
}
