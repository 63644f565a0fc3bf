import { Injectable } from '@angular/core';
import { region, states } from './places';

/**
 * Returns the name of a country as it is written in `codes` (name → code). Servers may send its code, or another case.
 */
export function countryName(written: string, codes: Record<string, string>) {
  const asked = String(written).toLowerCase();
  const isMeant = (country: [name: string, code: string]) => country.some(word => String(word).toLowerCase() === asked);
  return Object.entries(codes).find(isMeant)?.[0] ?? written;
}

/** The fixed tables behind the state and city choices of address forms. */
@Injectable({ providedIn: 'root' })
export class CountriesService {
  readonly region = region;
  readonly states = states;
}
