/*
 * Builds a function that opens a document's preview in `BrowserPage`. Call it where `inject`
 * works, such as in a field initializer.
 */
import { inject } from '@angular/core';
import { NavService } from '../../core/navigation/nav.service';
import { SettingService } from '../../core/setting.service';

export function documentPreview(): (url: string) => void {
  const nav = inject(NavService);
  const setting = inject(SettingService);
  return (url) => void nav.push('BrowserPage', { browser: { title: '文件预览', link: setting.previewOf(url) } });
}
