#pragma once

namespace engine {

// A tile of soft noise, 256 x 256 points of four independent channels around the middle. It fits together at its edges;
// its largest waves are a quarter of it wide. The first call takes 25 ms, on any thread.
const std::vector<std::uint8_t>& noiseTile();

}
