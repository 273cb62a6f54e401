#pragma once
#include "engine/object/Event.h"

namespace Game {

class ICompletable : public engine::Object {
public:
    engine::Event<> onComplete;
    virtual bool isComplete() const = 0;
};

// A search that the simulation manager steps, once in each pass of a frame, until it is complete.
class IIterable : public ICompletable {
public:
    virtual void iterate() = 0;
};

enum class ShotFinderResult { None, Success, Blocked, Fail };

}
