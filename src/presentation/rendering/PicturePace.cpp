#include "presentation/rendering/PicturePace.h"

namespace Game {

namespace {

constexpr double slowestScreen = 1.0 / 60;  // nobody gives up sharpness for more than sixty pictures a second
constexpr double lateness = 1.4;            // of a period; graphics drivers wait for whole ones
constexpr double lateShare = 0.4;           // of a second's frames
constexpr int leastLate = 2;                // a single one is a hitch
constexpr double trial = 5;                 // seconds in which a better step shows whether it is too much
constexpr double longestPatience = 640;     // seconds
constexpr double littleGain = 0.8;          // of a frame's time is left at the last step
constexpr double muchSlower = 1.5;          // times: something else has become slow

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
constexpr int lastStep = int(std::size(steps)) - 1;

}

std::span<const PictureStep> pictureSteps() { return steps; }

void PicturePace::frame(double took, double period) {
    period = std::max(period, slowestScreen);
    ++frames;
    seconds += std::max(took, period);
    longest = std::max({longest, took, period});
    late += took > lateness * period;
    if (seconds >= 1 && frames >= leastLate) judge(period);
}

void PicturePace::judge(double period) {
    const double slower = seconds / frames / period;  // times
    keeps -= seconds;
    if (late >= leastLate && late >= lateShare * frames)
        return goDown((seconds - longest) / (frames - 1), slower > 5 ? 3 : slower > 2.5 ? 2 : 1);
    start.reset();
    if (late < leastLate) calm += seconds;
    frames = late = 0;
    seconds = longest = 0;
    if (calm < patience || now == 0) return;
    change(now - 1);
    isTrying = true;
}

// `took` leaves out the longest frame, which may be a hitch.
void PicturePace::goDown(double took, int steps) {
    if (isTrying && calm < trial) patience = std::min(patience * 2, longestPatience);
    isTrying = false;
    if (keeps > 0 && kept->step == now && took < muchSlower * kept->took) return change(now);
    if (!start) start = Seen{now, took};
    if (now < lastStep) return change(std::min(now + steps, lastStep));
    if (start->step < lastStep && took > littleGain * start->took) {
        kept = start;
        keeps = keepsNext;
        keepsNext = std::min(keepsNext * 2, longestPatience);
        start.reset();
        return change(kept->step);
    }
    start = Seen{now, took};
    change(now);
}

void PicturePace::change(int to) {
    now = to;
    frames = late = 0;
    seconds = longest = calm = 0;
}

}
