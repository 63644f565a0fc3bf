import { Pipe, PipeTransform } from '@angular/core';
import { toSortableDate } from '../dates';
import { normalizeCode } from './text-filter';

interface Alert {
  plateNo?: string | number | null;
  alertTypes?: string | null;
  description?: string | null;
  timeStamp?: string | null;
}

/**
 * Search terms for engine alerts, written without spaces. Terms ending in "of" are for users who are still typing
 * "off".
 */
const engineOnTerms = ['enginestatuson', 'engineon', 'statuson', 'on'];
const engineOffTerms = engineOnTerms.flatMap(term => [term.replace(/on$/, 'off'), term.replace(/on$/, 'of')]);

/** Filters alerts by a search text and sorts them newest first. Leaves the original list untouched. */
@Pipe({ name: 'searchAlert' })
export class SearchAlertPipe implements PipeTransform {
  transform<T extends Alert>(items: T[] | null | undefined, terms: string | null | undefined): T[] {
    const searchText = normalizeCode(terms);
    const alerts = items ?? [];
    const matches = searchText ? alerts.filter(alert => alert.plateNo && matchesSearch(alert, searchText)) : alerts;
    return [...matches].sort(compareNewestFirst);
  }
}

function matchesSearch({ plateNo, alertTypes, description }: Alert, searchText: string) {
  const isDescribedAs = (word: string) => !!description?.toLowerCase().includes(word);
  if (engineOnTerms.includes(searchText)) return isDescribedAs('on');
  if (engineOffTerms.includes(searchText)) return isDescribedAs('off');
  return [plateNo, alertTypes].some(text => normalizeCode(text).includes(searchText));
}

function compareNewestFirst(a: Alert, b: Alert) {
  const dateA = toSortableDate(a.timeStamp);
  const dateB = toSortableDate(b.timeStamp);
  if (dateA === dateB) return 0;
  return dateA < dateB ? 1 : -1;
}
