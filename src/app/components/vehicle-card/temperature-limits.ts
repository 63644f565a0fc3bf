import { computed, effect, ElementRef, inject, Signal, signal } from '@angular/core';
import { serverResource } from '@app/services/server-resource';
import { LiveRecord } from '@app/services/live/live-record';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { findTemperatureLimits, readSetup } from './temperature-setup';
import { temperatures } from './vehicle-readings';

/** Milliseconds after which somebody looks at a card, and does not just scroll past. */
const glance = 500;

/**
 * The limits of the vehicle that a card shows, which no live message tells. The card asks for them once, as soon as
 * somebody looks at its temperatures: fleets have thousands of vehicles, and each takes a request.
 */
export function createTemperatureLimits(vehicle: Signal<LiveRecord>, isShown: Signal<boolean>) {
  const server = inject(Server);
  const card = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const isSeen = signal(false);
  const isAwaited = computed(() => isShown() && !isSeen() && !!temperatures(vehicle()).length);

  effect(leave => {
    if (!isAwaited()) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const watcher = new IntersectionObserver(sights => {
      clearTimeout(timer);
      if (sights.at(-1)!.isIntersecting) timer = setTimeout(() => isSeen.set(true), glance);
    });
    watcher.observe(card);
    leave(() => {
      watcher.disconnect();
      clearTimeout(timer);
    });
  });

  const vin = computed(() => vehicle().vin);
  const setup = serverResource(
    () => (isSeen() ? server.parsed(get('/device/vehicletemp', { vin: vin() }), readSetup) : undefined),
    '',
  );
  return computed(() => findTemperatureLimits(setup.value()));
}
