#pragma once
#include <functional>

#include "features/minigames/MiniGameEvent.h"
#include "models/GameDataServiceApi.h"

namespace Game {

// The latest event of a small game that the server has pushed, with its course from the game data. It is kept until the
// next one arrives, even when its time is over.
template <class Config>
class PushedEvent : public Object {
public:
    using Event = MiniGameEvent<Config>;

    // `complete` is called for each new event and whenever new game data arrives, once both are there.
    explicit PushedEvent(std::function<void(std::shared_ptr<const Event>)> complete) : complete(std::move(complete)) {
        EventHub::instance()->subscribe<GlobalGameDataEvent>(this, [this](const GlobalGameDataEvent& event) {
            if (!event.globalGameData) return;
            gameData = event.globalGameData;
            link();
        });
    }

    void take(const Event& pushed) {
        event = std::make_shared<Event>(pushed);
        link();
    }
    std::shared_ptr<const Event> get() const { return event; }
    const GameData& globalGameData() const { return gameData; }  // none before the first login

private:
    void link() {
        if (!event || !gameData) return;
        auto& course = event->config.courseDefn;
        course.configItem = gameData->courseConfig.valueOr(course.course);
        complete(event);
    }

    std::function<void(std::shared_ptr<const Event>)> complete;
    std::shared_ptr<Event> event;
    GameData gameData;
};

}
