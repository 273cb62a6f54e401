#pragma once
#include "ui/views/UIView.h"

namespace Game {

// Opens a window that the player has not asked for, over the screen that does: as soon as no other window, no guide and
// no input lock is there, one after the other in the order asked. Resolves when it has closed, or could not be opened.
// Rejected with a NonFatalException when the player leaves the screen: then nobody has seen the window, or it closed
// with its screen.
Promise<> openOver(UIView& screen, const std::string& path, const ViewData& data = {});

// Whether such a window could open now.
bool isFreeForWindow(const UIView& screen);

}
