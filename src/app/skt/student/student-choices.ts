import { computed, inject, Type } from '@angular/core';
import { reloadWhenStale } from '@app/blocks/server-actions';
import { Popups } from '@app/blocks/popup/popups';
import { hasValue } from '@app/services/missing-values';
import {
  serverResource,
  ServerResource,
  listResource,
  choicesByKeyResource,
  mapResource,
} from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { findChoiceText } from '@app/services/server/choices';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { environment } from '@env/environment';
import { getSchoolIds } from '../school';
import { AlertMode, ClassSections, ParentChoice, StopChoice, StudentDetails } from './student';

/** Loads everything that the school has stored about a student. Loads nothing without an id. */
export function studentDetailsResource(stin: () => string | undefined) {
  const server = inject(Server);
  return serverResource(() => {
    const id = stin();
    const request = get('/student/get/studentdetails', { stin: id });
    return id ? server.loadParsed(request, readDetails) : undefined;
  }, undefined);
}

/**
 * Returns `undefined` for any other kind of response. Otherwise, the form would open empty, and saving it would delete
 * the student's data.
 */
function readDetails(answer: unknown) {
  const details = answer as Partial<StudentDetails> | null;
  return details?.studentinfo?.studentName1 !== undefined ? (details as StudentDetails) : undefined;
}

/** Returns the student's name for headings, or "the student" until it has loaded. */
export const nameIn = ({ value }: ServerResource<StudentDetails | undefined>) =>
  computed(() => value()?.studentinfo.studentName1 || 'the student');

/** Loads the school's parents as choices. Includes their phone numbers, because some parents have the same name. */
export function createParentChoices() {
  const { companyId } = inject(Session).user();
  const parents = listResource<ParentChoice>(() => get('/student/getParentname', { companyId }));
  return createNamedChoices(parents, parent => {
    const id = parent.parentId || parent.parentid || parent.emailAddress || parent.id;
    const fullName = [parent.parentFsName, parent.parentLsName].filter(Boolean).join(' ');
    const name = parent.parentName || parent.parentname || parent.name || fullName;
    // Prefer the contact number, because the id is often a former number of the parent.
    return [id, [name, parent.contactNo || id].filter(Boolean).join(', ')];
  });
}

/** Returns the genders to choose from. Includes the stored value, because spreadsheets may contain other words. */
export const genders = (stored: () => string | undefined) =>
  computed(() => [...new Set(['Male', 'Female', stored() || 'Male'])]);

export function tagIdsResource() {
  const school = getSchoolIds(inject(Session).user());
  return choicesByKeyResource(() => get('/tag/tagId', school), 'tagId');
}

/** Loads all stops of the school's buses. Some servers send strings instead of records, which then serve as ids too. */
export function createStopChoices() {
  const server = inject(Server);
  const request = get('/student/stop', getSchoolIds(inject(Session).user()));
  const stops = serverResource(() => server.loadParsed(request, stopsIn), []);
  return createNamedChoices(stops, stop =>
    typeof stop === 'object' ? [stop?.stopPointId, stop?.stopName] : [stop, stop],
  );
}

function stopsIn(answer: unknown) {
  return Array.isArray(answer) ? (answer as (StopChoice | string | null)[]) : undefined;
}

/** Loads the school's classes with their sections. */
export function classSectionsResource() {
  const server = inject(Server);
  const school = getSchoolIds(inject(Session).user());
  return serverResource(() => server.loadRecord<ClassSections>(get('/student/classIds', school)), {});
}

/** Loads the ways of sending alerts to parents, which are the same for all schools. */
export function createAlertModeChoices() {
  const request = get('/student/getPreferences', { key: 'Sktalert', companyId: environment.alertModeCompany });
  const modes = listResource<AlertMode>(() => request);
  return createNamedChoices(modes, mode => [codeOf(mode), findChoiceText(mode)]);
}

/**
 * Returns the code of an alert mode. If the server uses another key for it, the code is the only number in the record.
 */
function codeOf(mode: AlertMode) {
  const numbers = Object.values(mode).filter(value => /^\d+$/.test(String(value)));
  return mode.code ?? (numbers.length === 1 ? numbers[0] : undefined);
}

/**
 * Returns a function that opens a popup in which the user can add a missing choice, and reloads the choices afterwards.
 */
export function createPopupOpener(popup: Type<unknown>, ...choices: ServerResource<unknown>[]) {
  const popups = inject(Popups);
  const reload = () => choices.forEach(({ reload }) => reload());
  let isOpen = false;
  // If a change gets no response, the user is told which list to check. These are the choices only while the popup is
  // open.
  reloadWhenStale({ reload }, () => isOpen, 'the choices');
  return async () => {
    isOpen = true;
    await popups.open(popup);
    isOpen = false;
    reload();
  };
}

/**
 * Returns the choices of a field that stores an id but shows a name. Ids become strings, because some servers send
 * numbers. If no record has an id under a known key, the choices count as not loaded.
 */
export function createNamedChoices<T>(
  answer: ServerResource<readonly T[]>,
  entryOf: (choice: T) => [id: string | number | undefined, name: unknown],
) {
  const names = computed(
    () =>
      new Map(
        answer
          .value()
          .map(entryOf)
          .filter(([id]) => hasValue(id))
          .map(([id, name]) => [String(id), String(name || id)]),
      ),
  );
  const isUnknown = computed(() => !names().size && !!answer.value().length);
  const ids: ServerResource<string[]> = {
    ...mapResource(answer, () => [...names().keys()]),
    loaded: computed(() => answer.loaded() && !isUnknown()),
    failed: computed(() => answer.failed() || (isUnknown() && !answer.loading())),
  };
  return { ids, nameOf: (id: string) => names().get(id) ?? id };
}
