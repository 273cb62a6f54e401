#pragma once
#include "engine/object/Object.h"
#include "features/h2h/H2HMatchSession.h"
#include "ui/views/Window.h"

// What the screens after a hole and after a match are opened with.
namespace Game {

class IHoleCompleteResults {
public:
    virtual ~IHoleCompleteResults() = default;
    virtual const H2HMatchSession& getMatchSession() const = 0;
};
class IMatchResults : public IHoleCompleteResults {
public:
    virtual void exit() = 0;  // the player leaves
    // Both players want another match: this one.
    virtual void rematch(const std::string& matchId) = 0;
};

struct HoleResultsData {
    engine::Ref<IHoleCompleteResults> state;
};
inline constexpr Window<HoleResultsData> holeResultsScreen{"Blueprints/Screens/Gameplay/HoleResultsScreen",
                                                           LayerType::Screen};

struct MatchResultsData {
    engine::Ref<IMatchResults> state;
};

}
