import { Component, computed, input } from '@angular/core';
import { Column } from '@app/blocks/data-grid/column';
import { ListPage } from '@app/blocks/list-page/list-page.component';
import { parseJson } from '@app/services/json';

interface Comment {
  comment: string;
}

/** The comments that a row of an eSIM list holds. */
@Component({
  selector: 'app-comment',
  imports: [ListPage],
  template: `
    <app-list-page
      popup
      [heading]="heading()"
      [rows]="comments()"
      [columns]="columns()"
      [empty]="{ text: '--', also: [','] }"
    />
  `,
})
export class CommentComponent {
  /** `comment` is JSON text of a list, or empty. */
  readonly value = input.required<{ comment?: string }>();
  readonly heading = input('Comment');

  protected readonly comments = computed(() => {
    const comments = parseJson<Comment[]>(this.value().comment);
    return Array.isArray(comments) ? comments : [];
  });
  protected readonly columns = computed((): Column<Comment>[] => [
    { field: 'comment', title: this.heading(), lines: true },
  ]);
}
