#include "Sounds.h"

#include "engine/math/Functions.h"

// What club, ball and ground say to each other. Three takes of each, none quite like another. A strike is short and
// bright, so that a phone lets one hear it; what the ball does later lies below it, and only the cup comes close.
namespace Game::soundmaker {

namespace {

using Modes = std::vector<Sound::Mode>;

// The club comes down through the air, and meets the ball so many seconds later: less than one notices.
constexpr double downswing = 0.06;

Sound swung(double length, double level) {
    Sound sound(length);
    sound.hiss(0, 700, 3600, level, downswing, 0.03, 41);
    return sound;
}

Sound drive(Take& take) {
    Sound sound = swung(0.62, 0.5);
    sound.hiss(downswing, 2200, 9000, 2.4, 0.0004, 0.012, take.seed());
    sound.ring(downswing, take.near({{3150, 0.5, 0.16},
                                     {3185, 0.4, 0.14},
                                     {4350, 0.34, 0.12},
                                     {5900, 0.2, 0.08},
                                     {7600, 0.12, 0.05},
                                     {330, 0.35, 0.045}}));
    sound.hiss(downswing, 1500, 6000, 0.12, 0.03, 0.4, take.seed());  // the ball leaves
    return sound.ending(0.05).loud(-13.4);
}

Sound iron(Take& take) {
    Sound sound = swung(0.4, 0.4);
    sound.hiss(downswing, 2200, 9000, 1.3, 0.0004, 0.012, take.seed());
    sound.ring(downswing, take.near({{1900, 0.5, 0.035}, {2850, 0.6, 0.04}, {4300, 0.4, 0.03}, {6200, 0.25, 0.02}}));
    sound.hiss(downswing + 0.002, 500, 2600, 1.8, 0.002, 0.07, take.seed());  // turf
    return sound.ending(0.05).loud(-15.5);
}

Sound chip(Take& take) {
    Sound sound = swung(0.35, 0.3);
    sound.hiss(downswing, 2000, 8000, 1.1, 0.0005, 0.01, take.seed());
    sound.ring(downswing, take.near({{1650, 0.4, 0.03}, {2500, 0.45, 0.035}, {3900, 0.25, 0.025}}));
    sound.hiss(downswing + 0.002, 600, 3000, 0.9, 0.003, 0.08, take.seed());
    return sound.ending(0.05).loud(-17.5);
}

Sound blast(Take& take) {  // through sand: more of that than of the club
    Sound sound = swung(0.7, 0.3);
    sound.ring(downswing, take.near({{190, 0.3, 0.09}, {420, 0.25, 0.05}}), 0.002);
    sound.hiss(downswing, 900, 5200, 1, 0.004, 0.16, take.seed());
    sound.hiss(downswing + 0.05, 1500, 7000, 0.4, 0.05, 0.35, take.seed());
    return sound.ending(0.05).loud(-17);
}

// Met beside the middle of the face: it clacks and shakes, and nothing rings.
Sound mishit(Take& take) {
    Sound sound = swung(0.35, 0.4);
    sound.hiss(downswing, 900, 3800, 1.4, 0.0006, 0.02, take.seed());
    sound.ring(downswing, take.near({{620, 0.5, 0.05}, {1130, 0.55, 0.035}, {1720, 0.4, 0.025}, {2390, 0.2, 0.015}}));
    sound.hiss(downswing + 0.004, 400, 1700, 0.8, 0.003, 0.09, take.seed());
    return sound.ending(0.05).loud(-18);
}

Sound putt(Take& take) {
    Sound sound(0.12);
    sound.hiss(0, 1200, 6000, 0.9, 0.0004, 0.008, take.seed());
    sound.ring(0, take.near({{420, 0.35, 0.035}, {1750, 0.6, 0.03}, {2900, 0.35, 0.022}, {4400, 0.15, 0.014}}));
    return sound.ending(0.01).loud(-19);
}

// The same beside the middle: duller and hollow, and the putter turns a little in the hand.
Sound heel(Take& take) {
    Sound sound(0.16);
    sound.hiss(0, 700, 2600, 0.9, 0.0008, 0.014, take.seed());
    sound.ring(0, take.near({{290, 0.5, 0.05}, {760, 0.55, 0.035}, {1240, 0.35, 0.02}}), 0.001);
    sound.hiss(take.near(0.017, 0.2), 900, 3000, 0.45, 0.0008, 0.012, take.seed());
    return sound.ending(0.01).loud(-20);
}

Sound grass(Take& take) {
    Sound sound(0.22);
    sound.hiss(0, 350, 1800, 1.2, 0.001, 0.045, take.seed());
    sound.hiss(0.002, 2500, 7000, 0.15, 0.004, 0.09, take.seed());
    sound.ring(0, take.near({{260, 0.14, 0.04}, {430, 0.12, 0.03}}), 0.001);
    return sound.ending(0.02).loud(-21);
}

Sound green(Take& take) {  // shorn and rolled: firmer
    Sound sound(0.15);
    sound.hiss(0, 450, 2200, 1.2, 0.0007, 0.03, take.seed());
    sound.hiss(0.001, 2500, 7000, 0.2, 0.002, 0.05, take.seed());
    sound.ring(0, take.near({{520, 0.35, 0.035}}), 0.001);
    return sound.ending(0.02).loud(-21);
}

Sound sand(Take& take) {
    Sound sound(0.35);
    sound.hiss(0, 500, 2400, 0.8, 0.002, 0.05, take.seed()).hiss(0.004, 1200, 6000, 0.8, 0.006, 0.16, take.seed());
    return sound.ending(0.03).loud(-21);
}

Sound leaves(Take& take) {
    Sound sound(0.5);
    sound.hiss(0, 1800, 7000, 0.5, take.near(0.015, 0.4), 0.14, take.seed());
    sound.hiss(take.near(0.07, 0.3), 1500, 6000, 0.4, 0.01, 0.2, take.seed());
    return sound.far(6000).ending(0.03).loud(-22);
}

Sound path(Take& take) {
    Sound sound(0.08);
    sound.hiss(0, 2500, 10000, 1.2, 0.0003, 0.006, take.seed());
    sound.ring(
        0,
        take.near(
            {{900, 0.2, 0.014}, {2600, 0.45, 0.014}, {3900, 0.5, 0.016}, {5600, 0.4, 0.012}, {7900, 0.25, 0.008}}),
        0.0003);
    return sound.ending(0.01).loud(-20);
}

Sound trunk(Take& take) {
    Sound sound(0.4);
    sound.hiss(0, 1200, 5000, 0.7, 0.0004, 0.008, take.seed());
    sound.ring(0, take.near({{420, 0.6, 0.08}, {890, 0.55, 0.06}, {1730, 0.4, 0.04}, {2700, 0.2, 0.02}}));
    return sound.room(1, 0.15).ending(0.03).loud(-19);
}

Sound pole(Take& take) {
    Sound sound(0.8);
    sound.ring(0, take.near({{1240, 0.5, 0.4}, {2870, 0.25, 0.25}, {4620, 0.1, 0.12}, {310, 0.3, 0.08}}, 0.01));
    return sound.ending(0.05).loud(-18.5);
}

const Modes rimModes{{2850, 0.6, 0.02}, {4700, 0.35, 0.014}};

// Plastic, and the hollow below it: also what a putt that lips out leaves one with.
Sound rim(Take& take) {
    Sound sound(0.16);
    sound.hiss(0, 1800, 8000, 0.5, 0.0004, 0.006, take.seed()).ring(0, take.near(rimModes));
    sound.ring(0.001, take.near({{640, 0.3, 0.05}, {1450, 0.3, 0.03}}));
    return sound.ending(0.02).loud(-19);
}

// The rim, then the floor, and ever smaller and faster hops.
Sound cup(Take& take) {
    Sound sound(0.62);
    sound.ring(0, take.near(rimModes, 0.03));
    double at = 0.075, gap = 0.115, level = 1;
    for (int knock = 0; knock < 7; ++knock, at += gap, gap *= 0.68, level *= 0.66) {
        Sound hop(0.12);
        hop.hiss(0, 1200, 7000, 0.5, 0.0004, 0.006, take.seed());
        hop.ring(0, take.near({{230, 0.4, 0.05}, {640, 0.6, 0.07}, {1450, 0.45, 0.035}, {2500, 0.3, 0.022}}, 0.08));
        sound.add(hop, at, level);
    }
    return sound.ending(0.05).loud(-14.5);
}

// A pad of mini golf: it gives way under the ball, and throws it on.
Sound pad(Take& take) {
    Sound sound(0.45);
    sound.ring(0, take.near({{330, 0.5, 0.05}, {980, 0.25, 0.03}}));
    sound.ring(0.03, take.near({{520, 0.35, 0.12}, {1310, 0.3, 0.09}, {2090, 0.15, 0.05}}), 0.002);
    sound.hiss(0.02, 900, 5200, 0.8, 0.05, 0.22, take.seed());
    return sound.ending(0.05).loud(-19);
}

Sound splash(Take& take) {
    Sound sound(1.3);
    sound.hiss(0, 800, 6500, 1.6, 0.002, 0.05, take.seed()).hiss(0.01, 900, 5200, 0.7, 0.02, 0.45, take.seed());
    engine::Random random(take.seed());
    for (int bubble = 0; bubble < 160; ++bubble) {  // each has its own pitch, evenly by octave: together they have none
        const double pitch = 500 * engine::power(9, random.unit()), at = 0.03 + 0.95 * random.unit() * random.unit();
        sound.ring(at, {{pitch, 0.12 * (1.05 - at) * random.unit(), 14 / pitch + 0.008}}, 0.002);
    }
    return sound.far(6000).ending(0.2).loud(-22.3);
}

}

const TakeList& ball() {
    static const TakeList sounds{
        {"ball/drive", drive},   {"ball/iron", iron}, {"ball/chip", chip},     {"ball/blast", blast},
        {"ball/mishit", mishit}, {"ball/putt", putt}, {"ball/heel", heel},     {"ball/grass", grass},
        {"ball/green", green},   {"ball/sand", sand}, {"ball/leaves", leaves}, {"ball/path", path},
        {"ball/wood", trunk},    {"ball/pole", pole}, {"ball/rim", rim},       {"ball/cup", cup},
        {"ball/splash", splash}, {"ball/pad", pad},
    };
    return sounds;
}

}
