#pragma once
#include "engine/interface/ScrollView.h"

namespace Game {

using namespace engine;

// What texts have in common that cross a window from right to left, again and again. On real time, so that they go on
// while the game stands still. The player may drag them.
class MarqueeMotion : public Component, public DragHandler {
public:
    float scrollSpeed = 30;  // units a second
    float startDelaySeconds, refreshDelaySeconds = 2;

    void pause() { isPaused = true; }

    void dragBegan(PointerEvent&) override { dragging = true; }
    void dragged(PointerEvent&) override { dragging = true; }
    void dragEnded(PointerEvent&) override { dragging = false; }
    void enabled() override { previousTime = -1; }  // what was crossing goes on from where it was
    void disabled() override { cleanup(); }

protected:
    explicit MarqueeMotion(float startDelay) : startDelaySeconds(startDelay) {}
    void cleanup();  // ends what waits to begin
    void goOn();     // after a pause, without the way that it would have gone
    void resetAfter(float seconds);
    void startAfter(float seconds);
    static void prepare(ScrollView& view);  // so that its content may leave it on both sides
    void moveStep(ScrollView& view);
    void putAt(ScrollView& view, float x);

    virtual void resetContent() = 0;  // back to the beginning of the way
    virtual void endOfScroll() = 0;   // the content has left

    bool hasStarted = false, moving = false;

private:
    void after(float seconds, std::function<void()> call);
    Routine verifyContent();
    double previousTime = -1;  // real time of the last frame seen
    bool dragging = false, isPaused = false;
    std::vector<Tween> waiting;
};

}
