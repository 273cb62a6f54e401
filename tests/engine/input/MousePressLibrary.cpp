#include <SDL2/SDL.h>
#include <gtest/gtest.h>

#include "engine/input/Input.h"
#include "engine/world/World.h"

#include <SDL2/SDL_syswm.h>  // last: X has macros with names of ours
#undef None

#ifdef SDL_VIDEO_DRIVER_X11
using namespace engine;

// A window that was minimised with a button held misses the release. SDL then leaves the next press out.
TEST(MousePress, CountsOnceWhetherOrNotSdlTellsIt) {
    for (const bool isToldBySdl : {true, false}) {
        World world;
        World::Scope scope(world);
        auto& input = world.part<Input>();
        std::vector<InputEvent> heard;
        Object listener;
        input.happened.subscribe(&listener, [&heard](const InputEvent& event) { heard.push_back(event); });
        const auto happens = [&input](int inX, unsigned bySdl, bool isTold) {
            SDL_SysWMmsg message{};
            message.subsystem = SDL_SYSWM_X11;
            message.msg.x11.event.type = inX;
            auto& button = message.msg.x11.event.xbutton;
            button.button = 1, button.x = 30, button.y = 40;
            SDL_Event event{};
            event.type = SDL_SYSWMEVENT;
            event.syswm.msg = &message;
            input.take(event, {100, 100});
            event = {};
            event.type = bySdl;
            event.button.button = SDL_BUTTON_LEFT, event.button.x = 30, event.button.y = 40;
            if (isTold) input.take(event, {100, 100});
        };
        happens(ButtonPress, SDL_MOUSEBUTTONDOWN, isToldBySdl);
        happens(ButtonRelease, SDL_MOUSEBUTTONUP, true);
        world.frame();
        ASSERT_EQ(heard.size(), 2u) << isToldBySdl;
        EXPECT_EQ(heard[0].kind, InputKind::PointerDown);
        EXPECT_EQ(heard[0].position, Vec2(30, 40));
        EXPECT_EQ(heard[1].kind, InputKind::PointerUp);
    }
}
#endif
