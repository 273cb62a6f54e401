/*
 * Keeps the films that can be shown and hands out the rewards for them. FilmList is filled once
 * from written content and then only read; the caller brings the player's history. FilmRewards has
 * no state of its own: the track, the place on it and the waiting time are in the player's record.
 * So renewTrack has to run before next can find a reward, and mayBePaid has to agree before
 * takeNext pays and moves on.
 */
#include "features/ads/server/Films.h"

#include "engine/files/ZipFile.h"
#include "engine/text/PlainText.h"
#include "models/GlobalGameData.h"
#include "server/ChangeRecord.h"
#include "server/GameDataPage.h"
#include "server/HtmlText.h"
#include "server/WrittenContent.h"
#include "ui/localization/server/PlayerLanguage.h"

namespace Game {

// Also the key of the waiting time: takeNext writes under it what mayBePaid reads.
static const std::string paidPlacement = "progressiveRewards";  // the only one that has rewards

// "heron 4" gives 4; a text without a readable number gives 0.
int ShownFilm::number() const { return readNumber<int>(hole.substr(hole.find(' ') + 1)).value_or(0); }

FilmList::FilmList(GameServer& server) : server(server) {
    constexpr const char* file = "films/films.json";
    const auto written = readContent<std::vector<ShownFilm>>(server, file);
    for (std::size_t i = 0; i < written.size(); ++i) {
        const ShownFilm& film = written[i];
        // The index is the place in the written file, not in films, which gets shorter when an
        // entry is left out.
        const bool isThere = isOfUse(server, file, {std::to_string(i), "hole"}, [&] {
            const auto course = courseOfAsset(gameDataOf(server), film.course());
            if (!course || !course->getHoleInfo(film.number())) throw std::runtime_error("there is no such hole");
        });
        if (isThere) films.push_back(film);
    }
}

const ShownFilm* FilmList::next(const std::vector<std::string>& seen, const std::vector<std::string>& played,
                                const std::vector<std::string>& broken) const {
    // A smaller rank is better: holes not yet played come first, and among them a film never seen,
    // with -1, beats any place in seen. A played hole with a new film, (true, -1), still loses to
    // an unplayed one seen last.
    const auto rankOf = [&](const ShownFilm& film) {
        const auto last = std::ranges::find(seen, film.hole);
        const std::ptrdiff_t seenAt = last == seen.end() ? -1 : last - seen.begin();
        return std::pair(std::ranges::count(played, film.hole) > 0, seenAt);
    };
    const ShownFilm* best = nullptr;
    for (auto& film : films)
        if (!std::ranges::count(broken, film.hole) && (!best || rankOf(film) < rankOf(*best))) best = &film;
    // Points into films, so it lasts only as long as this list. Equal ranks leave the film that
    // was written first.
    return best;
}

std::optional<std::string> FilmList::pageAbout(const std::string& course, const std::string& language) const {
    std::string rows;
    for (auto& film : films)
        if (film.course() == course)
            rows += "<li><b>" + std::to_string(film.number()) + "</b> " + asHtml(textIn(language, film.line)) + "\n";
    if (rows.empty()) return std::nullopt;
    return pageBegins(asHtml(nameOf(course, language))) + "<ul>" + rows + "</ul>";
}
std::string FilmList::nameOf(const std::string& course, const std::string& language) const {
    const auto known = courseOfAsset(gameDataOf(server), course);
    if (!known) return course;
    const std::string file = "Data/Localization/" + language + ".lang";
    // The language becomes part of a path, so the file is read only if isPathInside agrees.
    // Otherwise, or when the text has no entry for the course, the name from the game data is
    // used.
    const auto texts = isPathInside(language) ? readContent<Map<std::string, std::string>>(server, file)
                                              : Map<std::string, std::string>();
    const std::string* name = texts.get("courseName." + known->id);
    return name ? *name : known->getName();
}

// --- rewards

// At the weekend it is a different one.
void FilmRewards::renewTrack(ServerCall& call) {
    const auto& state = call.player.get<User>().watchAndEarnUserData;
    // Copied, since one side of the choice is nullopt; the exchange below therefore stores the
    // track as it was before the change.
    const auto& old = state && state->progressiveRewards ? state->progressiveRewards->currentRewardTrack : std::nullopt;
    const auto& tracks = gameDataOf(server).progressiveRewardTracks;
    const bool isToCome = old && old->startTime > server.now();  // the server had started with a clock that was ahead
    // A track from the future has not ended either, so without isToCome it would stay until its
    // own day was over.
    if (tracks.empty() || (old && !isToCome && old->endTime() > server.now() && tracks.contains(old->id))) return;
    const auto today = std::chrono::floor<std::chrono::days>(server.now());
    const bool isWeekend = std::chrono::weekday(today).iso_encoding() >= std::chrono::Saturday.iso_encoding();
    auto& films = changeRecord(call, &User::watchAndEarnUserData);
    // These times were set by the clock that was ahead and could hold back rewards for days.
    if (isToCome) films.nextAvailableTimes.clear();
    auto& rewards = films.progressiveRewards;
    if (!rewards) rewards.emplace();
    // Say the clock jumps from Wednesday to Friday and back. On the false Friday, Wednesday's
    // track becomes the previous one. Back on Wednesday, before is that track and returns with its
    // index, so rewards already claimed that day are not given again. On an ordinary new day
    // before is older than today, and a new track begins.
    const auto before = std::exchange(rewards->previousRewardTrack, old);
    if (before && before->startTime == Instant(today) && tracks.contains(before->id)) {
        rewards->currentRewardTrack = before;  // the clock was wrong in between
        return;
    }
    WatchAndEarnUserData::ProgressiveRewardTrackState track;
    // Weekdays take the first track and weekends the last; with a single track both are the same.
    // The check for empty tracks above keeps end() - 1 valid.
    track.id = (isWeekend ? tracks.end() - 1 : tracks.begin())->first;
    track.startTime = Instant(today);
    track.duration.days = 1;
    rewards->currentRewardTrack = track;
}

const std::string* FilmRewards::next(ServerPlayer& player) const {
    const auto& state = player.get<User>().watchAndEarnUserData;
    if (!state || !state->progressiveRewards || !state->progressiveRewards->currentRewardTrack) return nullptr;
    const auto& present = *state->progressiveRewards->currentRewardTrack;
    const auto* track = gameDataOf(server).progressiveRewardTracks.get(present.id);
    // With three rewards, 0 to 2 give an id and 3 gives null. A negative index turns into a huge
    // one and gives null too.
    const auto index = std::size_t(present.nextToClaimIndex);
    return track && index < track->rewardIds.size() ? &track->rewardIds[index] : nullptr;
}

bool FilmRewards::mayBePaid(ServerPlayer& player, const std::string& placement) const {
    // Asking next first also makes sure that the record read below exists.
    if (placement != paidPlacement || !next(player)) return false;
    const Instant* when = player.get<User>().watchAndEarnUserData->nextAvailableTimes.get(placement);
    return !when || *when <= server.now();
}

std::vector<std::string> FilmRewards::cappedFor(ServerPlayer& player) const {
    std::vector<std::string> capped;
    // Since mayBePaid refuses every other placement, those are always in this list; the paid one
    // joins them while it waits or when its track is used up.
    for (auto& each : gameDataOf(server).wtoePlacements)
        if (!mayBePaid(player, each.placement)) capped.push_back(each.placement);
    return capped;
}

Reward FilmRewards::takeNext(ServerCall& call) {
    // Taken before the index moves, or the reward after it would be given. Callers ask mayBePaid
    // first, because next must not be null here.
    const Reward reward = rewardCalled(server, *next(call.player));
    auto& state = changeRecord(call, &User::watchAndEarnUserData);
    ++state.progressiveRewards->currentRewardTrack->nextToClaimIndex;
    // Without an entry for this placement in the game data no waiting time is set, and the next
    // reward can follow at once.
    for (auto& each : gameDataOf(server).wtoePlacements)
        if (each.placement == paidPlacement)
            state.nextAvailableTimes[paidPlacement] = server.now() + seconds(double(each.cooldownTimeInSeconds));
    return reward;
}

}
