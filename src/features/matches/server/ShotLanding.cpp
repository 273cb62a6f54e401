#include "features/matches/server/ShotLanding.h"

#include <map>
#include <mutex>

#include "engine/describe/Json.h"
#include "engine/files/Folder.h"
#include "engine/picture/Mesh.h"
#include "engine/text/PlainText.h"
#include "physics/ground/BoundaryManager.h"

namespace Game {

namespace {

// The squares of one foot that a mesh covers, as seen from above.
class Squares {
public:
    Squares() = default;
    explicit Squares(const Mesh& mesh)
        : left(int(std::floor(mesh.low.x))),
          front(int(std::floor(mesh.low.z))),
          width(int(std::floor(mesh.high.x)) - left + 1),
          depth(int(std::floor(mesh.high.z)) - front + 1),
          isCovered(std::size_t(width) * std::size_t(depth)) {
        for (std::size_t i = 0; i + 2 < mesh.corners.size(); i += 3) {
            const Vec3 &a = mesh.points[mesh.corners[i]], &b = mesh.points[mesh.corners[i + 1]],
                       &c = mesh.points[mesh.corners[i + 2]];
            const Vec3 low = glm::min(a, glm::min(b, c)), high = glm::max(a, glm::max(b, c));
            for (int z = int(std::floor(low.z)); z <= int(std::floor(high.z)); ++z)
                for (int x = int(std::floor(low.x)); x <= int(std::floor(high.x)); ++x) isCovered[place(x, z)] = true;
        }
    }
    bool contains(int x, int z) const {
        return x >= left && x < left + width && z >= front && z < front + depth && isCovered[place(x, z)];
    }
    bool isEmpty() const { return isCovered.empty(); }

private:
    std::size_t place(int x, int z) const {
        return std::size_t(z - front) * std::size_t(width) + std::size_t(x - left);
    }

    int left = 0, front = 0, width = 0, depth = 0;
    std::vector<bool> isCovered;
};

bool isInside(const HolePlaces::Outline& outline, const Vec3& place) {
    Boundary boundary(outline);
    boundary.ResetBoundingBox();
    return boundary.IsPointInPolygon({place.x, place.z});
}

}

struct HoleInPlay::Ground {
    HolePlaces places;
    Squares green;
    std::filesystem::file_time_type written;
};

// Kept until the course maker writes the hole anew: reading a green takes a hundred times as long as judging a shot.
std::shared_ptr<const HoleInPlay::Ground> HoleInPlay::groundOf(const std::string& made, const std::string& name) {
    static std::mutex mutex;
    static std::map<std::string, std::shared_ptr<const Ground>> known;
    std::lock_guard lock(mutex);
    auto& ground = known[made + "/" + name];
    const Folder folder(made);
    std::error_code isMissing;
    const auto written = std::filesystem::last_write_time(folder.at("courses/" + name + ".json"), isMissing);
    if (ground && ground->written == written) return ground;
    const auto text = folder.read("courses/" + name + ".json");
    if (!text) throw std::runtime_error("a match is played on a hole that is not there: " + name);
    Ground read{.places = readJson<HolePlaces>(*text), .green = {}, .written = written};
    if (const auto solid = folder.read("meshes/courses/" + name + "-solid.glb"))
        for (const Mesh& mesh : readMeshes(*solid, "Green")) read.green = Squares(mesh);
    return ground = std::make_shared<const Ground>(std::move(read));
}

// As the game has it, which builds a hole from its blueprint: that one is written to a thousandth of a foot.
static Vec3 asWritten(const Vec3& place) { return Vec3(glm::round(glm::dvec3(place) * 1000.0) / 1000.0); }

HoleInPlay::HoleInPlay(const std::string& made, const std::string& course, int hole, int teeIndex, int pin)
    : ground(groundOf(made, course + formatted("/hole-%02d", hole))) {
    tee = ground->places.tees.at(std::size_t(teeIndex));
    cup = asWritten(ground->places.pins.at(std::size_t(pin)));
    north = ground->places.pins.front() - ground->places.tees.front();
}

bool HoleInPlay::isOutOfPlay(const Vec3& place) const {
    const HolePlaces& places = ground->places;
    return !isInside(places.outerBoundary, place) ||
           std::ranges::any_of(places.hazards, [&](auto& hazard) { return isInside(hazard, place); });
}

// The cup is a hole in the green's mesh, and smaller than a square.
HoleInPlay::Green HoleInPlay::greenAt(const Vec3& place) const {
    if (ground->green.isEmpty()) return Green::AtEdge;
    int covered = 0;
    const int x = int(std::floor(place.x)), z = int(std::floor(place.z));
    for (int i = 0; i < 9; ++i) covered += ground->green.contains(x - 1 + i % 3, z - 1 + i / 3);
    return covered == 0 ? Green::Beside : covered == 9 ? Green::On : Green::AtEdge;
}

namespace {

// Feet from the cup's middle, as seen from above. A ball that drops is taken for holed at its first touch of the wall, so
// it may end at any height; one that stays out can't rest so far over the rim.
constexpr float cupReach = 0.26f;
constexpr float roundedBy = 0.1f;  // feet or seconds between a record's results and its flight

float across(const Vec3& a, const Vec3& b) { return glm::distance(Vec2(a.x, a.z), Vec2(b.x, b.z)); }

void mend(float& said, float shown) {
    if (!(std::abs(said - shown) <= roundedBy)) said = shown;
}
void mend(Vec3& said, const Vec3& shown) {
    if (!(glm::distance(said, shown) <= roundedBy)) said = shown;
}

}

// Whether the flight has reached the green, by its two ends. None if that depends on an end at the green's edge.
static std::optional<bool> reaches(HoleInPlay::Green from, HoleInPlay::Green to, bool isHoled) {
    using enum HoleInPlay::Green;
    if (isHoled) return true;
    if (from == On || to == Beside) return false;
    return from == Beside && to == On ? std::optional(true) : std::nullopt;
}

ShotLanding::ShotLanding(const ShotReplayDataModel& flight, const HoleInPlay& hole) {
    const SnapshotData& end = flight.lastSnapshot();
    const ShotResultsDataModel& said = flight.results;
    from = flight.getFirstSnapshot()->position;
    seconds = end.time;
    isHoled = across(end.position, hole.cup) <= cupReach;
    reachesGreen = reaches(hole.greenAt(from), hole.greenAt(end.position), isHoled);
    if (isHoled) {
        rest = hole.cup;
        return;
    }
    const bool isSaidWell = glm::distance(said.stopPosition, end.position) <= roundedBy;
    rest = isSaidWell ? said.stopPosition : end.position;
    feet = glm::distance(rest, hole.cup), feetAcross = across(rest, hole.cup);
    const auto touched = flight.getLastCollision();
    isLost = (touched && touched->material == "Water") || hole.isOutOfPlay(rest);
}

// A record that agrees with its flight stays as it is, to the last digit: copies of it are recognized by their text.
void ShotLanding::correct(UserShotTakenAction& shot) const {
    shot.ballInHole = isHoled, shot.distToHole = feet, shot.ballShotTime = seconds;
    ShotReplayDataModel& flight = *shot.shotReplayData;
    ShotResultsDataModel& said = flight.results;
    const Vec3 end = flight.lastSnapshot().position;
    const auto touched = flight.getFirstCollision();
    flight.sunk = said.isBallInCup = isHoled;
    if (!isLost) said.isOutOfBound = false, said.inHazardIndex = said.inNonPlayableGreenIndex = -1;
    if (isLost && !said.isNonPlayable()) said.isOutOfBound = true;
    mend(flight.settleTime, seconds), mend(said.totalTime, seconds);
    mend(said.startPosition, from);
    if (!isLost) mend(said.stopPosition, rest), mend(said.distanceToHole, feet);
    mend(said.totalDistance, glm::distance(from, end));
    if (touched) mend(said.carryDistance, glm::distance(from, touched->position));
    shot.shotDistance = said.totalDistance;
}

}
