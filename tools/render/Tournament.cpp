/*
 * Plays one hole of a refereed round in a hidden window and takes a picture at each stage. The
 * steps share one running world, so their order is the order of the game: film, aim, swing,
 * flight, card, end of time.
 */
#include <cstdio>

#include "Order.h"
#include "PictureAlbum.h"
#include "Screen.h"
#include "Texts.h"

#include "../../tests/features/tournaments/round/RefereedRound.h"

using namespace engine;
using namespace Game;

// A hole of a round, by touches, up to the card; then the notice that time is up.
int renderTournament(const std::vector<std::string>& words) {
    std::vector<std::string> given = words;
    // The word that chose this picture was cut off in main; readOrder gets it back in front.
    given.insert(given.begin(), "tournament");
    const auto order = readOrder(given);
    if (!order || order->isWindow()) return std::fprintf(stderr, "usage:\n%s", screenUsage), 2;
    RefereedRound round(
        {3, 5}, std::make_shared<PictureDevice>(*order),
        std::make_shared<GraphicsDevice>(GraphicsDevice::Settings{
            .width = order->width, .height = order->height, .window = GraphicsDevice::Settings::Window::Hidden}));
    useTexts(round.world, order->language);
    round.player->user->inventory->specialPins[SpecialPin::PRACTICE_PIN] = 3;
    PictureAlbum album(round.world, order->picture);
    if (!round.enter()) throw std::runtime_error("the round does not begin");
    round.run(2.5);
    album.take("film");
    round.waitForTurn();
    round.finger.wait(60);
    album.take("aim");
    round.finger.beforeLettingGo = [&] { album.take("swing"); };
    round.hit();
    // Without this, later strokes in playHole would take the swing again.
    round.finger.beforeLettingGo = nullptr;
    round.run(2);
    album.take("flight");
    round.playHole();
    // Inactive nodes count too, because the card is looked for before it shows.
    const auto* pages = round.round()->node().findBelow<TournamentHoleCompleteStateUI>(Inactive::Include);
    round.PracticeRound::runUntil([&] { return pages && pages->isShowing; }, 30);
    round.run(1);
    album.take("card");
    round.referee->end(FinalMatchStatus::TIME_EXPIRED);
    round.run(3);
    album.take("time-up");
    return 0;
}
