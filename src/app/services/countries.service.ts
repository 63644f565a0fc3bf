import { Injectable } from '@angular/core';
import { regionsByCountry, citiesByRegion } from './places';

/**
 * Converts a country from a server to its name in `codesByName` (name → code), because servers may send the code, or
 * write the name in another case. Returns unknown names unchanged.
 */
export function countryName(nameOrCode: string, codesByName: Record<string, string>) {
  const searchText = String(nameOrCode).toLowerCase();
  const match = Object.entries(codesByName).find(([name, code]) =>
    [name, code].some(text => String(text).toLowerCase() === searchText),
  );
  return match ? match[0] : nameOrCode;
}

/** The fixed tables behind the state and city choices of address forms. */
@Injectable({ providedIn: 'root' })
export class CountriesService {
  readonly region = regionsByCountry;
  readonly states = citiesByRegion;
}
