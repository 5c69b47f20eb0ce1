/*
 * Shows the school's cameras as a tree of groups and opens the live view of a chosen one. The
 * groups are loaded if the user may read them, and `toNode` turns each into a tree node with its
 * cameras as children. The camera record travels in its node, so the button can pass it to the
 * next page without another request.
 */
import { ChangeDetectionStrategy, Component, computed, inject } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { Tree, type TreeNode } from '../../components/lists/tree.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { preloadPages } from '../../core/navigation/load-ahead';
import { NavService } from '../../core/navigation/nav.service';
import { ProfileService } from '../../core/profile.service';
import { RowOf } from '../../directives/row-of.directive';
import { CameraService, type Camera, type CameraGroup } from './camera.service';

interface CameraNode extends TreeNode {
  /**
   * Set for cameras but not for groups, which is how the template decides where to show the
   * button.
   */
  camera?: Camera;
  children: CameraNode[];
}

const nodeOf = (id: string, name: string, children: CameraNode[] = [], camera?: Camera): CameraNode => ({
  id,
  data: { name },
  children,
  camera,
});

function toNode({ name, children = [] }: CameraGroup, index: number): CameraNode {
  // Ids are built from positions, so they stay unique even if names repeat: the second camera of
  // the first group is "0/1".
  const cameras = children.map((camera, at) => nodeOf(`${index}/${at}`, camera.name || '未填写', [], camera));
  // The number in brackets is the count of cameras, so a group with two ends in （2）.
  return nodeOf(`${index}`, `${name || '未填写'}（${cameras.length}）`, cameras);
}

/** The school's cameras, grouped by place. */
@Component({
  selector: 'app-cameras-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [IonContent, LoadStateComponent, PageHeader, RowOf, Tree],
  template: `
    <ion-header heading="校园监控" />
    <ion-content>
      @if (rows().length) {
        <div class="card">
          <app-tree>
            <ng-template [rowOf]="{ rows }" let-node>
              @if (node.camera; as data) {
                <button
                  class="link"
                  [attr.aria-label]="'查看' + node.data.name"
                  (click)="nav.push('MonitoringDetailPage', { data })"
                >
                  查看
                </button>
              }
            </ng-template>
          </app-tree>
        </div>
      } @else {
        <app-load-state [of]="groups" />
      }
    </ion-content>
  `,
})
export class CamerasPage {
  private readonly cameras = inject(CameraService);
  private readonly profile = inject(ProfileService);
  protected readonly nav = inject(NavService);

  protected readonly groups = loaded(
    () => this.profile.checkPermission('monitoring:read'),
    async (mayRead) => (mayRead ? this.cameras.groups() : { ok: true, data: [] }),
  );
  protected readonly rows = computed(() => (this.groups.data() ?? []).map(toNode));

  constructor() {
    // Loads the code of the live view ahead, so that opening the first camera needn't wait for it.
    preloadPages(() => ['MonitoringDetailPage']);
  }
}
