/*
 * Starts and stops the particles of a node, whether a burst in the interface or a system in the
 * world, through free functions that the components build on. The components differ in what they
 * do with particles that already play: some start them again, another leaves them alone.
 */
#include "ui/repertoire/ParticlePlayers.h"

#include "engine/interface/ParticleBurst.h"
#include "engine/picture/ParticleSystem.h"

namespace Game {

const ComponentClass<AnimationParticlePlayer> animationParticlePlayerClass("AnimationParticlePlayer");
const ComponentClass<AnimationParticlePlayer2> animationParticlePlayer2Class("AnimationParticlePlayer2");
const ComponentClass<ParticleController> particleControllerClass("ParticleController");
const ComponentClass<ParticleMessenger> particleMessengerClass("ParticleMessenger");

void playParticles(const Node& node) {
    if (auto* burst = node.get<ParticleBurst>()) burst->play();
    // Cleared first, so that particles left from an earlier run do not mix with the new ones.
    if (auto* system = node.get<ParticleSystem>()) system->clear(), system->play();
}
void stopParticles(const Node& node) {
    if (auto* burst = node.get<ParticleBurst>()) burst->stop();
    if (auto* system = node.get<ParticleSystem>()) system->stop();
}
bool areParticlesPlaying(const Node& node) {
    auto* burst = node.get<ParticleBurst>();
    auto* system = node.get<ParticleSystem>();
    // A system counts as playing only while it emits. Particles still in flight after a stop do
    // not count.
    return (burst && burst->isPlaying()) || (system && system->isEmitting());
}

void AnimationParticlePlayer::SetPlay(bool state) {
    // Both are set together, so that the next update() sees no change and does not start the
    // particles again.
    prevPlayState = play = state;
    state ? playParticles(node()) : stopParticles(node());
}
void AnimationParticlePlayer::update() {
    if (play != prevPlayState) SetPlay(play);
}

void AnimationParticlePlayer2::describe(Fields<AnimationParticlePlayer2>& f) {
    f("particles", &AnimationParticlePlayer2::particles);
    f("playing", &AnimationParticlePlayer2::playing);
    f.method("PlayParticles", &AnimationParticlePlayer2::PlayParticles);
    f.method("PlayNow", &AnimationParticlePlayer2::PlayNow);
    f.method("StopNow", &AnimationParticlePlayer2::StopNow);
}

void ParticleController::PlayParticles(bool value) {
    // Each node is asked by itself, so in a half-playing list only the nodes that differ from the
    // wanted state are touched.
    for (auto& each : particles)
        if (each && areParticlesPlaying(*each) != value) value ? playParticles(*each) : stopParticles(*each);
}

void ParticleMessenger::describe(Fields<ParticleMessenger>& f) {
    f("particles", &ParticleMessenger::particles);
    f.method("PlayNow", &ParticleMessenger::PlayNow);
    f.method("StopNow", &ParticleMessenger::StopNow);
    f.method("PlayParticles", &ParticleMessenger::PlayParticles);
    f.method("StopParticles", &ParticleMessenger::StopParticles);
}

}
