#pragma once
#include <string>

#include "engine/describe/Fields.h"

namespace engine {

// Composing: what an input method has so far of the next text; empty when it gives it up.
enum class InputKind { PointerDown, PointerMove, PointerUp, PointerCancel, Wheel, KeyDown, KeyUp, Text, Composing };
enum class Key {
    None,
    Back,
    Enter,
    Backspace,
    Delete,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    Tab,
    Space,
    SelectAll,
    Copy,
    Cut,
    Paste,
    Other
};

// One thing that a finger, a mouse or a keyboard did.
struct InputEvent {
    static constexpr int mouse = 0;  // fingers count from 1, in the order in which they came

    InputKind kind = InputKind::PointerMove;
    int pointer = mouse;
    int button = 0;    // 0 is the primary one; fingers have no other
    Vec2 position{0};  // pixels from the top left
    Vec2 wheel{0};     // notches, up and to the right
    Key key = Key::None;
    std::string text;
    float age = 0;  // seconds that it happened before the frame in which it is handled

    static void describe(Fields<InputEvent>& f);
};

}
