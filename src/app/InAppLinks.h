#pragma once
#include <functional>
#include <string>
#include <vector>

#include "core/Failures.h"
#include "engine/object/OrderedMap.h"
#include "engine/world/Component.h"
#include "models/GameDataRecords.h"

namespace Game {

// Knows where the links in news, messages and missions lead, such as "store/coins" (`world.part<InAppLinks>()`). Upper
// and lower case make no difference, in ids either. Features add their places when the game starts (FeatureStart.h).
class InAppLinks {
public:
    using Parts = std::vector<std::string>;  // the parts of a link; the first one names the place
    struct Place {
        std::string name;  // used in the message that it cannot be reached
        std::function<Promise<>(const Parts& link)> open;
    };
    // A place throws this, or rejects its promise with it, if the link leads nowhere.
    struct NoSuchLink : NonFatalException {
        NoSuchLink() : NonFatalException("Link doesn't exist.") {}
    };

    InAppLinks();
    void add(const std::string& firstPart, Place place) { places[firstPart] = std::move(place); }
    // Adds a place that is just a menu screen. If the player has not unlocked the feature yet, the game says how to.
    void addScreen(const std::string& firstPart, const char* path, std::optional<QSchoolUnlock> feature = {});

    Promise<> open(const std::string& link) const;  // also opens web pages, outside the game
    Promise<> openInside(const std::string& link) const;

private:
    OrderedMap<std::string, Place> places;
};

// Takes the player to where a link leads that opened the game: to the main menu or the store. Links to other places
// wait for the screens that know them.
class DeepLinkGuide : public Component {
public:
    static constexpr const char* DEEP_LINK_LOCK = "DEEP_LINK_LOCK";

    bool isReady = false;  // the start is over, so the player may be led elsewhere
    void follow();         // called in each frame in which nothing else is going on
    bool rewardRequested() const;
};

}
