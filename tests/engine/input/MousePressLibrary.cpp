/*
 * Gives Input the same mouse press from two sources: raw X11 events wrapped in SDL_SYSWMEVENT, by
 * happens(), and SDL's own button events, by isTold(). Both go through Input::take(), and heard is
 * looked at after world.frame(). The tests want one press and one release out of the two tellings,
 * also when SDL leaves its press out. They also want a press to end when the pointer enters the
 * window with the button no longer held.
 */
#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include "engine/interface/Button.h"
#include "engine/interface/Canvas.h"
#include "engine/interface/PointerInput.h"
#include "engine/world/World.h"

#include <SDL2/SDL_syswm.h>  // last: X has macros with names of ours
#undef None

#ifdef SDL_VIDEO_DRIVER_X11
using namespace engine;

namespace {

struct MousePress : testing::Test {
    World world;
    World::Scope scope{world};
    std::vector<InputEvent> heard;
    // Declared last and so destroyed first, before heard, into which the subscribed lambda writes.
    Object listener;

    MousePress() {
        world.part<Input>().happened.subscribe(&listener, [this](const InputEvent& event) { heard.push_back(event); });
    }
    // The state is that of the buttons before it.
    void happens(int inX, unsigned button, unsigned state) {
        // The SDL event holds just a pointer to this message, which ends with the function, so
        // take() has to read it at once.
        SDL_SysWMmsg message{};
        message.subsystem = SDL_SYSWM_X11;
        XEvent& told = message.msg.x11.event;
        told.type = inX;
        told.xbutton.x = 30, told.xbutton.y = 40;
        // XEvent is a union, and a crossing event keeps its state at another place than a button
        // event. The button is not used for it.
        if (inX == EnterNotify)
            told.xcrossing.state = state;
        else
            told.xbutton.button = button, told.xbutton.state = state;
        SDL_Event event{};
        event.type = SDL_SYSWMEVENT;
        event.syswm.msg = &message;
        world.part<Input>().take(event, {100, 100});
    }
    void isTold(unsigned bySdl, int button) {
        SDL_Event event{};
        event.type = bySdl;
        event.button.button = std::uint8_t(button), event.button.x = 30, event.button.y = 40;
        world.part<Input>().take(event, {100, 100});
    }
};

}

// A window that was minimised with a button held misses the release. SDL then leaves the next press out.
TEST_F(MousePress, CountsOnceWhetherOrNotSdlTellsIt) {
    for (const bool isToldBySdl : {true, false}) {
        heard.clear();
        happens(ButtonPress, Button1, 0);
        if (isToldBySdl) isTold(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT);
        happens(ButtonRelease, Button1, Button1Mask);
        isTold(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT);
        world.frame();
        // An assertion rather than an expectation, because the lines below read heard[0] and
        // heard[1].
        ASSERT_EQ(heard.size(), 2u) << isToldBySdl;
        EXPECT_EQ(heard[0].kind, InputKind::PointerDown);
        EXPECT_EQ(heard[0].position, Vec2(30, 40));
        EXPECT_EQ(heard[1].kind, InputKind::PointerUp);
    }
}

TEST_F(MousePress, EndsWhenThePointerComesBackWithoutIt) {
    Node& root = Node::create("Canvas");
    root.add<Canvas>();
    Node& node = Node::create("Button", &root);
    Element::on(node).setAt(Place::fill);
    int clicks = 0;
    node.add<Button>().onClick.subscribe(&node, [&] { ++clicks; });
    world.part<PointerInput>();
    const auto click = [&] {
        happens(ButtonPress, Button1, 0), isTold(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_LEFT);
        happens(ButtonRelease, Button1, Button1Mask), isTold(SDL_MOUSEBUTTONUP, SDL_BUTTON_LEFT);
        world.frame();
    };
    // The right button is 3 for X and for SDL, but 1 in the engine's events, as the check of
    // heard[1].button shows.
    happens(ButtonPress, Button3, 0), isTold(SDL_MOUSEBUTTONDOWN, SDL_BUTTON_RIGHT);
    happens(EnterNotify, 0, Button3Mask);
    world.frame();
    EXPECT_EQ(heard.size(), 1u) << "still held";
    // Now the state lacks Button3Mask, so the release that nobody told is made up for. With the
    // mask, two steps above, the press went on.
    happens(EnterNotify, 0, 0);
    world.frame();
    ASSERT_EQ(heard.size(), 2u);
    EXPECT_EQ(heard[1].kind, InputKind::PointerUp);
    EXPECT_EQ(heard[1].button, 1);
    // The made-up release leaves nothing behind that would spoil or double the next left click.
    click();
    EXPECT_EQ(clicks, 1);
}
#endif
