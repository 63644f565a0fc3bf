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

const buildCountrySettings = (countryCode: string, ...languages: string[]): WithMoreFields<CountrySettings> => ({
  // The app replaces "smsAPIMobileNumber" with the phone number, and "smsAPIMessageContent" with the message.
  smsAPI: '/sms/send?to=smsAPIMobileNumber&text=smsAPIMessageContent',
  OTPmessage: encodeURIComponent('Your one-time code is '),
  countryCode,
  entryPoint: 'VTS',
  languages: languages.map(encodeURIComponent),
  defaultLanguage: encodeURIComponent(languages[0]),
});

interface DeviceCommand {
  /** Shown to the dealer. */
  name: string;
  /** Sent to the device. */
  type: string;
}

/** Commands that dealers can send to a device, by device model. */
export const deviceCommands: Record<string, DeviceCommand[] | undefined> = {
  TK003: [
    { name: 'Restart', type: 'reset123456' },
    { name: 'Position', type: 'where123456' },
  ],
  AIS1401A: [
    { name: 'Restart', type: 'CLR REBOOT' },
    { name: 'Status', type: 'GET STATUS' },
  ],
  AIS1402A: [
    { name: 'Restart', type: 'CLR REBOOT' },
    { name: 'Status', type: 'GET STATUS' },
  ],
};

/**
 * Fallbacks for preferences that a company hasn't set. Some are listed twice, because screens use different spellings
 * of the same key.
 */
const defaultPreferences: Record<string, unknown> = {
  TrackVersion_yrw: [1],
  CountrySettings: {
    India: buildCountrySettings('+91', 'English', 'हिन्दी', 'தமிழ்', 'ಕನ್ನಡ'),
    Singapore: buildCountrySettings('+65', 'English', '中文'),
    'Saudi Arabia': buildCountrySettings('+966', 'العربية', 'English'),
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

/** Serves company preferences, one key per request. */
export function addPreferenceRoutes({ web }: Routes, world: World) {
  web.get('/login/getPreferences', ({ query: { companyId, key } }) => {
    const value = world.company(companyId)?.preferences[key] ?? defaultPreferences[key];
    return value === undefined ? '"No Data"' : value;
  });
}
