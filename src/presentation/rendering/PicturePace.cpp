#include "presentation/rendering/PicturePace.h"

namespace Game {

namespace {

constexpr double slowestScreen = 1.0 / 60;  // nobody gives up sharpness for more than sixty pictures a second
constexpr double lateness = 1.4;            // of a period; graphics drivers wait for whole ones
constexpr double lateShare = 0.4;           // of a second's frames
constexpr int leastLate = 2;                // a single one is a hitch
constexpr double trial = 5;                 // seconds in which a better step shows whether it is too much
constexpr double longestPatience = 640;     // seconds

using engine::PictureEdges, engine::PictureQuality;
constexpr PictureStep steps[] = {
    {1},
    {0.8f},
    {0.8f, PictureEdges::softened},
    {0.65f, PictureEdges::softened},
    {0.5f, PictureEdges::softened},
    {0.7f, PictureEdges::asDrawn, PictureQuality::low},
    {0.55f, PictureEdges::asDrawn, PictureQuality::low},
};

}

std::span<const PictureStep> pictureSteps() { return steps; }

void PicturePace::frame(double took, double period) {
    period = std::max(period, slowestScreen);
    ++frames;
    seconds += std::max(took, period);
    late += took > lateness * period;
    if (seconds >= 1 && frames >= leastLate) judge(period);
}

void PicturePace::judge(double period) {
    const bool isBehind = late >= leastLate && late >= lateShare * frames;
    const double slower = seconds / frames / period;  // times
    if (isBehind) {
        if (isTrying && calm < trial) patience = std::min(patience * 2, longestPatience);
        change(std::min(now + (slower > 5 ? 3 : slower > 2.5 ? 2 : 1), int(std::size(steps)) - 1));
        isTrying = false;
        return;
    }
    if (late < leastLate) calm += seconds;
    frames = late = 0;
    seconds = 0;
    if (calm < patience || now == 0) return;
    change(now - 1);
    isTrying = true;
}

void PicturePace::change(int to) {
    now = to;
    frames = late = 0;
    seconds = calm = 0;
}

}
