#include "BattleByTouches.h"

using namespace Game;

// A stage lasts as long for everybody. What a slow machine has no time to draw is still played, so that its player gets
// about as many balls as others.
TEST(SlowBattle, GivesAsManyBalls) {
    GameServer server;  // with the recorded golf, which a phone's own one lacks
    Phone phone(server);
    BattleByTouches battle(phone);
    ASSERT_TRUE(battle.enter()) << phone.whatIsThere();
    std::array<int, 2> balls{};  // in a stage at sixty pictures a second, and in one at four
    bool isPulling = false;      // the finger needs as many pictures for one pull, whatever they take
    int stage = 0;
    Finger finger(phone.world, [&] { phone.world.frame(isPulling || stage == 0 ? 1 / 60.0f : 1 / 4.0f); });
    const auto isOver = [&] {
        stage = battle.mode() ? battle.mode()->getCurrentHoleIndex() : 2;
        if (stage < 2) balls[std::size_t(stage)] = std::max(balls[std::size_t(stage)], battle.mode()->getStrokes());
        return stage >= 2;
    };
    ASSERT_TRUE(finger.until(isOver, 300, [&] {
        isPulling = true;
        const bool hasPlayed = finger.play();
        isPulling = false;
        if (!hasPlayed) finger.wait(1);
    })) << phone.whatIsThere();
    EXPECT_GE(balls[0], 3);
    EXPECT_GE(balls[1], balls[0] - 1);
}
