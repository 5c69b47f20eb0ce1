import { Injectable, inject, signal } from '@angular/core';
import type { UserProfile } from '../profile.service';
import { ApiService } from '../requests/api.service';

/** The names and pictures that school members have chosen for themselves. */
@Injectable({ providedIn: 'root' })
export class MembersService {
  private readonly api = inject(ApiService);
  private readonly profiles = signal<Readonly<Record<string, UserProfile | undefined>>>({});

  /** Failures show no message. */
  async load(ids: Iterable<string>): Promise<void> {
    const uniqueIds = [...new Set(ids)];
    if (!uniqueIds.length) return;
    const url = '/v1/profile/findProfilesByDomainUserIds';
    const reply = await this.api.platform<Record<string, UserProfile> | null>(url, uniqueIds);
    if (reply.ok) this.profiles.update((held) => ({ ...held, ...reply.data }));
  }

  pictureOf(id: string): string | undefined {
    return this.profiles()[id]?.avatar;
  }

  nameOf(id: string, officialName: string): string {
    const profile = this.profiles()[id];
    return profile?.nickName || profile?.realName || officialName;
  }
}
