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
import { schoolOf } from '../school';
import { AlertMode, ClassSections, ParentChoice, StopChoice, StudentDetails } from './student';

/** All that the school keeps of a student; nothing while none is named. */
export function detailsOf(stin: () => string | undefined) {
  const server = inject(Server);
  return serverResource(() => {
    const id = stin();
    const request = get('/student/get/studentdetails', { stin: id });
    return id ? server.parsed(request, readDetails) : undefined;
  }, undefined);
}

/** Another kind of answer would open an empty form, and saving that would empty the student. */
function readDetails(answer: unknown) {
  const details = answer as Partial<StudentDetails> | null;
  return details?.studentinfo?.studentName1 !== undefined ? (details as StudentDetails) : undefined;
}

/** What a popup calls the student, also before it knows him. */
export const nameIn = ({ value }: ServerResource<StudentDetails | undefined>) =>
  computed(() => value()?.studentinfo.studentName1 || 'the student');

/** The school's parents. Some have the same name, so their numbers stand with it. */
export function parentChoices() {
  const { companyId } = inject(Session).user();
  const parents = listResource<ParentChoice>(() => get('/student/getParentname', { companyId }));
  return named(parents, parent => {
    const id = parent.parentId || parent.parentid || parent.emailAddress || parent.id;
    const fullName = [parent.parentFsName, parent.parentLsName].filter(Boolean).join(' ');
    const name = parent.parentName || parent.parentname || parent.name || fullName;
    // Ids are often the number that a parent had at first.
    return [id, [name, parent.contactNo || id].filter(Boolean).join(', ')];
  });
}

/** Spreadsheets have words of their own, which stay as they are. */
export const genders = (stored: () => string | undefined) =>
  computed(() => [...new Set(['Male', 'Female', stored() || 'Male'])]);

export function tagChoices() {
  const school = schoolOf(inject(Session).user());
  return choicesByKeyResource(() => get('/tag/tagId', school), 'tagId');
}

/** All stops of the school's buses. Some servers list plain texts, which are sent as they are. */
export function stopChoices() {
  const server = inject(Server);
  const request = get('/student/stop', schoolOf(inject(Session).user()));
  const stops = serverResource(() => server.parsed(request, stopsIn), []);
  return named(stops, stop => (typeof stop === 'object' ? [stop?.stopPointId, stop?.stopName] : [stop, stop]));
}

function stopsIn(answer: unknown) {
  return Array.isArray(answer) ? (answer as (StopChoice | string | null)[]) : undefined;
}

/** The school's classes with their sections. */
export function classSections() {
  const server = inject(Server);
  const school = schoolOf(inject(Session).user());
  return serverResource(() => server.record<ClassSections>(get('/student/classIds', school)), {});
}

/** The ways to tell parents, which are the same for all schools. */
export function alertModes() {
  const request = get('/student/getPreferences', { key: 'Sktalert', companyId: environment.alertModeCompany });
  const modes = listResource<AlertMode>(() => request);
  return named(modes, mode => [codeOf(mode), findChoiceText(mode)]);
}

/** Servers may have another key for the code. Then it is the only number. */
function codeOf(mode: AlertMode) {
  const numbers = Object.values(mode).filter(value => /^\d+$/.test(String(value)));
  return mode.code ?? (numbers.length === 1 ? numbers[0] : undefined);
}

/** Opens the popup that adds what is missing among the choices. Then it can be chosen. */
export function adding(popup: Type<unknown>, ...choices: ServerResource<unknown>[]) {
  const popups = inject(Popups);
  const reload = () => choices.forEach(({ reload }) => reload());
  let isOpen = false;
  // The list behind the form is another one.
  reloadWhenStale({ reload }, () => isOpen, 'the choices');
  return async () => {
    isOpen = true;
    await popups.open(popup);
    isOpen = false;
    reload();
  };
}

/**
 * Choices that records hold by an id, and people know by a name. Some servers write ids as numbers. Where no record has
 * an id that is known here, the choices have not come.
 */
export function named<T>(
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
