import type { CapacitorConfig } from '@capacitor/cli';

const config: CapacitorConfig = {
  // The native projects keep the identifier and the name that stand here when they are made.
  appId: 'org.example.fleet',
  appName: 'Fleet',
  webDir: 'dist',
  plugins: {
    // The pages are light and reach under the bars, whatever the phone's own colours are.
    SystemBars: { style: 'LIGHT', initialViewportFitValueHint: 'cover' },
    PushNotifications: { presentationOptions: ['badge', 'sound', 'alert'] },
  },
};

export default config;
