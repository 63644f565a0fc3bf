import { Injectable } from '@angular/core';
import { region, states } from './places';

/** The fixed tables behind the state and city choices of address forms. */
@Injectable({ providedIn: 'root' })
export class CountriesService {
  readonly region = region;
  readonly states = states;
}
