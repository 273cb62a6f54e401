#pragma once
#include "engine/world/Node.h"

// Components that let blueprints play particles: paper in the interface (ParticleBurst) as well as particles in the
// world (ParticleSystem).
namespace Game {

using namespace engine;

void playParticles(const Node& node);  // from the beginning
void stopParticles(const Node& node);  // particles that are already flying fly on
bool areParticlesPlaying(const Node& node);

// A list of particle nodes that are played together.
class ParticleNodes : public Component {
public:
    std::vector<Ref<Node>> particles;

protected:
    void playAll(bool play) const {
        for (auto& each : particles)
            if (each) play ? playParticles(*each) : stopParticles(*each);
    }
};

// Plays particles when a state sets its switch.
class AnimationParticlePlayer : public Component {
public:
    bool play = false;
    void SetPlay(bool state);
    void started() override { SetPlay(play); }
    void update() override;
    static void describe(auto& f) {
        f("play", &AnimationParticlePlayer::play);
        f.method("SetPlay", &AnimationParticlePlayer::SetPlay);
    }

private:
    bool prevPlayState = false;
};

class AnimationParticlePlayer2 : public ParticleNodes {
public:
    bool playing = false;  // from the beginning
    void PlayParticles(bool play) { playAll(playing = play); }
    void PlayNow() { PlayParticles(true); }
    void StopNow() { PlayParticles(false); }
    void enabled() override { PlayParticles(playing); }
    void disabled() override { playing = false; }
    static void describe(Fields<AnimationParticlePlayer2>& f);
};

// Does not restart particles that are already playing.
class ParticleController : public ParticleNodes {
public:
    void PlayParticles(bool value);
    static void describe(auto& f) {
        f("particles", &ParticleController::particles);
        f.method("PlayParticles", &ParticleController::PlayParticles);
    }
};

// Restarts particles that are already playing.
class ParticleMessenger : public ParticleNodes {
public:
    void PlayNow() { StopParticles(), PlayParticles(); }
    void StopNow() { StopParticles(); }
    void PlayParticles() { playAll(true); }
    void StopParticles() { playAll(false); }
    static void describe(Fields<ParticleMessenger>& f);
};

}
