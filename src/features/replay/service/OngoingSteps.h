#pragma once
#include <functional>
#include <typeindex>

#include "engine/tween/Tween.h"
#include "models/ReplayAction.h"

namespace Game {

// What is told in every frame would fill a record within seconds. Of each such kind, this hands on ten steps a second,
// and always the last one before something else happens. A step that says the same as the one before, such as that of a
// finger that rests, is left out.
class OngoingSteps final : public Object {
public:
    using Step = std::shared_ptr<ReplayUserAction>;
    explicit OngoingSteps(std::function<void(const Step&)> record) : record(std::move(record)) {}

    void take(const Step& step);
    void interrupt();  // call this before something else is recorded
    void clear();      // what waits is lost

private:
    struct Kind {
        std::type_index type;
        const Type* members;
        double recordedAt;  // real time
        Step latest{};
        bool isWaiting = false;  // the latest is not recorded yet
    };
    void handOn(Kind& kind);
    void handOnAll();

    std::function<void(const Step&)> record;
    std::vector<Kind> kinds;
    Tween handingOn;
};

}
