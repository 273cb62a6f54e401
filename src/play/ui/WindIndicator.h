#pragma once
#include "core/collections/Pair.h"
#include "engine/interface/Label.h"
#include "engine/interface/Picture.h"
#include "physics/ground/Wind.h"

namespace Game {

// Shows the wind of the coming shot: an arrow, turned to the player's view, and the speed. A shot may ask for a
// wind that is not quite known: then both values wander within a range, which is the same for the same seed. The
// hole's flag follows.
class WindIndicator : public Component {
public:
    // With `transition`, the values wander on from those that are shown now.
    void setWind(const Wind& newWind, const WindIndicatorParameters& parameters, bool transition);
    void hide() { node().setActive(false); }
    void setWindSpeedColor(const Picture* windResistanceImage);  // the image of the ball; none if it has none
    const Wind& getWind() const { return wind; }                 // as it is shown

    void update() override;
    static void describe(Fields<WindIndicator>& f);

    using Range = Pair<Wind, Wind>;
    static Range generateWindRange(const Wind& baseWind, const WindIndicatorParameters& parameters);

private:
    Routine wanderSpeed(float from, float low, float high);
    Routine wanderAngle(float from, float low, float high);
    void setWindSpeed(float speed);
    void setWindAngle(float angleOffNorth);

    Ref<Element> windArrowRect;
    Ref<Label> windSpeedLabel;
    Wind wind;
    std::optional<Range> windRange;
    std::optional<float> displaySpeed;  // with one decimal
    std::string lastWindSprite;
    RoutineId speedRoutine = 0, angleRoutine = 0;
};

}
