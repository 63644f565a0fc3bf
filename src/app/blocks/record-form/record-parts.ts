import { ChoiceFieldComponent } from '../choice-field/choice-field.component';
import { DocumentFieldComponent } from '../document-field/document-field.component';
import { FieldComponent, FirstError, formParts, InputComponent } from '../form/form-parts';
import { RecordFormComponent } from './record-form.component';

// The compiler looks for them where the list below comes from.
export {
  ChoiceFieldComponent,
  DocumentFieldComponent,
  FieldComponent,
  FirstError,
  InputComponent,
  RecordFormComponent,
};

/** What a screen imports that adds and edits records. */
export const recordParts = [ChoiceFieldComponent, DocumentFieldComponent, formParts, RecordFormComponent] as const;
