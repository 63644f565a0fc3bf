import { computed, inject, Type } from '@angular/core';
import { followListUpdates } from '@app/blocks/server-actions';
import { Popups } from '@app/blocks/popup/popups';
import { hasValue } from '@app/services/missing-values';
import { serverResource, ServerResource, listResource, choicesByKeyResource } from '@app/services/server-resource';
import { get } from '@app/services/server/request';
import { findChoiceText } from '@app/services/server/choices';
import { Server } from '@app/services/server/server';
import { Session } from '@app/services/session/session';
import { environment } from '@env/environment';
import { getSchoolIds } from '../school';
import { AlertMode, ClassSections, ParentChoice, StopChoice, StudentDetails } from './student';

/** Loads a student's personal data, trips and alerts, or nothing if there's no ID. */
export function studentDetailsResource(getStudentId: () => string | undefined) {
  const server = inject(Server);
  return serverResource(() => {
    const studentId = getStudentId();
    if (!studentId) return undefined;
    return server.loadParsed(get('/student/get/studentdetails', { stin: studentId }), parseStudentDetails);
  }, undefined);
}

/**
 * Returns `undefined` if the response doesn't contain a student, so that loading counts as failed. Otherwise, the form
 * would open empty, and saving it would wipe the student's data.
 */
function parseStudentDetails(response: unknown) {
  const details = response as Partial<StudentDetails> | null;
  const hasName = details?.studentinfo?.studentName1 !== undefined;
  return hasName ? (details as StudentDetails) : undefined;
}

/** Returns the student's name for headings. Falls back to "the student" if it's empty or hasn't loaded yet. */
export const getStudentName = (details?: StudentDetails) => details?.studentinfo.studentName1 || 'the student';

/** Loads the school's parents as choices. The labels include phone numbers, because some parents have the same name. */
export function createParentChoices() {
  const { companyId } = inject(Session).user();
  const parents = listResource<ParentChoice>(() => get('/student/getParentname', { companyId }));
  return createNamedChoices(parents, parent => {
    const id = parent.parentId || parent.parentid || parent.emailAddress || parent.id;
    const fullName = [parent.parentFsName, parent.parentLsName].filter(Boolean).join(' ');
    const name = parent.parentName || parent.parentname || parent.name || fullName;
    // Prefer the contact number, because the ID may be an old phone number of the parent.
    const phoneNumber = parent.contactNo || id;
    return { id, name: [name, phoneNumber].filter(Boolean).join(', ') };
  });
}

/**
 * Returns the genders to choose from. Includes the stored value, because students imported from a spreadsheet may have
 * something other than "Male" or "Female".
 */
export const listGenders = (storedGender?: string) => [...new Set(['Male', 'Female', storedGender || 'Male'])];

export function tagIdsResource() {
  const schoolIds = getSchoolIds(inject(Session).user());
  return choicesByKeyResource(() => get('/tag/tagId', schoolIds), 'tagId');
}

/** Loads all of the school's bus stops as choices. Some servers send strings instead of records. */
export function createStopChoices() {
  const server = inject(Server);
  const request = get('/student/stop', getSchoolIds(inject(Session).user()));
  const stops = serverResource(() => server.loadParsed(request, parseStops), []);
  return createNamedChoices(stops, stop =>
    typeof stop === 'object' ? { id: stop?.stopPointId, name: stop?.stopName } : { id: stop, name: stop },
  );
}

const parseStops = (response: unknown) =>
  Array.isArray(response) ? (response as (StopChoice | string | null)[]) : undefined;

export function classSectionsResource() {
  const server = inject(Server);
  const schoolIds = getSchoolIds(inject(Session).user());
  return serverResource(() => server.loadRecord<ClassSections>(get('/student/classIds', schoolIds)), {});
}

/** Loads the ways of alerting parents, such as text messages. All schools share the same list. */
export function createAlertModeChoices() {
  const request = get('/student/getPreferences', { key: 'Sktalert', companyId: environment.alertModeCompany });
  const modes = listResource<AlertMode>(() => request);
  return createNamedChoices(modes, mode => ({ id: findModeCode(mode), name: findChoiceText(mode) }));
}

/**
 * Returns an alert mode's code. Some servers don't send it as `code`, so we fall back to the only number in the record.
 */
function findModeCode(mode: AlertMode) {
  const numbers = Object.values(mode).filter(value => /^\d+$/.test(String(value)));
  const onlyNumber = numbers.length === 1 ? numbers[0] : undefined;
  return mode.code ?? onlyNumber;
}

/**
 * Returns a function that opens a popup for adding a missing choice, such as a new parent. The choices are reloaded
 * when the popup closes.
 */
export function createPopupOpener(
  popup: Type<unknown>,
  { reloadAfterClosing }: { reloadAfterClosing: ServerResource<unknown>[] },
) {
  const popups = inject(Popups);
  const reloadChoices = () => reloadAfterClosing.forEach(choices => choices.reload());
  let isPopupOpen = false;
  // If a change in the popup gets no clear response, we reload the choices, and the error message can tell the user to
  // check them. While the popup is closed, the message is about a different change, so it must not mention the choices.
  followListUpdates({ reload: reloadChoices }, { isShown: () => isPopupOpen, listName: 'the choices' });
  return async () => {
    isPopupOpen = true;
    await popups.open(popup);
    isPopupOpen = false;
    reloadChoices();
  };
}

/**
 * Creates the choices for a field that stores an ID but shows a name. IDs become strings, because some servers send
 * numbers. If none of the records has an ID, the server probably uses a different key for it, so we treat loading as
 * failed.
 */
export function createNamedChoices<T>(
  records: ServerResource<readonly T[]>,
  toChoice: (record: T) => { id: string | number | undefined; name: unknown },
) {
  const namesById = computed(() => {
    const choices = records
      .value()
      .map(toChoice)
      .filter(({ id }) => hasValue(id));
    return new Map(choices.map(({ id, name }) => [String(id), String(name || id)]));
  });
  const isFormatUnknown = computed(() => records.value().length > 0 && namesById().size === 0);
  const ids: ServerResource<string[]> = {
    ...records,
    value: computed(() => [...namesById().keys()]),
    loaded: computed(() => records.loaded() && !isFormatUnknown()),
    failed: computed(() => records.failed() || (isFormatUnknown() && !records.loading())),
  };
  return { ids, getName: (id: string) => namesById().get(id) ?? id };
}
