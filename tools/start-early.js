// Lets Chromium compile the functions of the built app while its files arrive, and not one by one at their first call:
// on slow phones the first page then answers sooner. To other browsers it is a comment.
import { globSync, readFileSync, writeFileSync } from 'node:fs';

const hint = '//# allFunctionsCalledOnLoad\n';

for (const file of globSync('dist/{main,chunk}-*.js')) writeFileSync(file, hint + readFileSync(file, 'utf8'));
