import { ChangeDetectorRef, Component, computed, ElementRef, inject, signal } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { ResourceStatusComponent } from '@app/blocks/resource-status/resource-status.component';
import { PageComponent } from '@app/blocks/page/page.component';
import { ScrollEndComponent } from '@app/blocks/scroll-end/scroll-end.component';
import { DealerSession } from '@app/services/session/dealer-session';
import { listResource } from '@app/services/server-resource';
import { provisionalPaths } from '@app/services/server/provisional-paths';
import { get } from '@app/services/server/request';
import { buildDealerTree, DealerRecord, TreeRow } from './dealer-tree';

/** Shows the dealer and all dealers below as a tree. The arrow keys move the focus, and open and close branches. */
@Component({
  selector: 'app-dealer-hierarchy',
  imports: [ResourceStatusComponent, IonIcon, PageComponent, ScrollEndComponent],
  templateUrl: './dealer-hierarchy.page.html',
  styleUrl: './dealer-hierarchy.page.css',
})
export class DealerHierarchyPage {
  private readonly changeDetectorRef = inject(ChangeDetectorRef);
  private readonly userId = inject(DealerSession).dealer.userId;
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly dealers = listResource<DealerRecord>(() =>
    get(provisionalPaths.dealerHierarchy, { userId: this.userId }),
  );

  protected readonly closed = signal<ReadonlySet<string>>(new Set());
  protected readonly rows = computed(() => {
    const closed = this.closed();
    return buildDealerTree(this.dealers.value()).filter(({ above }) => !above.some(id => closed.has(id)));
  });
  protected readonly count = signal(60);

  /** Index of the row that can be reached with the Tab key. */
  protected readonly current = signal(0);

  protected toggle({ dealer, isParent }: TreeRow, opens = this.closed().has(dealer.dealerId)) {
    if (!isParent) return;
    const closed = new Set(this.closed());
    if (opens) closed.delete(dealer.dealerId);
    else closed.add(dealer.dealerId);
    this.closed.set(closed);
  }

  protected steer(event: KeyboardEvent, index: number) {
    const row = this.rows()[index];
    const isOpen = row.isParent && !this.closed().has(row.dealer.dealerId);
    const steps: Record<string, () => void> = {
      ArrowDown: () => this.goTo(index + 1),
      ArrowUp: () => this.goTo(index - 1),
      ArrowRight: () => (isOpen ? this.goTo(index + 1) : this.toggle(row, true)),
      ArrowLeft: () => (isOpen ? this.toggle(row, false) : this.goTo(this.parentOf(row))),
      Home: () => this.goTo(0),
      End: () => this.goTo(this.rows().length - 1),
      Enter: () => this.toggle(row),
    };
    if (!steps[event.key]) return;
    event.preventDefault();
    steps[event.key]();
  }

  private parentOf({ above }: TreeRow) {
    return this.rows().findIndex(({ dealer }) => dealer.dealerId === above.at(-1));
  }

  private goTo(index: number) {
    if (index >= this.count()) {
      this.count.set(index + 1);
      this.changeDetectorRef.detectChanges();
    }
    this.element.querySelectorAll<HTMLElement>('tbody tr')[index]?.focus();
  }
}
