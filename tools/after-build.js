// Lets the built app start earlier on slow phones.
import { globSync, readFileSync, rmSync, writeFileSync } from 'node:fs';

// Chromium compiles all functions of a file while it arrives, and not one by one at their first call. To other browsers
// it is a comment.
const hint = '//# allFunctionsCalledOnLoad\n';
for (const file of globSync('dist/{main,chunk}-*.js')) writeFileSync(file, hint + readFileSync(file, 'utf8'));

// The files of the login come beside the app, and not after it, each with those that it names.
const { outputs } = JSON.parse(readFileSync('dist/browser-stats.json', 'utf8'));
rmSync('dist/browser-stats.json');

const files = new Set();
const add = file => {
  if (!outputs[file] || files.has(file)) return;
  files.add(file);
  for (const { path, kind } of outputs[file].imports) if (kind === 'import-statement') add(path);
};
for (const page of ['tabs-login/tabs-login', 'login/login'])
  add(Object.keys(outputs).find(file => outputs[file].entryPoint === `src/app/shell/${page}.page.ts`));

const names = JSON.stringify([...files].filter(file => file.startsWith('chunk-')));
const index = readFileSync('dist/index.html', 'utf8');
writeFileSync('dist/index.html', index.replace('const loginFiles = []', `const loginFiles = ${names}`));
