import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { PickedFile, PickerOptions } from '#/platform/picker';
import { storyMediaLimitError } from '../stories/mediaLimits';
import { pickerActive } from './pickerState';
import {
  captureChatMedia,
  pickAvatarFromGallery,
  pickChatMedia,
  pickChatMediaMulti,
  pickFromGallery,
  pickScreenshots,
  pickStoryFromGallery,
  recordStory,
} from './pickImage';

const { askCameraPermission, openCamera, openLibrary } = vi.hoisted(() => ({
  askCameraPermission: vi.fn(async () => true),
  openCamera: vi.fn<(options: PickerOptions) => Promise<PickedFile[] | null>>(),
  openLibrary: vi.fn<(options: PickerOptions) => Promise<PickedFile[] | null>>(),
}));
vi.mock('#/platform/picker', () => ({ askCameraPermission, openCamera, openLibrary }));
const showToast = vi.hoisted(() => vi.fn<(text: string) => void>());
vi.mock('../toastBus', () => ({ showToast }));

const file = (more: Partial<PickedFile> = {}): PickedFile => ({
  uri: 'file:///a.jpg',
  width: 4,
  height: 3,
  ...more,
});

beforeEach(() => vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.resetAllMocks();
});

test.each([
  [4, { items: 4, over: 0 }],
  [13, { items: 10, over: 3 }],
])('of %i picked files an album of ten takes %j', async (picked, { items, over }) => {
  openLibrary.mockResolvedValue(Array.from({ length: picked }, () => file()));
  const batch = await pickChatMediaMulti(10);
  expect([batch?.items.length, batch?.over]).toEqual([items, over]);
});

test.each([
  [{ uri: 'file:///clip.MOV' }, 'video'],
  [{ mimeType: 'Video/mp4' }, 'video'],
  [{ type: 'video' as const }, 'video'],
  [{ uri: 'file:///mp4.png' }, 'image'],
])('%j is a %s', async (more, kind) => {
  openLibrary.mockResolvedValue([file(more)]);
  expect((await pickChatMedia())?.kind).toBe(kind);
});

test('photos that can’t be shown stay behind, and the user is told', async () => {
  const unreadable = file({ width: 0, height: 0, unreadable: true });
  openLibrary.mockResolvedValue([unreadable, file(), unreadable]);
  expect((await pickChatMediaMulti())?.items).toMatchObject([{ asset: { width: 4 } }]);
  openLibrary.mockResolvedValue([unreadable]);
  for (const pick of [pickChatMediaMulti, pickChatMedia, pickAvatarFromGallery, pickFromGallery])
    expect(await pick()).toBeNull();
  const alone = 'That photo can’t be shown — try another one';
  expect(showToast.mock.calls.map(([text]) => text)).toEqual([
    'Left out 2 photos that can’t be shown',
    ...Array.from({ length: 4 }, () => alone),
  ]);
  // Stories say so on their own page.
  expect(await pickStoryFromGallery()).toMatchObject({ width: 0 });
});

test('a video that is filmed for a story fits into it, also where the camera ends a little late', async () => {
  openCamera.mockResolvedValue(null);
  await recordStory(true);
  const { maxSeconds = Infinity } = openCamera.mock.calls[0]![0];
  expect(storyMediaLimitError('video', { durationMs: maxSeconds * 1000 + 500 })).toBeNull();
});

describe('the system’s picker', () => {
  test('that fails for the kinds asked for is opened once more without them', async () => {
    openLibrary.mockRejectedValueOnce(new Error('no such picker')).mockResolvedValueOnce([file()]);
    expect(await pickScreenshots(3)).toHaveLength(1);
    expect(openLibrary.mock.calls[1]![0]).toMatchObject({ kinds: undefined, quality: 0.6, limit: 3 });

    openLibrary.mockRejectedValue(new Error('no picker at all'));
    await expect(pickScreenshots(3)).rejects.toThrow('no picker at all');
    await expect(pickFromGallery()).rejects.toThrow('no picker at all');
    expect(openLibrary).toHaveBeenCalledTimes(5);
  });

  test('counts as open until eight seconds after it has closed', async () => {
    await vi.advanceTimersByTimeAsync(8_000);
    expect(pickerActive()).toBe(false);
    let close = (_files: null) => undefined as void;
    openLibrary.mockReturnValue(new Promise((resolve) => (close = resolve)));
    const picking = pickChatMedia();
    await vi.advanceTimersByTimeAsync(700_000);
    expect(pickerActive()).toBe(true);
    close(null);
    expect(await picking).toBeNull();
    await vi.advanceTimersByTimeAsync(7_999);
    expect(pickerActive()).toBe(true);
    await vi.advanceTimersByTimeAsync(1);
    expect(pickerActive()).toBe(false);
  });

  test('isn’t opened for the camera without the permission', async () => {
    askCameraPermission.mockResolvedValue(false);
    expect(await captureChatMedia(true)).toBeNull();
    expect(openCamera).not.toHaveBeenCalled();
  });
});
