import type { CountrySettings } from '@app/shell/login/phone-login.component';
import type { WithMoreFields, Routes } from '../routes.ts';
import type { World } from '../world.ts';

export const countryCodes = {
  India: 'IN',
  Malaysia: 'MY',
  Singapore: 'SG',
  'Saudi Arabia': 'SA',
  Egypt: 'EG',
  China: 'CN',
};
const countries = Object.keys(countryCodes);

const country = (countryCode: string, ...languages: string[]): WithMoreFields<CountrySettings> => ({
  smsAPI: '/sms/send?to=smsAPIMobileNumber&text=smsAPIMessageContent',
  OTPmessage: encodeURIComponent('Your one-time code is '),
  countryCode,
  entryPoint: 'VTS',
  languages: languages.map(encodeURIComponent),
  defaultLanguage: encodeURIComponent(languages[0]),
});

const command = (name: string, type: string) => ({ name, type });

/** What dealers can send to the devices, by their model. */
export const deviceCommands: Record<string, ReturnType<typeof command>[] | undefined> = {
  TK003: [command('Restart', 'reset123456'), command('Position', 'where123456')],
  AIS1401A: [command('Restart', 'CLR REBOOT'), command('Status', 'GET STATUS')],
  AIS1402A: [command('Restart', 'CLR REBOOT'), command('Status', 'GET STATUS')],
};

/** Settings that the servers keep by name; the screens ask for them one by one. */
const values: Record<string, unknown> = {
  TrackVersion_yrw: [1],
  CountrySettings: {
    India: country('+91', 'English', 'हिन्दी', 'தமிழ்', 'ಕನ್ನಡ'),
    Singapore: country('+65', 'English', '中文'),
    'Saudi Arabia': country('+966', 'العربية', 'English'),
  },
  countries,
  Countries: countries,
  countrycode: countryCodes,
  CountryCode: countryCodes,
  codeToCountry: Object.fromEntries(Object.entries(countryCodes).map(([name, code]) => [code, name])),
  manufactures: ['Teka', 'Aisle', 'Norvik'],
  dealerModel: ['TK003', 'AIS1401A', 'AIS1402A', 'NV20'],
  vinGenerationValue: 900,
  GoogleMapEnable: '1',
  pushNotificationStatus: 'Enable',
  SensorInputs: [1, 2, 3, 4].map(n => ({ itemvalue: String(n), label: `Digital input ${n}` })),
  diagnosisNames: {
    mobile: ['Asset Diagnosis', 'Advanced Asset Diagnosis', 'Alarm Diagnosis'],
    web: ['Asset Diagnosis', 'Alarm Diagnosis'],
    Teka_TK003: 'check123456',
    Aisle_AIS1401A: 'GET STATUS',
    Aisle_AIS1402A: 'GET STATUS',
  },
  commands: deviceCommands,
  Notification1: ['Email', 'SMS', 'Push'],
  subcriptionDropdown: [45, 30, 15],
};

export function preferences({ web }: Routes, world: World) {
  web.get('/login/getPreferences', ({ query }) => {
    const company = world.company(query.companyId);
    const value = company?.preferences[query.key] ?? values[query.key];
    return value === undefined ? '"No Data"' : value;
  });
}
