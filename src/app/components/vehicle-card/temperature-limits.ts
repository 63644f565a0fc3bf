import { computed, effect, ElementRef, inject, Signal, signal } from '@angular/core';
import { serverResource } from '@app/services/server-resource';
import { LiveRecord } from '@app/services/live/live-record';
import { get } from '@app/services/server/request';
import { Server } from '@app/services/server/server';
import { findTemperatureLimits, parseSensorSetup } from './temperature-setup';
import { getTemperatures } from './vehicle-readings';

/**
 * How long a card must be visible before we load its limits, in milliseconds. Avoids requests for cards that the user
 * only scrolls past.
 */
const viewDelay = 500;

/**
 * Returns the temperature limits for the vehicle on a card. They aren't part of the live messages and take one request
 * per vehicle, so we only load them once the user looks at the card's temperatures.
 */
export function createTemperatureLimits(vehicle: Signal<LiveRecord>, showsTemperatures: Signal<boolean>) {
  const server = inject(Server);
  const hasTemperatures = computed(() => showsTemperatures() && getTemperatures(vehicle()).length > 0);
  const wasViewed = detectFirstView(hasTemperatures);
  const vin = computed(() => vehicle().vin);
  const sensorSetup = serverResource(
    () => (wasViewed() ? server.loadParsed(get('/device/vehicletemp', { vin: vin() }), parseSensorSetup) : undefined),
    '',
  );
  return computed(() => findTemperatureLimits(sensorSetup.value()));
}

/**
 * Returns a signal that turns `true` once the component and its content have been visible for `viewDelay`. It stays
 * `true` after that.
 */
function detectFirstView(hasContent: Signal<boolean>): Signal<boolean> {
  const element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  const wasViewed = signal(false);

  effect(onCleanup => {
    if (wasViewed() || !hasContent()) return;
    let timer: ReturnType<typeof setTimeout> | undefined;
    const observer = new IntersectionObserver(changes => {
      clearTimeout(timer);
      const isVisible = changes.at(-1)!.isIntersecting;
      if (isVisible) timer = setTimeout(() => wasViewed.set(true), viewDelay);
    });
    observer.observe(element);
    onCleanup(() => {
      observer.disconnect();
      clearTimeout(timer);
    });
  });
  return wasViewed;
}
