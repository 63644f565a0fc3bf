import type { CapacitorConfig } from '@capacitor/cli';

const config: CapacitorConfig = {
  // Changes to the id and the name don't affect native projects that were already created.
  appId: 'org.example.fleet',
  appName: 'Fleet',
  webDir: 'dist',
  plugins: {
    // The pages are light even in the phone's dark mode, and extend behind the system bars.
    SystemBars: { style: 'LIGHT', initialViewportFitValueHint: 'cover' },
    PushNotifications: { presentationOptions: ['badge', 'sound', 'alert'] },
  },
};

export default config;
