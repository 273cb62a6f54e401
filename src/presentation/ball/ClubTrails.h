#pragma once
#include "engine/picture/ParticleSystem.h"
#include "engine/tween/Tween.h"
#include "models/GameDataVocabulary.h"

namespace Game {

class Ball;

// What flies behind a ball after a perfect swing, one for each kind of club. Stands on a node below the ball; each
// trail has a node of its own that is active only while it is seen.
class ClubTrails : public Component {
public:
    Ref<ParticleSystem> fireTrailPS, woodTrailPS, longIronTrailPS, shortIronTrailPS, roughIronTrailPS, sandWedgeTrailPS,
        wedgeTrailPS;
    // What flies with the ball.
    std::vector<Ref<ParticleSystem>> fireTrailNonStaticChildParticles;

    static ClubTrails* of(const Ball& ball);  // or none
    bool isPlaying() const;                   // any of them; smoke that lingers does not count

    bool play(ClubType club);  // false for a club without a trail
    void stop();               // the driver's smoke lingers
    void clear();              // at once

    void created() override { clear(); }
    static void describe(Fields<ClubTrails>& f);

private:
    static constexpr Seconds smokeStays = 5s;  // of real time
    const Ref<ParticleSystem>* trailOf(ClubType club) const;
    void end(const Ref<ParticleSystem>& trail) const;
    Tween smokeEnd;
};

}
