#include <SDL2/SDL.h>

#include "engine/input/Input.h"

namespace engine {

namespace {

Key keyOf(const SDL_Keysym& key) {
    if (key.mod & (KMOD_CTRL | KMOD_GUI)) {
        switch (key.sym) {
            case SDLK_a: return Key::SelectAll;
            case SDLK_c: return Key::Copy;
            case SDLK_x: return Key::Cut;
            case SDLK_v: return Key::Paste;
            default: break;
        }
    }
    switch (key.sym) {
        case SDLK_ESCAPE:
        case SDLK_AC_BACK: return Key::Back;
        case SDLK_RETURN:
        case SDLK_KP_ENTER: return Key::Enter;
        case SDLK_BACKSPACE: return Key::Backspace;
        case SDLK_DELETE: return Key::Delete;
        case SDLK_LEFT: return Key::Left;
        case SDLK_RIGHT: return Key::Right;
        case SDLK_UP: return Key::Up;
        case SDLK_DOWN: return Key::Down;
        case SDLK_HOME: return Key::Home;
        case SDLK_END: return Key::End;
        case SDLK_TAB: return Key::Tab;
        case SDLK_SPACE: return Key::Space;
        default: return Key::Other;
    }
}

int buttonOf(int button) { return button == SDL_BUTTON_LEFT ? 0 : button == SDL_BUTTON_RIGHT ? 1 : 2; }

}

// A mouse may be reported as a finger too, and a finger as a mouse: each is read once, as what it is.
bool Input::take(const SDL_Event& event, Vec2 windowSize) {
    InputEvent out;
    switch (event.type) {
        case SDL_FINGERDOWN:
        case SDL_FINGERMOTION:
        case SDL_FINGERUP: {
            if (event.tfinger.touchId == SDL_MOUSE_TOUCHID) return true;
            std::int64_t number = event.tfinger.fingerId;
            auto known = std::ranges::find(fingers, number, &std::pair<std::int64_t, int>::first);
            if (event.type == SDL_FINGERDOWN && known == fingers.end()) {
                int id = 1;
                while (std::ranges::find(fingers, id, &std::pair<std::int64_t, int>::second) != fingers.end()) ++id;
                known = fingers.insert(fingers.end(), {number, id});
            }
            if (known == fingers.end()) return true;
            out.kind = event.type == SDL_FINGERDOWN ? InputKind::PointerDown
                     : event.type == SDL_FINGERUP   ? InputKind::PointerUp
                                                    : InputKind::PointerMove;
            out.pointer = known->second;
            out.position = Vec2(event.tfinger.x, event.tfinger.y) * windowSize;
            if (event.type == SDL_FINGERUP) fingers.erase(known);
            break;
        }
        case SDL_MOUSEBUTTONDOWN:
        case SDL_MOUSEBUTTONUP:
            if (event.button.which == SDL_TOUCH_MOUSEID) return true;
            out.kind = event.type == SDL_MOUSEBUTTONDOWN ? InputKind::PointerDown : InputKind::PointerUp;
            out.button = buttonOf(event.button.button);
            out.position = Vec2(event.button.x, event.button.y);
            break;
        case SDL_MOUSEMOTION:
            if (event.motion.which == SDL_TOUCH_MOUSEID) return true;
            out.position = Vec2(event.motion.x, event.motion.y);
            break;
        case SDL_MOUSEWHEEL: {
            int x = 0, y = 0;
            SDL_GetMouseState(&x, &y);
            out.kind = InputKind::Wheel;
            out.position = Vec2(x, y);
            out.wheel = Vec2(event.wheel.preciseX, event.wheel.preciseY);
            break;
        }
        case SDL_KEYDOWN:
        case SDL_KEYUP:
            out.kind = event.type == SDL_KEYDOWN ? InputKind::KeyDown : InputKind::KeyUp;
            out.key = keyOf(event.key.keysym);
            if (out.key == Key::Other) out.text = SDL_GetKeyName(event.key.keysym.sym);  // "Left Ctrl"
            break;
        case SDL_TEXTINPUT:
            out.kind = InputKind::Text;
            out.text = event.text.text;
            break;
        case SDL_TEXTEDITING:
            out.kind = InputKind::Composing;
            out.text = event.edit.text;
            break;
        case SDL_TEXTEDITING_EXT:
            out.kind = InputKind::Composing;
            out.text = event.editExt.text ? event.editExt.text : "";
            SDL_free(event.editExt.text);
            break;
        default: return false;
    }
    push(std::move(out));
    return true;
}

}
