/*
 * Starts and ends the particle trail that belongs to the club. A trail is shown by making its node
 * active and playing it, and ended by emptying its systems and switching the node off. Only the
 * driver's trail outlasts stop, by a delayed call that play and clear both cancel.
 */
#include "presentation/ball/ClubTrails.h"

#include "physics/ball/Ball.h"

namespace Game {

static const ComponentClass<ClubTrails> clubTrails("ClubTrails");

void ClubTrails::describe(Fields<ClubTrails>& f) {
    f.optional("fireTrailPS", &ClubTrails::fireTrailPS);
    f.optional("woodTrailPS", &ClubTrails::woodTrailPS);
    f.optional("longIronTrailPS", &ClubTrails::longIronTrailPS);
    f.optional("shortIronTrailPS", &ClubTrails::shortIronTrailPS);
    f.optional("roughIronTrailPS", &ClubTrails::roughIronTrailPS);
    f.optional("sandWedgeTrailPS", &ClubTrails::sandWedgeTrailPS);
    f.optional("wedgeTrailPS", &ClubTrails::wedgeTrailPS);
    f.optional("fireTrailNonStaticChildParticles", &ClubTrails::fireTrailNonStaticChildParticles);
}

ClubTrails* ClubTrails::of(const Ball& ball) { return ball.node().findBelow<ClubTrails>(Inactive::Include); }

// There are two kinds of nothing: a null pointer for a club without a trail, and an empty Ref for
// a trail that was not set. play checks both.
const Ref<ParticleSystem>* ClubTrails::trailOf(ClubType club) const {
    switch (club) {
        case ClubType::Driver: return &fireTrailPS;
        case ClubType::Wood: return &woodTrailPS;
        case ClubType::LongIron: return &longIronTrailPS;
        case ClubType::ShortIron: return &shortIronTrailPS;
        case ClubType::RoughIron: return &roughIronTrailPS;
        case ClubType::SandWedge: return &sandWedgeTrailPS;
        case ClubType::Wedge: return &wedgeTrailPS;
        default: return nullptr;
    }
}

bool ClubTrails::isPlaying() const {
    // This loop and those below use the result of trailOf unchecked, so each ClubType before
    // Putter needs its case there.
    for (int club = 0; club < int(ClubType::Putter); ++club)
        if (auto* trail = trailOf(ClubType(club)); *trail && (*trail)->isEmitting()) return true;
    return false;
}

bool ClubTrails::play(ClubType club) {
    const Ref<ParticleSystem>* trail = trailOf(club);
    if (!trail || !*trail) return false;
    // Without this, a drive 3 seconds after the last stop would lose its trail 2 seconds later.
    smokeEnd.kill();
    if ((*trail)->isEmitting()) return true;
    (*trail)->node().setActive(true);
    (*trail)->play();
    return true;
}

void ClubTrails::end(const Ref<ParticleSystem>& trail) const {
    if (!trail) return;
    using enum ParticleSystem::Reach;
    // Also those of a ball that is switched off.
    for (auto* system : trail->node().findAllBelow<ParticleSystem>(Inactive::Include))
        system->stop(one), system->clear(one);
    trail->node().setActive(false);
}

void ClubTrails::stop() {
    if (!node().isActiveInTree()) return clear();
    // Starts at Wood to spare the driver's trail, which is handled below.
    for (int club = int(ClubType::Wood); club < int(ClubType::Putter); ++club) end(*trailOf(ClubType(club)));
    // A second stop while the smoke lingers does not prolong it.
    if (!fireTrailPS || !fireTrailPS->node().isActive() || smokeEnd.isActive()) return;
    fireTrailPS->stop(ParticleSystem::Reach::one);
    for (const auto& flying : fireTrailNonStaticChildParticles)
        if (flying) flying->stop();
    smokeEnd = callLater(this, smokeStays, [this] { end(fireTrailPS); }).onRealTime();
}

void ClubTrails::clear() {
    smokeEnd.kill();
    for (int club = 0; club < int(ClubType::Putter); ++club) end(*trailOf(ClubType(club)));
}

}
