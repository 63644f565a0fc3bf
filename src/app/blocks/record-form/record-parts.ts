import { ChoiceFieldComponent } from '../choice-field/choice-field.component';
import { DocumentFieldComponent } from '../document-field/document-field.component';
import { formParts } from '../form/form-parts';
import { RecordFormComponent } from './record-form.component';

// The compiler looks for everything in the list below here, and the development server for what a screen leaves unused too.
export * from '../choice-field/choice-field.component';
export * from '../document-field/document-field.component';
export * from '../form/form-parts';
export * from './record-form.component';

/** What a screen imports that adds and edits records. */
export const recordParts = [ChoiceFieldComponent, DocumentFieldComponent, formParts, RecordFormComponent] as const;
