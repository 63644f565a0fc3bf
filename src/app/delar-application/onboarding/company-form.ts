import { computed, effect, inject, Signal } from '@angular/core';
import { applyWhen, email, maxLength, minLength, readonly, required } from '@angular/forms/signals';
import { recordForm } from '@app/blocks/record-form/record-form';
import { mustNotContainCommas } from '@app/components/vehicle-registration/vehicle-registration';
import { countryName } from '@app/services/countries.service';
import { serverResource, mayHaveChoices } from '@app/services/server-resource';
import { Preferences } from '@app/services/server/preferences';
import { Session } from '@app/services/session/session';
import type { ListedCompany } from '../shared/dealers/dealer-lists';
import { usesPhoneLogin, CompanyFormValue, buildCompanyRecords } from '../shared/companies/company-records';
import { getCustomerFormError, requireTenDigits } from '../shared/companies/customer-rules';

const fiveCharacters = 'Please Enter 5 digit Password';

const fresh = {
  companyName: '',
  loginId: '',
  password: '',
  firstName: '',
  lastname: '',
  email: '',
  date: '',
  address: '',
  country: '',
  city: '',
  contactNo: '',
  gender: 'male',
};

/** Returns an error message if the company can't be saved yet. */
const problem = ({ contactNo, password }: CompanyFormValue, asksForPassword: boolean) => {
  const isShort = contactNo.length === 10 && asksForPassword && password.length < 5;
  return isShort ? fiveCharacters : getCustomerFormError(contactNo);
};

export type CompanyForm = ReturnType<typeof companyForm>;

/** Creates the form for a new or existing company. The login data of an existing company can't be changed. */
export function companyForm(
  save: (records: ReturnType<typeof buildCompanyRecords>) => Promise<boolean>,
  edited: Signal<ListedCompany | undefined> = computed(() => undefined),
) {
  const preferences = inject(Preferences);
  const session = inject(Session);
  const dealer = session.adminLocalStorage.dealerLoginData;
  const asker = dealer?.companyId ?? 'null';
  const countries = serverResource(() => preferences.loadChoices('countries', asker), []);
  const codes = serverResource<Record<string, string>>(() => preferences.loadRecord('countrycode', asker), {});
  const isNew = () => !edited();

  const record = recordForm({
    record: edited,
    defaults: () => ({ ...fresh, contactNo: (usesPhoneLogin() && session.getText('PhoneNumber')) || '' }),
    fromRecord: ({ companyId: loginId, emailId: email, contact: contactNo }) => ({ loginId, email, contactNo }),
    optional: 'all',
    rules: entry => {
      applyWhen(entry, isNew, entry => {
        for (const path of [entry.address, entry.city]) required(path);
        required(entry.country, { when: () => mayHaveChoices(countries) });
        if (usesPhoneLogin()) {
          for (const path of [entry.firstName, entry.lastname, entry.date, entry.gender]) required(path);
          email(entry.email);
          return;
        }
        maxLength(entry.companyName, 15, { message: 'Please enter at most 15 characters' });
        required(entry.loginId);
        mustNotContainCommas(entry.loginId);
        required(entry.password);
        minLength(entry.password, 5, { message: fiveCharacters });
      });
      if (!usesPhoneLogin()) required(entry.companyName);
      requireTenDigits(entry.contactNo);
      readonly(usesPhoneLogin() ? entry.contactNo : entry.loginId, () => !isNew());
    },
    validate: (entry, isValid) =>
      isValid
        ? !codes.loaded() && 'The countries have not been loaded yet. Please try again.'
        : problem(entry, !usesPhoneLogin() && isNew()),
    showMessageAs: 'toast',
    save: entry => save(buildCompanyRecords({ ...entry, exists: !isNew() }, codes.value()[entry.country], dealer)),
  });

  effect(() => {
    const { value } = record.entries.country();
    value.set(countryName(value(), codes.value()));
  });

  /** Reloads whichever of the two lists failed to load. */
  const reload = () => {
    for (const part of [countries, codes]) if (part.failed()) part.reload();
  };
  return { record, byPhone: usesPhoneLogin(), countries: { ...countries, reload }, codes, isNew };
}
