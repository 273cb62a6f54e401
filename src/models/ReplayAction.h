#pragma once
#include <algorithm>

#include "core/events/EventBus.h"
#include "engine/describe/Fields.h"

// What replays record. Each action is an event, and the event is its own record: whoever publishes it need not know
// whether somebody writes it down. Stored replays and streams know it by the name and the members given here, which
// therefore stay as they are. A reader leaves out actions that it does not know.
//
//     struct PreviewBallEvent final : UserAction<PreviewBallEvent, "BallPreview"> {
//         std::string ballId;
//         static void describe(auto& f) { UserAction::describe(f), f("ballId", &PreviewBallEvent::ballId); }
//     };
namespace Game {

using namespace engine;

struct ReplayAction : EventBase {
    float time = 0;                        // seconds on the clock of its record
    virtual const char* name() const = 0;  // in records
    static void describe(auto& f) { f("time", &ReplayAction::time); }
};

enum class Pace {
    Once,     // each is recorded
    Ongoing,  // told in every frame, as by a finger that pulls the ball: recorded some times a second
    Summed,   // likewise, but it tells a change, and `add` takes in those that were left out
};

// What a player did or saw in a shot.
struct ReplayUserAction : ReplayAction {
    virtual Pace pace() const { return Pace::Once; }
    virtual void add(const ReplayUserAction&) {}

    // The same action in its present form, for those of older records; null for all that have it already.
    virtual std::shared_ptr<ReplayUserAction> upToDate() const { return nullptr; }
};

// What a round showed or decided outside of its shots.
struct ReplayGameAction : ReplayAction {};

// Records hold actions that nobody changes any more: they are shared, and written on other threads.
using ReplayUserActions = std::vector<std::shared_ptr<ReplayUserAction>>;
using ReplayGameActions = std::vector<std::shared_ptr<ReplayGameAction>>;

template <class T>
bool holds(const ReplayUserActions& actions) {
    return std::ranges::any_of(actions, [](auto& each) { return dynamic_cast<const T*>(each.get()) != nullptr; });
}

template <class Family>
using ActionHandler = std::function<void(std::shared_ptr<Family>)>;

namespace detail {

template <std::size_t size>
struct RecordName {
    char text[size];
    consteval RecordName(const char (&name)[size]) { std::copy_n(name, size, text); }
};

template <class Family>
auto& hearEach() {
    static std::vector<void (*)(Object*, const ActionHandler<Family>&)> all;
    return all;
}

// Makes the action T known to readers and recorders, before main begins.
template <class Family, class T>
struct KnownAction {
    explicit KnownAction(const char* name) : subtype(name) {
        hearEach<Family>().push_back([](Object* listener, const ActionHandler<Family>& handler) {
            eventBus().Subscribe<T>(listener, [handler](const T& event) { handler(std::make_shared<T>(event)); });
        });
    }
    SubtypeOf<Family, T> subtype;
};

template <class Family, class T, RecordName recordName>
struct Recorded : Family {
    const char* name() const override { return (void)&known, recordName.text; }

private:
    static inline const KnownAction<Family, T> known{recordName.text};
};

}

// The bases of all actions. One whose pace is `Summed` has an operator += for its change.
template <class T, detail::RecordName name, Pace itsPace = Pace::Once>
struct UserAction : detail::Recorded<ReplayUserAction, T, name> {
    Pace pace() const override { return itsPace; }
    void add(const ReplayUserAction& before) override {
        if constexpr (itsPace == Pace::Summed) static_cast<T&>(*this) += static_cast<const T&>(before);
    }
};
template <class T, detail::RecordName name>
struct GameAction : detail::Recorded<ReplayGameAction, T, name> {};

// Hands over a copy of each action of a family from now on, within the call that publishes it.
//     hearAll<ReplayUserAction>(this, [this](auto action) { add(std::move(action)); });
template <class Family>
void hearAll(Object* listener, const ActionHandler<Family>& handler) {
    for (const auto hear : detail::hearEach<Family>()) hear(listener, handler);
}

}
