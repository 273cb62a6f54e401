#pragma once

namespace Game {

// How a list gets to a place.
enum class Scrolling { Smoothly, AtOnce };

}
