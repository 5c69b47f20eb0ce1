import { Injectable, inject, signal } from '@angular/core';
import type { UserProfile } from '../profile.service';
import { ApiService } from '../requests/api.service';

/** How members of schools show themselves: the name that they go by, and their picture. */
@Injectable({ providedIn: 'root' })
export class MembersService {
  private readonly api = inject(ApiService);
  private readonly profiles = signal<Readonly<Record<string, UserProfile | undefined>>>({});

  /** Reads their profiles; nobody is told when they can't be had. */
  async load(ids: Iterable<string>): Promise<void> {
    const wanted = [...new Set(ids)];
    if (!wanted.length) return;
    const url = '/v1/profile/findProfilesByDomainUserIds';
    const reply = await this.api.platform<Record<string, UserProfile> | null>(url, wanted);
    if (reply.ok) this.profiles.update((held) => ({ ...held, ...reply.data }));
  }

  pictureOf(id: string): string | undefined {
    return this.profiles()[id]?.avatar;
  }

  nameOf(id: string, official: string): string {
    const profile = this.profiles()[id];
    return profile?.nickName || profile?.realName || official;
  }
}
