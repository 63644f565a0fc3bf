import { computed, effect, ElementRef, inject, Signal, signal } from '@angular/core';
import { serverResource } from '@app/services/server-resource';
import { LiveRecord } from '@app/services/live/live-record';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { findTemperatureLimits, parseSensorSetup } from './temperature-setup';
import { getTemperatures } from './vehicle-readings';

/** Milliseconds that a card has to be visible before its limits are loaded. Cards that scroll past need none. */
const viewDelay = 500;

/**
 * Creates the temperature limits of the vehicle on a card. Live messages don't contain them, and each vehicle takes a
 * request. So they are loaded once the user looks at the temperatures of the card.
 */
export function createTemperatureLimits(vehicle: Signal<LiveRecord>, showsTemperatures: Signal<boolean>) {
  const server = inject(Server);
  const card = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const wasViewed = signal(false);
  const waitsForView = computed(() => showsTemperatures() && !wasViewed() && !!getTemperatures(vehicle()).length);

  effect(onCleanup => {
    if (!waitsForView()) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const observer = new IntersectionObserver(entries => {
      clearTimeout(timer);
      if (entries.at(-1)!.isIntersecting) timer = setTimeout(() => wasViewed.set(true), viewDelay);
    });
    observer.observe(card);
    onCleanup(() => {
      observer.disconnect();
      clearTimeout(timer);
    });
  });

  const vin = computed(() => vehicle().vin);
  const setup = serverResource(
    () => (wasViewed() ? server.loadParsed(get('/device/vehicletemp', { vin: vin() }), parseSensorSetup) : undefined),
    '',
  );
  return computed(() => findTemperatureLimits(setup.value()));
}
