/*
 * Shows zones and their terminals as a tree of checkboxes and passes each change to
 * `Loudspeakers`. Zones and terminals become nodes of the same shape that carry the terminals they
 * stand for, so checking and toggling need no distinction between them. The choice itself isn't
 * kept here: the checkboxes are derived from the addresses in `speakers.chosen()`.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { Tree, type TreeNode } from '../../components/lists/tree.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { RowOf } from '../../directives/row-of.directive';
import type { Terminal, Zone } from './broadcast.service';
import { Loudspeakers } from './loudspeakers';
import { shortName } from './texts';

interface Node extends TreeNode {
  /**
   * The terminals that the checkbox covers: all those of a zone, or the single one of a leaf.
   */
  terminals: Terminal[];
  children: Node[];
  /**
   * Undefined for a zone, which is how the template knows to show no status tag.
   */
  online?: boolean;
}

const terminalNode = (terminal: Terminal, id: string): Node => {
  return {
    id,
    data: { name: shortName(terminal.name) },
    terminals: [terminal],
    children: [],
    online: terminal.onLine === true,
  };
};

/**
 * Builds IDs from positions, which keeps them unique even if names repeat. The second zone with
 * two terminals gets "1", and its children get "1/0" and "1/1".
 */
const zoneNode = ({ name, itcTerminalList: terminals }: Zone, index: number): Node => ({
  id: `${index}`,
  data: { name: `${name} ( ${terminals.length} )` },
  terminals,
  children: terminals.map((terminal, place) => terminalNode(terminal, `${index}/${place}`)),
});

/** The choice of terminals for broadcasts. Each change is saved immediately. */
@Component({
  selector: 'app-broadcast-region-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, LoadStateComponent, PageHeader, RowOf, Tree],
  template: `
    <ion-header heading="选择区域" />
    <ion-content>
      @if (rows().length) {
        <div class="card">
          <app-tree [initiallyVisible]="always">
            <ng-template [rowOf]="{ rows }" let-node>
              @if (node.online !== undefined) {
                <span class="tag" [class]="node.online ? 'green' : 'grey'">{{ node.online ? '在线' : '离线' }}</span>
              }
              <input
                type="checkbox"
                [attr.aria-label]="node.data.name"
                [checked]="isChosen(node)"
                (change)="toggle(node, $any($event.target).checked)"
              />
            </ng-template>
          </app-tree>
        </div>
      } @else {
        <app-load-state [of]="zones" />
      }
    </ion-content>
  `,
})
export class BroadcastRegionPage {
  private readonly speakers = inject(Loudspeakers);

  protected readonly zones = loaded(
    () => undefined,
    () => this.speakers.readZones(),
  );
  /**
   * Empty before the zones are loaded, in which case the template shows the load state.
   */
  protected readonly rows = computed(() => this.zones.data()?.map(zoneNode) ?? []);
  protected readonly always = () => true;

  protected isChosen({ terminals }: Node): boolean {
    const chosen = this.speakers.chosen();
    // A zone counts as chosen when all its terminals are, so one of two leaves it unchecked. The
    // length is tested because `every()` is true for an empty array, and an empty zone would
    // appear checked.
    return terminals.length > 0 && terminals.every(({ address }) => chosen.includes(address));
  }

  /** Chooses or deselects the terminals of a node. Also deselects terminals that the server no longer lists. */
  protected toggle(node: Node, chosen: boolean): void {
    const known = new Set(this.rows().flatMap(({ terminals }) => terminals.map(({ address }) => address)));
    const addresses = node.terminals.map(({ address }) => address);
    // Keeps the listed addresses, minus those of the node when deselecting. With a, b and c listed
    // and a, b and x chosen, deselecting b leaves a, since x is no longer listed.
    const others = this.speakers.chosen().filter((one) => known.has(one) && (chosen || !addresses.includes(one)));
    // The set removes duplicates: with a and b chosen, choosing a zone of b and c gives a, b, c.
    this.speakers.chooseTerminals([...new Set([...others, ...(chosen ? addresses : [])])]);
  }
}
