#pragma once
#include "engine/world/World.h"

namespace engine {

// After a fault of its driver, a graphics card forgets all that was on it. Only a new start brings that back.
enum class WindowEnd { Closed, CardLost };

// Steps the world once for each picture that the window shows, hands over what the player does, and returns when the
// window is closed or the game wants to quit. It keeps to the pace of the screen, to what one core can draw where there
// is no graphics card, and to thirty pictures a second behind other windows, or ten without a card. F11 and Alt+Enter
// fill the screen; the next start opens the window where it was. While the window is minimised the world stands still,
// and the desktop shows the reminders that are due. The world draws with the window's device: see Graphics::use. A
// window that opens for the first time is as large as there is room for, and stands beside the others that are open.
WindowEnd runInWindow(World& world, int otherWindows = 0);

// Without a graphics card each point of a window takes the processor's time. Nobody draws one that is never shown.
// Asked on the thread that draws.
enum class WindowDrawnBy { nobody, processor, card };
WindowDrawnBy windowDrawnBy();
inline bool isWindowDrawnByProcessor() { return windowDrawnBy() == WindowDrawnBy::processor; }

// The window's last frame, from its first step until it was handed over to the screen: `world.part<WindowFrame>()`.
struct WindowFrame {
    double took = 0;           // seconds; 0 without a window, and while nobody looks at it
    double period = 1.0 / 60;  // between two pictures of the screen
};

// Whether the window fills the screen: `world.part<FullScreen>()`. Whoever sets `wantsOther` gets the other way as soon as
// nothing is held any more, as with F11.
struct FullScreen {
    std::optional<bool> isOn;  // none without a window
    bool wantsOther = false;
};

// Waits for all that was drawn before.
bool hasWindowLostCard();

}
