#pragma once
#include "engine/interface/Group.h"
#include "engine/interface/Label.h"
#include "engine/tween/Tween.h"
#include "features/tournaments/Challenge.h"
#include "features/tournaments/challenge/StrokeFilm.h"

namespace Game {

// The drawer at the top of a challenge's page, in which its star plays their best hole. While it is open, the music is
// silent. Closed and opened again, the film goes on where it was. The page has brought the hole before. A challenge with a
// video of its own has that instead.
class ChallengeFilm : public Component {
public:
    using Holes = std::vector<TournamentConfigItem::HoleInfo>;
    void setup(std::shared_ptr<const Challenge> newChallenge, Holes holesOfRound);
    bool isOpen() const { return open; }
    bool openVideo() const;  // outside the game; false when the challenge has none
    Promise<> show();        // rejected when the strokes cannot be had
    void close();

    void created() override;
    void destroyed() override;
    static void describe(auto& f) {
        using C = ChallengeFilm;
        f("film", &C::film), f("filmButton", &C::filmButton), f("closeButton", &C::closeButton);
        f("strokes", &C::strokes), f("strokeLabel", &C::strokeLabel);
    }

private:
    struct Best {
        int hole = 0, strokes = 0;  // its place in the round, and what the star took there
    };
    std::string video() const;  // its address
    std::optional<Best> bestHole() const;
    Promise<StrokeFilm::Strokes> fetch(const Best& best);
    void play(const Best& best, StrokeFilm::Strokes played);
    void setOpen(bool isOpen);
    static void letMusicPlay(bool plays);

    std::shared_ptr<const Challenge> challenge;
    Holes holes;  // of its round
    bool open = false;
    float height = 0;  // of the drawer now
    Tween sliding;

    Ref<CanvasGroup> film;
    Ref<Node> filmButton, closeButton;
    Ref<StrokeFilm> strokes;
    Ref<Label> strokeLabel;
};

}
