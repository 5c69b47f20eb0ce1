import { Injectable, inject, signal } from '@angular/core';
import { UtilService } from '../../core/dialogs/util.service';
import type { Piece } from './broadcast.service';

/** The piece that plays on the phone itself, not on the loudspeakers. */
@Injectable({ providedIn: 'any' })
export class Preview {
  private readonly util = inject(UtilService);
  private readonly writablePiece = signal<Piece | undefined>(undefined);
  readonly piece = this.writablePiece.asReadonly();

  /** Compares the URLs, because a piece may have no `id`. */
  isPlaying({ url }: Piece): boolean {
    const piece = this.writablePiece();
    return piece !== undefined && piece.url === url;
  }

  toggle(piece: Piece): void {
    if (this.isPlaying(piece)) this.stop();
    else if (this.piece()) this.util.ionAlert('请先停止当前播放');
    else this.writablePiece.set(piece);
  }

  stop(): void {
    this.writablePiece.set(undefined);
  }
}
