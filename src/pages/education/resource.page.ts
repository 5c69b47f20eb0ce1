/*
 * Loads one resource of the library by its id and gives the template what it needs to present it,
 * including helpers for times and names, the download service and a handler for sound that cannot
 * be played.
 */
import { DatePipe } from '@angular/common';
import { ChangeDetectionStrategy, Component, inject, input } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { downloadOutline, pause, play } from 'ionicons/icons';
import { Downloads } from '../../components/files/downloads.component';
import { VgVideoComponent } from '../../components/media/vg-video.component';
import { LoadStateComponent } from '../../components/page/load-state.component';
import { loaded } from '../../components/page/loaded';
import { PageHeader } from '../../components/page/page-header.component';
import { Article } from '../../components/records/article.component';
import { RichText } from '../../components/records/rich-text.component';
import { SoundDirective } from '../../components/voice/sound.directive';
import { UtilService } from '../../core/dialogs/util.service';
import { DownloadService } from '../../core/files/download.service';
import { getName } from '../../core/texts/texts';
import { mToMs } from '../../core/texts/times';
import { EducationService, type Id } from './education.service';

// Runs once when the module is loaded, before the component can render an ion-icon that refers to
// one of these names.
addIcons({ downloadOutline, pause, play });

@Component({
  selector: 'app-resource-page',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [
    Article,
    DatePipe,
    Downloads,
    IonContent,
    IonIcon,
    LoadStateComponent,
    PageHeader,
    RichText,
    SoundDirective,
    VgVideoComponent,
  ],
  templateUrl: './resource.page.html',
  styleUrl: './resource.page.css',
})
export class ResourcePage {
  readonly id = input.required<Id>();

  private readonly education = inject(EducationService);
  private readonly util = inject(UtilService);
  protected readonly downloads = inject(DownloadService);

  /**
   * A template can reach only members of its component, so imported functions have to be exposed
   * as fields. DatePipe reads numbers as milliseconds, whereas the createTime of a resource is in
   * seconds and cannot go to the pipe as it is.
   */
  protected readonly ms = mToMs;
  protected readonly nameOf = getName;
  protected readonly resource = loaded(this.id, (id) => this.education.resource(id));

  /**
   * Only shows a message. The loaded resource is left as it is, so the rest of the page stays in
   * place.
   */
  protected soundFailed(): void {
    this.util.presentToast('音频播放失败');
  }
}
