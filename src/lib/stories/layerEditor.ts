/*
 * Keeps the layers of a canvas, the selection, the text being written and the open panel in one
 * store. Each method builds a new state from the current one and leaves the old lists untouched,
 * so subscribers can compare by identity. Layers get an id on the way in and lose it in `output`,
 * which also skips blank texts. The order of the list is the drawing order: new layers go to its
 * end, a new drawing to its start.
 */
import type { DrawLayer, OverlayStroke, StoryOverlay, TextLayer } from '#/contract/overlays';
import { written } from '#/shared/written';
import { createStore, type Store } from '../store';

/** The id is only for the editor. */
export type EditedLayer = StoryOverlay & { id: string };

/** A layer that has a place and is moved by itself. */
export type MovableLayer = Exclude<EditedLayer, { type: 'draw' | 'crop' | 'mention' }>;

export interface LayerState {
  /** In drawing order. */
  layers: readonly EditedLayer[];
  selected: string | null;
  /** The text that is being written. */
  editing: string | null;
  panel: 'stickers' | 'draw' | null;
}

/** The layers of one canvas while they are made. */
export interface LayerEditor {
  readonly state: Store<LayerState>;
  /** Lies above all others, and is the selected one. */
  add(layer: StoryOverlay): string;
  /**
   * Fields that `changes` doesn't name keep their values.
   */
  change(id: string, changes: object): void;
  remove(id: string): void;
  select(id: string | null): void;
  /**
   * Without an id a new text is added first.
   */
  write(id?: string): void;
  /** A text without words goes. */
  finishWriting(): void;
  togglePanel(panel: LayerState['panel']): void;
  draw(stroke: OverlayStroke): void;
  undoStroke(): void;
  /** As it is stored. */
  output(): StoryOverlay[];
}

const NEW_TEXT: TextLayer = {
  type: 'text',
  text: '',
  color: '#ffffff',
  font: 'classic',
  align: 'center',
  bg: null,
  x: 0.5,
  y: 0.42,
  scale: 1,
  rotate: 0,
};

/**
 * Shared by all editors, so that two layers made in the same millisecond still get different ids.
 */
let made = 0;

function withId<Layer extends StoryOverlay>(layer: Layer): Layer & { id: string } {
  made += 1;
  return { ...layer, id: `ov${Date.now()}_${made - 1}` };
}

export function createLayerEditor(start: readonly StoryOverlay[] = []): LayerEditor {
  const state = createStore<LayerState>({
    layers: start.map(withId),
    selected: null,
    editing: null,
    panel: null,
  });
  // The merged state is a new object each time, so the store tells its listeners even when the
  // values are the same.
  const set = (changes: Partial<LayerState>) => state.set((now) => ({ ...now, ...changes }));
  const drawing = () =>
    state.get().layers.find((layer): layer is DrawLayer & { id: string } => layer.type === 'draw');

  function add(layer: StoryOverlay): string {
    const added = withId(layer);
    set({ layers: [...state.get().layers, added], selected: added.id, panel: null });
    return added.id;
  }

  function change(id: string, changes: object) {
    set({ layers: state.get().layers.map((layer) => (layer.id === id ? { ...layer, ...changes } : layer)) });
  }

  // Removing another layer than the selected one leaves the selection alone.
  function remove(id: string) {
    const { layers, selected } = state.get();
    set({ layers: layers.filter((layer) => layer.id !== id), selected: selected === id ? null : selected });
  }

  return {
    state,
    add,
    change,
    remove,
    select: (selected) => set({ selected, panel: null }),
    // The default runs only when no id is given. `add` has then already put the text on top and
    // told the listeners once, before this second change.
    write: (id = add(NEW_TEXT)) => set({ editing: id, selected: id, panel: null }),
    finishWriting() {
      const { layers, editing } = state.get();
      const text = layers.find((layer) => layer.id === editing);
      // Goes before `editing` is cleared, and `remove` also drops the selection if it was this
      // text. A text with words stays selected.
      if (text && isBlank(text)) remove(text.id);
      set({ editing: null, panel: null });
    },
    // Asking for the panel that is open closes it: 'draw' while 'draw' is open gives null.
    togglePanel: (panel) => set({ selected: null, panel: state.get().panel === panel ? null : panel }),
    draw(stroke) {
      const there = drawing();
      // The first stroke puts the drawing at the start of the list, beneath everything else. Later
      // strokes join that layer, wherever it stands.
      if (there) change(there.id, { strokes: [...there.strokes, stroke] });
      else set({ layers: [withId({ type: 'draw', strokes: [stroke] }), ...state.get().layers] });
    },
    undoStroke() {
      const there = drawing();
      if (!there) return;
      // The last stroke takes the layer with it, so undoing never leaves an empty drawing.
      if (there.strokes.length > 1) change(there.id, { strokes: there.strokes.slice(0, -1) });
      else remove(there.id);
    },
    output: () =>
      state
        .get()
        .layers.filter((layer) => !isBlank(layer))
        .map(({ id, ...layer }) => layer as StoryOverlay),
  };
}

const isBlank = (layer: StoryOverlay) => layer.type === 'text' && written(layer.text) === '';
