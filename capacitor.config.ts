import type { CapacitorConfig } from '@capacitor/cli';

const config: CapacitorConfig = {
  // Native projects copy the ID and the name when they're created, so changing them here doesn't affect existing
  // projects.
  appId: 'org.example.fleet',
  appName: 'Fleet',
  webDir: 'dist',
  plugins: {
    // Our pages stay light even when the phone is in dark mode, so the system bars need dark icons. The pages also
    // extend behind these bars.
    SystemBars: { style: 'LIGHT', initialViewportFitValueHint: 'cover' },
    PushNotifications: { presentationOptions: ['badge', 'sound', 'alert'] },
  },
};

export default config;
