/*
 * Loads clips and plays them on the nodes below the player's. play() binds each track to a node by
 * name and notes the value the node has then; update() moves the time on, has pose() write the
 * nodes and then has pass() report the moments gone by. joints[i] always belongs to tracks[i] of
 * the clip that play() bound, and pose() relies on that.
 */
#include "engine/animation/ClipPlayer.h"

#include "engine/files/Content.h"
#include "engine/log/ContentMistake.h"
#include "engine/world/World.h"

namespace engine {

// Needs at least one key and as many values as times. upper_bound finds the first key later than
// `time`, so a time exactly on a key gives that key's value.
Vec4 Clip::Track::at(float time) const {
    const auto next = std::size_t(std::ranges::upper_bound(times, time) - times.begin());
    if (next == 0) return values.front();
    if (next == times.size()) return values.back();
    const Vec4 &a = values[next - 1], &b = values[next];
    if (jumps) return a;
    const float between = (time - times[next - 1]) / (times[next] - times[next - 1]);
    if (what != What::rotation) return glm::mix(a, b, between);
    const Quat turned = glm::slerp(Quat(a.w, a.x, a.y, a.z), Quat(b.w, b.x, b.y, b.z), between);
    return {turned.x, turned.y, turned.z, turned.w};
}

static const ComponentClass<ClipPlayer> clipPlayer("ClipPlayer");

// Kept while somebody plays them.
struct LoadedClips {
    // An entry outlasts its clip; lock() then gives null and loadClip() fills the entry again.
    std::map<std::string, std::weak_ptr<const Clip>> clips;
};

// The whole path is tried as a file first. For "birds/gull/glide" without such a file, the clip
// "glide" is looked for in meshes/birds/gull.glb. Any failure is told as a content mistake and
// gives null.
static ClipPointer loadClip(World& world, const std::string& path) {
    auto& known = world.part<LoadedClips>().clips[path];
    if (ClipPointer clip = known.lock()) return clip;
    auto& content = world.part<Content>();
    auto slash = path.rfind('/');
    std::string wanted;
    auto file = content.read("meshes/" + path + ".glb");
    if (!file && slash != path.npos) {
        wanted = path.substr(slash + 1);
        file = content.read("meshes/" + path.substr(0, slash) + ".glb");
    }
    try {
        // An empty `wanted` takes the first clip of the file.
        for (Clip& clip : readClips(file.value_or("")))
            if (wanted.empty() || clip.name == wanted) {
                auto made = std::make_shared<const Clip>(std::move(clip));
                known = made;
                return made;
            }
        tellContentMistake("meshes/" + path + ".glb: the clip is missing");
    } catch (const std::exception& error) {
        tellContentMistake("meshes/" + path + ".glb: " + error.what());
    }
    return nullptr;
}

void ClipPlayer::setClipName(ClipName path) {
    name = std::move(path);
    played = nullptr;
}

// Without joints pose() moves nothing, so the new clip shows only after play() has bound it.
void ClipPlayer::setClip(ClipPointer clip) {
    name = {};
    played = std::move(clip);
    joints.clear();
}

// Depth first, beginning with the node itself; of several nodes with the same name the first one
// met is taken.
static Node* findNode(Node& above, std::string_view name) {
    if (above.name() == name) return &above;
    for (Node* child : above.children())
        if (Node* found = findNode(*child, name)) return found;
    return nullptr;
}

static Vec4 valueOf(const Node& node, Clip::Track::What what) {
    const Quat& turn = node.localRotation();
    if (what == Clip::Track::What::rotation) return {turn.x, turn.y, turn.z, turn.w};
    return Vec4(what == Clip::Track::What::scale ? node.localScale() : node.localPosition(), 0);
}

void ClipPlayer::play() {
    if (!played && !name.path.empty()) played = loadClip(world(), name.path);
    if (!played) return;
    joints.clear();
    for (const auto& track : played->tracks) {
        Node* found = findNode(node(), track.node);
        // A track without a node still gets a joint, or the later ones would slip to the wrong
        // track.
        joints.push_back({found, found ? valueOf(*found, track.what) : Vec4(0)});
    }
    time = speed < 0 ? played->length : 0;
    blended = 0;
    plays = true;
    pose();
}

void ClipPlayer::enabled() {
    if (playsWhenEnabled) play();
}

void ClipPlayer::update() {
    if (!plays) return;
    const float step = world().time.delta * speed, length = played->length;
    // The takeover is not scaled by `speed`: at speed 2 a blend of 0.2 still lasts 0.2 seconds.
    blended += world().time.delta;
    const float before = time;
    time += step;
    const bool isOver = step < 0 ? time <= 0 : time >= length;
    if (isOver && loops && length > 0) {
        // With length 2, time 2.3 becomes 0.3 and, played backwards, -0.3 becomes 1.7. The moments
        // are then reported in two stretches, up to the seam and on from it.
        time -= std::floor(time / length) * length;
        pose();
        if (step < 0)
            pass(before, 0), pass(length, time);
        else
            pass(before, length), pass(0, time);
        return;
    }
    time = glm::clamp(time, 0.0f, length);
    // Set before the callbacks, so that one which calls play() again is not undone here.
    plays = !isOver;
    pose();
    pass(before, time);
    if (isOver) onEnd();
}

// Reports the moments between two times. The later time itself counts only at an end of the clip: otherwise it comes
// with the next step.
void ClipPlayer::pass(float from, float to) {
    // A time that stands still at an end would otherwise report the moment there in each frame.
    if (from == to) return;
    const bool isEnd = to == 0 || to == played->length;
    for (std::size_t i = 0; i < moments.size(); ++i) {
        const float at = moments[i].time;
        if ((at == to && isEnd) || (from < to ? at >= from && at < to : at <= from && at > to)) moments[i].onReached();
    }
}

void ClipPlayer::pose() {
    // With blend 0.2 and 0.05 seconds gone, the clip has a share of 0.25.
    const float share = blend > 0 ? std::min(blended / blend, 1.0f) : 1;
    for (std::size_t i = 0; i < joints.size(); ++i) {
        Node* joint = joints[i].node.get();
        if (!joint) continue;
        const auto& track = played->tracks[i];
        Vec4 value = track.at(time);
        if (share < 1)
            value = Clip::Track{.what = track.what, .times = {0, 1}, .values = {joints[i].before, value}}.at(share);
        if (track.what == Clip::Track::What::position) joint->setLocalPosition(Vec3(value));
        if (track.what == Clip::Track::What::scale) joint->setLocalScale(Vec3(value));
        if (track.what == Clip::Track::What::rotation)
            joint->setLocalRotation(glm::normalize(Quat(value.w, value.x, value.y, value.z)));
    }
}

void ClipPlayer::describe(Fields<ClipPlayer>& f) {
    f.property("clip", &ClipPlayer::clipName, &ClipPlayer::setClipName);
    f.optional("loops", &ClipPlayer::loops);
    f.optional("playsWhenEnabled", &ClipPlayer::playsWhenEnabled);
    f.optional("speed", &ClipPlayer::speed);
    f.optional("blend", &ClipPlayer::blend);
    f.optional("moments", &ClipPlayer::moments);
    f.event("onEnd", &ClipPlayer::onEnd);
    f.method("play", &ClipPlayer::play);
    f.method("stop", &ClipPlayer::stop);
}

}
