#pragma once
#include <functional>
#include <optional>

#include "camera/InputPanZoomRotate.h"
#include "core/collections/CircularBuffer.h"
#include "engine/input/Input.h"
#include "engine/world/Component.h"

namespace Game {

using namespace engine;

// One finger that drags something of a shot: the aim on the course, or the ball over the interface. It reads the input
// itself in each frame, so it does not matter what lies below the finger. Of two fingers the first one counts.
class InputDrag : public Component {
public:
    std::function<bool()> conditionsDelegate;  // whether a finger that is down may begin; always if none is set
    bool blockingUI = true;                    // no drag while the finger is over the interface
    bool inReplayMode = false;                 // no finger counts: setIsDragging says whether one is down

    Event<> onDragBeginEvent;    // in the frame of the press, even if it ends in that frame
    Event<> onDragUpdatedEvent;  // in each frame after it
    Event<> onDragEndEvent;
    // Sent for each movement of the dragging finger, even several in one frame: its place in pixels from the bottom
    // left, and its real time.
    Event<Vec2, double> onMoved;

    std::optional<Vec2> getMousePosition() const;  // pixels from the bottom left, as cameras have them
    std::optional<Vec2> getPressPosition() const;  // the same for where the finger went down
    double secondsDown() const;                    // of real time; 0 without a finger
    double secondsSinceLast() const;               // since the finger last did anything, such as lifting
    bool isMouseDown() const;
    bool isDragging() const { return dragging; }
    void setIsDragging(bool isDragging);  // sends no event
    bool isOverUI() const;
    bool isOverSceneNode(const Node& target) const;  // whether it, or something inside it, is the topmost thing there
    bool hasBegunOn(const Node& target) const;       // the same where the finger went down, wherever it is now
    // Whether the last drag ended by a reset, or because the device took the touch away: the player did not let go.
    bool wasTakenAway() const { return takenAway; }
    void reset();  // ends a drag; so does the loss of the focus

    void created() override;
    void update() override;
    void applicationFocused(bool hasFocus) override;
    void applicationPaused(bool isPaused) override;

private:
    const Input::Pointer* finger() const;
    void notePress(const InputEvent& event);
    Vec2 fromBottom(Vec2 place) const;
    bool isOn(const Node& target, Vec2 place) const;
    void end();

    bool dragging = false, takenAway = false;
    struct Press {
        int pointer = -1;
        std::int64_t frame = -1;
        bool operator==(const Press&) const = default;
    } press;         // of the finger that drags
    Press newPress;  // that could begin a drag when it came; it may be over before the next update
};

// Remembers what a finger held a moment ago. A finger jerks a little when it lifts, so a shot is not played with its
// very last position.
template <class T>
class HeldInput {
public:
    void push(const T& value, double time) { samples.PushFront({value, time}); }  // what holds from now on
    void clear() { samples.Clear(); }
    std::optional<T> at(double time) const {  // none before the first one
        for (int i = 0; i < samples.Size(); ++i)
            if (samples[i].time <= time) return samples[i].value;
        return {};
    }

    // Since when `isSo` has held without a break; none if it does not hold now.
    template <class Test>
    std::optional<double> since(Test isSo) const {
        std::optional<double> began;
        for (int i = 0; i < samples.Size() && isSo(samples[i].value); ++i) began = samples[i].time;
        return began;
    }

private:
    struct Sample {
        T value{};
        double time = 0;
    };
    CircularBuffer<Sample> samples{256};  // the newest first; a fast mouse sends 1000 a second
};

// Reads the fingers of a player who aims: one drags the aim, or the view; two turn the view and bring it nearer. A
// touch that begins on the interface moves nothing.
class AimingInput : public Component {
public:
    Ref<InputDrag> drag;
    Ref<InputPanZoomRotate> panZoomRotate;

    // Of this frame. The mouse's wheel counts as a pinch.
    float getTwoFingerPinchDelta() const {
        return drag->isOverUI() ? 0 : panZoomRotate->twoFingerPinchDelta + panZoomRotate->wheelDelta;
    }
    float getRotationDelta() const { return drag->isOverUI() ? 0 : panZoomRotate->rotationDelta; }
    std::optional<Vec3> getPanPosition() const { return drag->isOverUI() ? std::nullopt : panZoomRotate->panPosition; }
    bool isNavigating() const { return panZoomRotate->isBeingUsed; }

    void created() override;
    void destroyed() override;
    void enabled() override { setReading(true); }
    void disabled() override { setReading(false); }

private:
    void setReading(bool isReading);
};

}
