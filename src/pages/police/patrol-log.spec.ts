/*
 * Checks how `changeOf` splits the difference between a stored and an entered log into ids to
 * delete and files to add, and how `bytesToSize` chooses units and digits.
 */
import { bytesToSize, changeOf } from './patrol-log';
import type { PoliceSign } from './police.service';

/**
 * One address occurs twice and there are two voice notes, so that matching must go by single
 * entries.
 */
const stored: PoliceSign = {
  id: '7',
  log: [{ id: '3', pinsContent: '一切正常' }],
  files: [
    { id: 11, fileName: '', fileUrl: '/a.jpg', fileType: '0' },
    { id: 12, fileName: '', fileUrl: '/a.jpg', fileType: '0' },
    { id: 13, fileName: '', fileUrl: '/old.mp3', fileType: '2' },
    { id: 14, fileName: '', fileUrl: '/voice.mp3', fileType: '2' },
  ],
};

describe('patrol log', () => {
  it('new files are sent, removed ones deleted, and older voice notes kept', () => {
    const log = {
      text: '有一处积水',
      media: ['/a.jpg', '/b.mp4'],
      voice: { url: '/new.mp3', duration: '07', size: 2048 },
    };
    // The one entered "/a.jpg" uses up file 11, which leaves 12 to delete. The new recording
    // replaces 14, the last voice note. "附件2" counts the place among the entered files, not the
    // sent ones.
    expect(changeOf(stored, log, true)).toEqual({
      log: { id: '3', pinsContent: '有一处积水' },
      delFiles: '12,14',
      file: [
        { id: '', fileName: '附件2.mp4', fileUrl: '/b.mp4', fileType: '1' },
        {
          id: '',
          logId: '',
          fileName: expect.stringMatching(/^录音\d+$/),
          fileUrl: '/new.mp3',
          fileType: '2',
          fileLength: '07',
          fileSize: '2.000 KB',
        },
      ],
      signoutStatus: true,
    });
  });

  // Four significant digits: 1234567 / 1024² is about 1.1774, hence "1.177 MB".
  it.each([
    [0, '0 B'],
    [1023, '1023 B'],
    [1024, '1.000 KB'],
    [1234567, '1.177 MB'],
  ])('writes a size of %d bytes as %s', (bytes, text) => expect(bytesToSize(bytes)).toBe(text));
});
