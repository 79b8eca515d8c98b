namespace Engine;

enum InputEventKind { PointerMoved, PointerLeft, PointerButton, Wheel, Key, KeyRepeated, Text, Composition, TouchMoved, TouchButton }
