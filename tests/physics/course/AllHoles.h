/*
 * Lists the holes of two courses for tests that go through them, with the par read from each
 * hole's file.
 */
#pragma once
#include "engine/describe/Json.h"
#include "engine/files/Content.h"
#include "engine/world/World.h"
#include "physics/course/HolePlaces.h"

namespace Game {

struct CourseHole {
    const char* course;
    int number;

    /* One zero is fixed, so numbers have one digit: heron 9 gives courses/heron/hole-09. */
    std::string path() const { return std::string("courses/") + course + "/hole-0" + std::to_string(number); }
    int par() const { return readJson<HolePlaces>(*World::current().part<Content>().read(path() + ".json")).par; }
};
inline const std::vector<CourseHole> allHoles{
    {"whisper", 1}, {"whisper", 2}, {"whisper", 3}, {"whisper", 4}, {"heron", 1}, {"heron", 2}, {"heron", 3},
    {"heron", 4},   {"heron", 5},   {"heron", 6},   {"heron", 7},   {"heron", 8}, {"heron", 9}};

}
