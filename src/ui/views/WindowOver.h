#pragma once
#include "ui/views/UIView.h"
#include "ui/views/Window.h"

namespace Game {

namespace detail {
Promise<> openOver(UIView& screen, const char* path, const ViewData& data = {});
}

// Opens a window that the player has not asked for, over the screen that wants it. It waits until there is no other
// window, guide or input lock, and until no button of the screen waits for an answer, which may lead elsewhere. Several
// windows come one after the other, in the order in which they were asked for. Resolves when the window has closed, or
// could not be opened. Rejected with a NonFatalException when the player leaves the screen: then the window was never
// seen, or it closed together with its screen.
template <class Data, OpensWindow<Data> Given = RecordOf<Data>>
Promise<> openOver(UIView& screen, const Window<Data>& window, Given data) {
    return detail::openOver(screen, window.path, ViewData(std::move(data)));
}

// True if such a window could open now.
bool isFreeForWindow(const UIView& screen);

}
