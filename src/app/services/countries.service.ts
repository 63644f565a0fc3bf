import { Injectable } from '@angular/core';
import { regionsByCountry, citiesByRegion } from './places';

/**
 * Returns a country's name as it's written in `codesByName` (name → code). Servers may send the code instead, or write
 * the name in a different case. Unknown names are returned unchanged.
 */
export function countryName(nameOrCode: string, codesByName: Record<string, string>) {
  const searchText = String(nameOrCode).toLowerCase();
  const match = Object.entries(codesByName).find(([name, code]) =>
    [name, code].some(text => String(text).toLowerCase() === searchText),
  );
  return match ? match[0] : nameOrCode;
}

/** Fixed lists of places: `region` maps countries to their regions, and `states` maps regions to their cities. */
@Injectable({ providedIn: 'root' })
export class CountriesService {
  readonly region = regionsByCountry;
  readonly states = citiesByRegion;
}
