// Makes the built app start faster on slow phones. Runs after the production build.
import { globSync, readFileSync, rmSync, writeFileSync } from 'node:fs';

// Tells Chromium to compile all functions while a file is loading, instead of each one at its first call. Other
// browsers ignore the comment.
const compileHint = '//# allFunctionsCalledOnLoad\n';
for (const file of globSync('dist/{main,chunk}-*.js')) writeFileSync(file, compileHint + readFileSync(file, 'utf8'));

// Lets index.html load the files of the login page together with the app, instead of after it.
const { outputs } = JSON.parse(readFileSync('dist/browser-stats.json', 'utf8'));
rmSync('dist/browser-stats.json');

const loginFiles = new Set();
const addFileAndImports = file => {
  if (!outputs[file] || loginFiles.has(file)) return;
  loginFiles.add(file);
  for (const { path, kind } of outputs[file].imports) if (kind === 'import-statement') addFileAndImports(path);
};
for (const source of ['src/app/shell/tabs-login/tabs-login.page.ts', 'src/app/shell/login/login.page.ts'])
  addFileAndImports(Object.keys(outputs).find(file => outputs[file].entryPoint === source));

// Files with other names, such as main.js, are in index.html already.
const chunks = JSON.stringify([...loginFiles].filter(file => file.startsWith('chunk-')));
const index = readFileSync('dist/index.html', 'utf8');
writeFileSync('dist/index.html', index.replace('const loginFiles = []', `const loginFiles = ${chunks}`));
