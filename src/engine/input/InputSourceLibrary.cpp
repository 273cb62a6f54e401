#include <SDL2/SDL.h>

#include "engine/device/DesktopDevice.h"
#include "engine/input/Input.h"
#include "engine/world/World.h"

#include <SDL2/SDL_syswm.h>  // last: X has macros with names of ours
#undef None

namespace engine {

namespace {

constexpr int longestAge = 1000;  // ms; what is older has waited for a game that stood still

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

Vec2 inPixels(int x, int y) { return Vec2(x, y) * DesktopDevice::pixelsPerPoint(); }

int buttonOf(int button) { return button == SDL_BUTTON_LEFT ? 0 : button == SDL_BUTTON_RIGHT ? 1 : 2; }

// Seconds since the window's events were written down. On phones that happens at once, on a thread of its own.
float ageOf(const SDL_Event& event) {
    if (event.common.timestamp == 0) return 0;
    return float(std::clamp(std::int32_t(SDL_GetTicks() - event.common.timestamp), 0, longestAge)) / 1000;
}

// A desktop's events are only written down when the game asks for them, once a frame. But X tells the time of each by
// the clock of the machine that it runs on. When that is another machine, its clock is another one, and the time says
// nothing.
float ageOfMouse(const SDL_SysWMEvent& event) {
#ifdef SDL_VIDEO_DRIVER_X11
    if (!event.msg || event.msg->subsystem != SDL_SYSWM_X11) return 0;
    const XEvent& told = event.msg->msg.x11.event;
    const Time time = told.type == ButtonPress || told.type == ButtonRelease ? told.xbutton.time
                      : told.type == MotionNotify                            ? told.xmotion.time
                                                                             : 0;
    if (time == 0) return 0;
    const auto now = std::chrono::steady_clock::now().time_since_epoch();
    const auto age = std::int32_t(std::uint32_t(std::chrono::duration_cast<std::chrono::milliseconds>(now).count()) -
                                  std::uint32_t(time));
    return age > 0 && age <= longestAge ? float(age) / 1000 : 0;
#else
    return 0;
#endif
}

// What X tells of the mouse's buttons. A window that is minimised with one of them held misses the release. SDL then
// believes that the button is still down, and leaves its next press out.
struct ToldButtons {
    std::optional<InputEvent> press;
    unsigned held = 0;  // so far as the game has heard; bits of SDL_BUTTON

    void take(const SDL_SysWMEvent& event, float age, Input& input) {
#ifdef SDL_VIDEO_DRIVER_X11
        if (!event.msg || event.msg->subsystem != SDL_SYSWM_X11) return;
        const XEvent& told = event.msg->msg.x11.event;
        if (told.type != ButtonPress && told.type != ButtonRelease && told.type != EnterNotify) return;
        const XButtonEvent& mouse = told.xbutton;  // a pointer that comes in has its place there, too
        const unsigned before = (told.type == EnterNotify ? told.xcrossing.state : mouse.state) / Button1Mask;
        InputEvent heard{.position = inPixels(mouse.x, mouse.y), .age = age};
        for (int lost : {SDL_BUTTON_LEFT, SDL_BUTTON_MIDDLE, SDL_BUTTON_RIGHT}) {
            if (!(held & ~before & SDL_BUTTON(lost))) continue;
            heard.kind = lost == SDL_BUTTON_LEFT ? InputKind::PointerCancel : InputKind::PointerUp;
            heard.button = buttonOf(lost);
            input.push(heard);
        }
        held &= before;
        if (told.type == EnterNotify || mouse.button > SDL_BUTTON_RIGHT) return;  // the others are the wheel
        if (told.type == ButtonRelease) return void(held &= ~SDL_BUTTON(mouse.button));
        held |= SDL_BUTTON(mouse.button);
        heard.kind = InputKind::PointerDown;
        heard.button = buttonOf(int(mouse.button));
        press = heard;
#endif
    }
};

}

// A mouse may be reported as a finger too, and a finger as a mouse: each is read once, as what it is.
bool Input::take(const SDL_Event& event, Vec2 windowSize) {
    auto& told = world.part<ToldButtons>();
    if (event.type == SDL_SYSWMEVENT) {  // comes right before what the window makes of it
        if (told.press) push(*std::exchange(told.press, std::nullopt));
        mouseAge = ageOfMouse(event.syswm);
        told.take(event.syswm, mouseAge, *this);
        return false;
    }
    if (event.type == SDL_MOUSEBUTTONDOWN) told.press.reset();
    InputEvent out;
    out.age = std::max(ageOf(event), std::exchange(mouseAge, 0.0f));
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
                       : event.type == SDL_FINGERUP ? InputKind::PointerUp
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
            out.position = inPixels(event.button.x, event.button.y);
            break;
        case SDL_MOUSEMOTION:
            if (event.motion.which == SDL_TOUCH_MOUSEID) return true;
            out.position = inPixels(event.motion.x, event.motion.y);
            break;
        case SDL_MOUSEWHEEL: {
            int x = 0, y = 0;
            SDL_GetMouseState(&x, &y);
            out.kind = InputKind::Wheel;
            out.position = inPixels(x, y);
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
