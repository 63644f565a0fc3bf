import { ChangeDetectorRef, Component, computed, ElementRef, inject, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { ScrollArrowsComponent } from '@app/blocks/scroll-arrows/scroll-arrows.component';
import { ScrollEndComponent } from '@app/blocks/scroll-end/scroll-end.component';
import { DealerSession } from '@app/services/session/dealer-session';
import { listResource } from '@app/services/server-resource';
import { serverPaths } from '@app/services/server/server-paths';
import { get } from '@app/services/server/request';
import { buildDealerTree, DealerRecord, TreeRow } from './dealer-tree';

/**
 * Shows the logged-in dealer and all dealers below them as a tree. The arrow keys move the focus, and expand or
 * collapse branches.
 */
@Component({
  selector: 'app-dealer-hierarchy',
  imports: [ResourceStatusComponent, IonIcon, PageComponent, ScrollArrowsComponent, ScrollEndComponent],
  templateUrl: './dealer-hierarchy.page.html',
  styleUrl: './dealer-hierarchy.page.css',
})
export class DealerHierarchyPage {
  private readonly changeDetectorRef = inject(ChangeDetectorRef);
  private readonly userId = inject(DealerSession).dealer.userId;
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly dealers = listResource<DealerRecord>(() =>
    get(serverPaths.dealerHierarchy, { userId: this.userId }),
  );

  private readonly closedDealerIds = signal<ReadonlySet<string>>(new Set());
  protected readonly rows = computed(() => {
    const closedDealerIds = this.closedDealerIds();
    const tree = buildDealerTree(this.dealers.value());
    return tree.filter(({ ancestorIds }) => !ancestorIds.some(id => closedDealerIds.has(id)));
  });
  /** How many rows are rendered. Grows as the user scrolls. */
  protected readonly drawnRowCount = signal(60);

  /** Index of the row that can be reached with the Tab key. */
  protected readonly focusableIndex = signal(0);

  protected isOpen({ dealer, isParent }: TreeRow) {
    return isParent && !this.closedDealerIds().has(dealer.dealerId);
  }

  protected toggle(row: TreeRow) {
    this.setOpen(row, !this.isOpen(row));
  }

  private setOpen({ dealer, isParent }: TreeRow, shouldBeOpen: boolean) {
    if (!isParent) return;
    const closedDealerIds = new Set(this.closedDealerIds());
    if (shouldBeOpen) closedDealerIds.delete(dealer.dealerId);
    else closedDealerIds.add(dealer.dealerId);
    this.closedDealerIds.set(closedDealerIds);
  }

  protected handleKey(event: KeyboardEvent, index: number) {
    const row = this.rows()[index];
    const isOpen = this.isOpen(row);
    const keyActions: Partial<Record<string, () => void>> = {
      ArrowDown: () => this.focusRow(index + 1),
      ArrowUp: () => this.focusRow(index - 1),
      ArrowRight: () => (isOpen ? this.focusRow(index + 1) : this.setOpen(row, true)),
      ArrowLeft: () => (isOpen ? this.setOpen(row, false) : this.focusRow(this.findParentIndex(row))),
      Home: () => this.focusRow(0),
      End: () => this.focusRow(this.rows().length - 1),
      Enter: () => this.toggle(row),
    };
    const runAction = keyActions[event.key];
    if (!runAction) return;
    event.preventDefault();
    runAction();
  }

  private findParentIndex({ ancestorIds }: TreeRow) {
    return this.rows().findIndex(({ dealer }) => dealer.dealerId === ancestorIds.at(-1));
  }

  private focusRow(index: number) {
    const isDrawn = index < this.drawnRowCount();
    if (!isDrawn) {
      // Render the row right away, because we can only focus an element that exists.
      this.drawnRowCount.set(index + 1);
      this.changeDetectorRef.detectChanges();
    }
    this.host.querySelectorAll<HTMLElement>('tbody tr')[index]?.focus();
  }
}
