#pragma once
#include "presentation/course/HolePicture.h"

namespace Game {

// Where cameras look, so that nothing is missing on a small phone.

// Looks from behind a ball at a target; lower where the ball would be hidden by the lower edge. `field` as Camera has
// it.
engine::Quat lookOver(const Vec3& ball, const Vec3& eye, const Vec3& target, float field);

// The way from the tee along the ground that brings target, flag and golden tree into one picture.
Vec2 teeDirection(const HolePicture& hole, const Vec3& tee, const Vec3& cup, const Vec3& target);

}
