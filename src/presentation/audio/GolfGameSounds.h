#pragma once

namespace Game {

// The sounds of the ball itself: strike, bounces, water and cup, the quieter the farther the camera is. Heard while a
// golf mode has them registered.
struct GolfGameSounds {
    static void registerGolfGameSounds();
    static void unRegisterGolfGameSounds();
};

}
