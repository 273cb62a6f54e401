#pragma once
#include "physics/finders/ArcFinder.h"

namespace Game {

enum class SpinArcResult { None, Fail, Success };

// How far a shot with this loft, draw or fade and curl must be pushed or pulled to land on its target. Each try is an
// arc search; the launch turns by the angle of the last one's miss.
class SpinArcFinder final : public IIterable {
public:
    static constexpr int mostSearches = 31;

    SpinArcFinder(const Vec3& source, const Vec3& target, const Vec3& holePos, float radius, float loft, float drawfade,
                  float curl, float epsilon)
        : source(source),
          target(target),
          holePos(holePos),
          radius(radius),
          loft(loft),
          drawfade(drawfade),
          curl(curl),
          epsilon(epsilon) {}

    void SetClub(const ClubParameters& club) { activeClub = club; }
    void SetSwing(const ShotParameters& swing) { activeShot = swing; }
    void SetLie(const TerrainParameters& lie) { activeLie = lie; }

    SpinArcResult Result() const { return result; }
    float ResultPower() const { return resultPower; }
    float ResultPushPull() const { return resultPushPull; }  // degrees
    // Throws std::logic_error before the first search.
    Vec3 ResultPos() const;
    void fillShotSetupData(ShotSetupDataModel& setup) const;  // with the set-up of the current search

    void iterate() override;
    bool isComplete() const override { return result != SpinArcResult::None; }

private:
    const ArcFinder& current() const;
    void startSearch();

    const Vec3 source, target, holePos;
    const float radius, loft, drawfade, curl, epsilon;
    std::optional<ClubParameters> activeClub;
    std::optional<ShotParameters> activeShot;
    std::optional<TerrainParameters> activeLie;
    std::shared_ptr<ArcFinder> arcFinder;
    int iterCount = 0;  // searches that ended
    SpinArcResult result = SpinArcResult::None;
    float resultPushPull = 0, resultPower = 0;
};

}
