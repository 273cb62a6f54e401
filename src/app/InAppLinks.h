#pragma once
#include <functional>
#include <string>
#include <vector>

#include "core/Failures.h"
#include "engine/object/OrderedMap.h"
#include "models/GameDataRecords.h"

namespace Game {

// Where the links in news, messages and missions lead: "store/coins" (`world.part<InAppLinks>()`). Small and capital
// letters are the same, in ids too. Features bring theirs when the game starts (FeatureStart.h).
class InAppLinks {
public:
    using Parts = std::vector<std::string>;  // of the link, the place's own name first
    struct Place {
        std::string name;  // in the text that says that it cannot be reached
        std::function<Promise<>(const Parts& link)> open;
    };
    // Thrown by a place, or the failure of its promise, for what stands nowhere.
    struct NoSuchLink : NonFatalException {
        NoSuchLink() : NonFatalException("Link doesn't exist.") {}
    };

    InAppLinks();
    void add(const std::string& firstPart, Place place) { places[firstPart] = std::move(place); }
    // A place that needs no more than its menu screen. Before the player has reached the feature, it says how he does.
    void addScreen(const std::string& firstPart, const char* path, std::optional<QSchoolUnlock> feature = {});

    Promise<> open(const std::string& link) const;  // web pages too, outside the game
    Promise<> openInside(const std::string& link) const;

private:
    OrderedMap<std::string, Place> places;
};

}
