import { computed, effect, inject, Signal } from '@angular/core';
import { applyWhen, email, maxLength, minLength, readonly, required, SchemaPathTree } from '@angular/forms/signals';
import { recordForm } from '@app/blocks/record-form/record-form';
import { mustNotContainCommas } from '@app/components/vehicle-registration/vehicle-registration';
import { countryName } from '@app/services/countries.service';
import { serverResource, isKnownToBeEmpty } from '@app/services/server-resource';
import { Preferences } from '@app/services/server/preferences';
import { Session } from '@app/services/session/session';
import type { ListedCompany } from '../shared/dealers/dealer-lists';
import { usesPhoneLogin, CompanyFormValue, buildCompanyRecords } from '../shared/companies/company-records';
import { getCustomerFormError, requireTenDigits } from '../shared/companies/customer-rules';

const minPasswordLength = 5;
const shortPasswordMessage = 'Please Enter 5 digit Password';

const emptyCompany = {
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
type CompanyPaths = SchemaPathTree<typeof emptyCompany>;

function addPhoneLoginRules(company: CompanyPaths, isNew: () => boolean) {
  readonly(company.contactNo, () => !isNew());
  applyWhen(company, isNew, ({ firstName, lastname, date, gender, email: emailPath }) => {
    for (const path of [firstName, lastname, date, gender]) required(path);
    email(emailPath);
  });
}

function addPasswordLoginRules(company: CompanyPaths, isNew: () => boolean) {
  readonly(company.loginId, () => !isNew());
  required(company.companyName);
  applyWhen(company, isNew, ({ companyName, loginId, password }) => {
    maxLength(companyName, 15, { message: 'Please enter at most 15 characters' });
    required(loginId);
    mustNotContainCommas(loginId);
    required(password);
    minLength(password, minPasswordLength, { message: shortPasswordMessage });
  });
}

/**
 * Returns the message for a form with invalid entries. An incomplete contact number takes precedence over a short
 * password.
 */
function findEntryError({ contactNo, password }: CompanyFormValue, hasPasswordField: boolean) {
  const isNumberComplete = contactNo.length === 10;
  const isPasswordTooShort = hasPasswordField && password.length < minPasswordLength;
  return isNumberComplete && isPasswordTooShort ? shortPasswordMessage : getCustomerFormError(contactNo);
}

export type CompanyForm = ReturnType<typeof createCompanyForm>;

/** Creates the form for a new or existing company. The login details of an existing company can't be changed. */
export function createCompanyForm(
  saveRecords: (records: ReturnType<typeof buildCompanyRecords>) => Promise<boolean>,
  editedCompany: Signal<ListedCompany | undefined> = computed(() => undefined),
) {
  const preferences = inject(Preferences);
  const session = inject(Session);
  const dealer = session.adminLocalStorage.dealerLoginData;
  // Users who sign up by phone have no dealer. In that case, the server expects the string "null".
  const dealerCompanyId = dealer?.companyId ?? 'null';
  const countries = serverResource(() => preferences.loadChoices('countries', dealerCompanyId), []);
  const countryCodes = serverResource<Record<string, string>>(
    () => preferences.loadRecord('countrycode', dealerCompanyId),
    {},
  );
  const isNew = () => !editedCompany();
  const isPhoneLogin = usesPhoneLogin();
  const getSignUpNumber = () => (isPhoneLogin && !dealer ? (session.getText('PhoneNumber') ?? '') : '');

  const record = recordForm({
    editedRecord: editedCompany,
    defaults: () => ({ ...emptyCompany, contactNo: getSignUpNumber() }),
    fromRecord: ({ companyId: loginId, emailId: email, contact: contactNo }) => ({ loginId, email, contactNo }),
    // Which fields are required depends on the login method and on whether the company is new, so the rules below
    // decide.
    optionalFields: 'all',
    rules: company => {
      for (const path of [company.address, company.city]) required(path, { when: isNew });
      required(company.country, { when: () => isNew() && !isKnownToBeEmpty(countries) });
      if (isPhoneLogin) addPhoneLoginRules(company, isNew);
      else addPasswordLoginRules(company, isNew);
      requireTenDigits(company.contactNo);
    },
    validate: (company, isValid) => {
      const hasPasswordField = !isPhoneLogin && isNew();
      if (!isValid) return findEntryError(company, hasPasswordField);
      return countryCodes.loaded() ? undefined : 'The countries have not been loaded yet. Please try again.';
    },
    showMessageAs: 'toast',
    save: company => {
      const countryCode = countryCodes.value()[company.country];
      return saveRecords(buildCompanyRecords({ ...company, exists: !isNew() }, countryCode, dealer));
    },
  });

  // The server may send a country code, but the field shows country names.
  effect(() => {
    const { value } = record.entries.country();
    value.set(countryName(value(), countryCodes.value()));
  });

  const reloadFailedLists = () => {
    const failedLists = [countries, countryCodes].filter(list => list.failed());
    failedLists.forEach(list => list.reload());
  };
  return { record, isPhoneLogin, countries: { ...countries, reload: reloadFailedLists }, countryCodes, isNew };
}
