/*
 * Drives the editor through its methods alone and reads the results from its state and from
 * `output`. Covered are the life of a text, the single drawing and the round trip of a stored
 * list.
 */
import { expect, test } from 'vitest';
import type { OverlayStroke, StoryOverlay } from '#/contract/overlays';
import { createLayerEditor } from './layerEditor';

const line: OverlayStroke = {
  brush: 'pen',
  color: '#fff',
  width: 6,
  pts: [
    [0, 0],
    [1, 1],
  ],
};

test('a text without words leaves nothing behind, one with words stays selected', () => {
  const editor = createLayerEditor();
  for (const text of ['', '  \n']) {
    editor.write();
    editor.change(editor.state.get().editing!, { text });
    // The blank text is still among the layers here, as it is being written, yet the output
    // already leaves it out.
    expect(editor.output()).toEqual([]);
    editor.finishWriting();
    expect(editor.state.get()).toMatchObject({ layers: [], selected: null, editing: null });
  }
  editor.write();
  const id = editor.state.get().editing!;
  editor.change(id, { text: 'Hello' });
  editor.finishWriting();
  expect(editor.state.get()).toMatchObject({ selected: id, editing: null });
  expect(editor.output()).toMatchObject([{ type: 'text', text: 'Hello', x: 0.5, y: 0.42 }]);
});

test('there is one drawing, beneath all that was there before, and none without strokes', () => {
  const editor = createLayerEditor();
  editor.add({ type: 'sticker', emoji: '🌊' });
  editor.draw(line);
  editor.draw({ ...line, color: '#000' });
  expect(editor.output().map(({ type }) => type)).toEqual(['draw', 'sticker']);
  // The first undo drops the black stroke, the second takes the layer away with its last stroke,
  // and the third finds no drawing and changes nothing.
  editor.undoStroke();
  expect(editor.output()[0]).toEqual({ type: 'draw', strokes: [line] });
  editor.undoStroke();
  editor.undoStroke();
  expect(editor.output()).toEqual([{ type: 'sticker', emoji: '🌊' }]);
});

test('a stored list that is opened and finished comes back as it was', () => {
  const stored: StoryOverlay[] = [
    { type: 'draw', strokes: [line] },
    { type: 'mention', username: 'mae' },
    { type: 'gif', url: '/gifs/a.gif', ar: 1, x: 0, scale: 2, rotate: 1080 },
  ];
  const editor = createLayerEditor(stored);
  // The three ids are made in one go, often within the same millisecond, so the counter in them
  // has to tell them apart.
  const ids = editor.state.get().layers.map(({ id }) => id);
  expect(new Set(ids).size).toBe(3);
  // Absent fields must stay absent, and an `x` of 0 or a turn of 1080 must not be normalised.
  expect(editor.output()).toEqual(stored);
  editor.select(ids[2]!);
  editor.togglePanel('draw');
  expect(editor.state.get()).toMatchObject({ selected: null, panel: 'draw' });
  editor.remove(ids[1]!);
  expect(editor.output()).toHaveLength(2);
});
