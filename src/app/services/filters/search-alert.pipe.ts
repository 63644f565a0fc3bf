import { Pipe, PipeTransform } from '@angular/core';
import { toSortableDate } from '../dates';
import { normalizeCode } from './text-filter';

interface Alert {
  plateNo?: string | number | null;
  alertTypes?: string | null;
  description?: string | null;
  timeStamp?: string | null;
}

/** Search texts that find the engine alerts, including incomplete words. */
const engineOn = ['enginestatuson', 'engineon', 'statuson', 'on'];
const engineOff = engineOn.flatMap(words => [words.replace(/on$/, 'off'), words.replace(/on$/, 'of')]);

/** Returns the matching alerts as a new list, newest first. */
@Pipe({ name: 'searchAlert' })
export class SearchAlertPipe implements PipeTransform {
  transform<T extends Alert>(items: T[] | null | undefined, terms: string | null | undefined): T[] {
    const wanted = normalizeCode(terms);
    const alerts = items ?? [];
    return (wanted ? alerts.filter(alert => alert.plateNo && matches(alert, wanted)) : [...alerts]).sort(newestFirst);
  }
}

function matches({ plateNo, alertTypes, description }: Alert, wanted: string) {
  const says = (word: string) => !!description?.toLowerCase().includes(word);
  if (engineOn.includes(wanted)) return says('on');
  if (engineOff.includes(wanted)) return says('off');
  return [plateNo, alertTypes].some(text => normalizeCode(text).includes(wanted));
}

function newestFirst(one: Alert, other: Alert) {
  const [a, b] = [one, other].map(({ timeStamp }) => toSortableDate(timeStamp));
  return a === b ? 0 : a < b ? 1 : -1;
}
