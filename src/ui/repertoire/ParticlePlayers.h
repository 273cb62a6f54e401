#pragma once
#include "engine/world/Node.h"

// Particles for blueprints: paper in the interface (ParticleBurst) and what flies in the world (ParticleSystem) alike.
namespace Game {

using namespace engine;

void playParticles(const Node& node);  // from the beginning
void stopParticles(const Node& node);  // what flies, flies on
bool areParticlesPlaying(const Node& node);

// With a switch that a state sets.
class AnimationParticlePlayer : public Component {
public:
    bool play = false;
    void SetPlay(bool state);
    void started() override { SetPlay(play); }
    void update() override;
    static void describe(Fields<AnimationParticlePlayer>& f);

private:
    bool prevPlayState = false;
};

class AnimationParticlePlayer2 : public Component {
public:
    std::vector<Ref<Node>> particles;
    bool playing = false;  // from the beginning
    void PlayParticles(bool play);
    void PlayNow() { PlayParticles(true); }
    void StopNow() { PlayParticles(false); }
    void enabled() override { PlayParticles(playing); }
    void disabled() override { playing = false; }
    static void describe(Fields<AnimationParticlePlayer2>& f);
};

// Leaves alone what plays already.
class ParticleController : public Component {
public:
    std::vector<Ref<Node>> particles;
    void PlayParticles(bool value);
    static void describe(Fields<ParticleController>& f);
};

// Plays again what plays already.
class ParticleMessenger : public Component {
public:
    std::vector<Ref<Node>> particles;
    void PlayNow() { StopParticles(), PlayParticles(); }
    void StopNow() { StopParticles(); }
    void PlayParticles();
    void StopParticles();
    static void describe(Fields<ParticleMessenger>& f);
};

}
