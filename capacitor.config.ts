import type { CapacitorConfig } from '@capacitor/cli';

const config: CapacitorConfig = {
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
