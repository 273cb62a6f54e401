/*
 * Opens and closes a drawer in which the star's best hole is replayed stroke by stroke. After
 * setup() has given the challenge and its holes, show() picks the hole, asks the server for its
 * strokes and hands them to the stroke view, whose events then drive the label, the fade-in and
 * the message on failure. Every change between open and closed goes through setOpen(), which keeps
 * music, buttons and height in step.
 */
#include "features/tournaments/challenge/ChallengeFilm.h"

#include "core/services/ServiceLocator.h"
#include "core/text/Translation.h"
#include "engine/device/Device.h"
#include "engine/tween/MotionSetting.h"
#include "features/news/WebPages.h"
#include "features/tournaments/ChallengeServiceApi.h"
#include "models/CourseConfig.h"
#include "presentation/audio/SoundManager.h"
#include "ui/modals/TellFailure.h"
#include "ui/views/UIManager.h"

namespace Game {

static const ComponentClass<ChallengeFilm> challengeFilmClass("ChallengeFilm");

static constexpr float closedHeight = 270, openHeight = 640;  // units

void ChallengeFilm::created() {
    height = closedHeight;
    strokes->onStroke.subscribe(this, [this](int stroke) {
        const auto best = bestHole();
        if (!best) return;
        // Both indexes count from 0: hole 2 with stroke 0 is shown as hole 3, stroke 1.
        strokeLabel->setText(translate("tournaments", "vip.film-stroke",
                                       {{"hole", std::to_string(best->hole + 1)},
                                        {"stroke", std::to_string(stroke + 1)},
                                        {"strokes", std::to_string(best->strokes)}}));
    });
    strokes->onShown.subscribe(this, [this] { film->fadeTo(1, Seconds(0.24)); });
    strokes->onFailed.subscribe(this, [this] {
        close();
        tellFailure(std::runtime_error("The hole cannot be shown"));
    });
    // A popup closes the drawer, which also lets the music play again.
    if (auto* interface = UIManager::instance())
        interface->getUILayer(LayerType::Popups)->onViewShow.subscribe(this, [this](UIView*) { close(); });
}

void ChallengeFilm::setup(std::shared_ptr<const Challenge> newChallenge, Holes holesOfRound) {
    challenge = std::move(newChallenge), holes = std::move(holesOfRound);
    // The button needs a video or a best hole behind it. While the drawer is open it stays hidden;
    // setOpen() brings it back.
    filmButton->setActive(!open && (!video().empty() || bestHole()));
}

std::string ChallengeFilm::video() const { return challenge->metadata ? challenge->metadata->attachedVideo : ""; }

bool ChallengeFilm::openVideo() const { return !video().empty() && Device::current().openLink(pageAddress(video())); }

// The one that the star has played best against par; of several, the last.
std::optional<ChallengeFilm::Best> ChallengeFilm::bestHole() const {
    const auto& stars = challenge->challengeTournament.featuredUserResults;
    if (stars.empty()) return std::nullopt;
    const auto& scores = stars.begin()->second.scorecard.scorecard.holeScores;
    std::optional<Best> best;
    int lowest = 0;
    // Stops at the shorter list, as the card and the round may differ in length.
    for (std::size_t i = 0; i < std::min(scores.size(), holes.size()); ++i) {
        const int score = scores[i].strokes - holes[i].par;
        // An equal score replaces the earlier one: 3, 4 and 2 strokes on pars 4, 4 and 3 give -1,
        // 0 and -1, so index 2 wins.
        if (best && score > lowest) continue;
        best = {int(i), scores[i].strokes}, lowest = score;
    }
    return best;
}

Promise<> ChallengeFilm::show() {
    const auto best = bestHole();
    if (open || !best) return Promise<>::resolved();
    // Strokes that the view still holds are not asked for again; opening the drawer is enough.
    if (!strokes->isShowing())
        return fetch(*best).then(this, [this, best](StrokeFilm::Strokes played) { play(*best, std::move(played)); });
    setOpen(true);
    return Promise<>::resolved();
}
void ChallengeFilm::close() { setOpen(false); }

Promise<StrokeFilm::Strokes> ChallengeFilm::fetch(const Best& best) {
    using Shots = Map<std::string, std::shared_ptr<StrokePlayUserShotTakenAction>>;
    std::vector<Promise<Shots>> asked;
    // One question for each stroke: a hole of 4 strokes asks for the indexes 0 to 3.
    for (int i = 0; i < best.strokes; ++i)
        asked.push_back(getService<ChallengeServiceApi>().getChallengeHoleShotTakenAction(challenge->id, best.hole, i));
    return allOf(asked).then(this, [this](const std::vector<Shots>& all) {
        StrokeFilm::Strokes played;
        // Answers without a shot of the star are passed over. Only when none is left does the
        // promise fail.
        for (const Shots& shots : all)
            if (const auto* shot = shots.get(challenge->challengeTournament.featuredUserResults.begin()->first))
                played.push_back((*shot)->shotReplayData);
        if (played.empty()) throw std::runtime_error("There are no strokes to show");
        return played;
    });
}

void ChallengeFilm::play(const Best& best, StrokeFilm::Strokes played) {
    const auto& hole = holes.at(std::size_t(best.hole));
    // Thrown inside the then() of show(), so it rejects that promise while the drawer is still
    // closed.
    if (!hole.configItem) throw std::runtime_error("The hole is unknown");
    setOpen(true);  // the scene only works while it is open
    strokes->show(hole.configItem->asset, hole.hole, std::move(played));
}

void ChallengeFilm::setOpen(bool isOpen) {
    // Stops when nothing changes, so that muting and restoring the music stay in pairs however
    // often close() is called.
    if (std::exchange(open, isOpen) == isOpen) return;
    letMusicPlay(!isOpen);
    film->node().setActive(isOpen);
    closeButton->setActive(isOpen);
    filmButton->setActive(!isOpen);
    const Seconds time = world().part<MotionSetting>().ofMove(Seconds(0.3));
    sliding.kill();
    // Starts from the present height: closed halfway at 500, the drawer slides from 500 to 270
    // without a jump.
    sliding = tween(this, height, isOpen ? openHeight : closedHeight, time, [this](float now) {
                  height = now;
                  Element::on(node()).setSize({{Extent::Kind::Fill}, Extent::fixed(now)});
              }).ease(Ease::outCubic);
}

void ChallengeFilm::letMusicPlay(bool plays) {
    if (auto* sounds = SoundManager::instance()) plays ? sounds->restoreMutedMusic() : sounds->muteMusic();
}

void ChallengeFilm::destroyed() {
    if (std::exchange(open, false)) letMusicPlay(true);
}

}
