/*
 * Plays the life of a club on two phones that share one server, and compares what the screens say
 * with what the server has stored. `TwoInAClub` holds the phones and the helpers for touching,
 * cutting the link and reading lists. `LifeOfAClub` adds the steps of one long story, each of
 * which starts on the screen and in the club that the earlier ones left, so their order matters.
 * The other tests begin with a club of their own, and some change it directly at the server
 * between touches.
 */
#include "ClubOnPhones.h"
#include "engine/device/PlayersFiles.h"
#include "engine/input/Input.h"
#include "engine/interface/Canvas.h"
#include "engine/picture/Image.h"
#include "features/clubs/ClubOverviewList.h"
#include "features/clubs/season/ClubLeaderboards.h"
#include "features/clubs/season/GuildSeasonGraphs.h"
#include "features/clubs/server/ClubMembers.h"
#include "features/clubs/server/ClubViews.h"
#include "features/clubs/server/ResidentClubs.h"
#include "features/clubs/widgets/ClubMemberList.h"
#include "features/news/WebPages.h"
#include "features/progression/Deeds.h"
#include "features/social/FriendWindows.h"
#include "features/social/server/Residents.h"
#include "ui/views/UIManager.h"

// Two players who share a club, by touches, while links are cut and games are killed.
using namespace Game;

namespace {

// A lower bound for one won match: three wins must bring at least 3 * 8 = 24.
constexpr int pointsOfAWin = 8;

struct TwoInAClub : testing::Test {
    // Bob's phone is built with the address of Ada's, so `ada` has to be declared first.
    Phone ada, bob{{.with = &ada}};
    const std::string adas = ada.user()->id, bobs = bob.user()->id;

    TwoInAClub() { giveGems(ada); }
    std::string clubOf(const std::string& id) { return Clubs(ada.server).clubOf(id); }
    // The way to the server breaks during the next tap; it is mended by itself.
    static void cutDuring(Phone& phone, const std::string& name) {
        // The limit is set just before the tap and put back to 0 after it, so that the cut belongs
        // to this step alone.
        phone.link->weather().messagesUntilCut = 1;
        phone.tap(name, 5);
        phone.link->weather().messagesUntilCut = 0;
    }
    // Taps a link in a text. It is named by where it leads.
    static bool tapLink(Phone& phone, const std::string& link) {
        constexpr float step = 12;  // units
        World::Scope inHand(phone.world);
        for (Label* text : phone.world.findAll<Label>()) {
            const Canvas* canvas = text->element().canvas();
            const Rect area = text->element().worldRect();
            for (float y = area.min.y; canvas && y < area.max.y; y += step)
                for (float x = area.min.x; x < area.max.x; x += step) {
                    if (text->linkAt({x, y}) != link) continue;
                    for (InputKind kind : {InputKind::PointerDown, InputKind::PointerUp}) {
                        // Links are looked up in canvas units, but the input wants pixels.
                        const Vec2 place = canvas->toPixels({x, y});
                        phone.world.part<Input>().push({.kind = kind, .pointer = 1, .position = place});
                        phone.frame();
                    }
                    return phone.rest(), true;
                }
        }
        return false;
    }
    static void enter(Phone& phone) {
        goToClub(phone);
        if (phone.canTap("continueButton")) phone.tap("continueButton", 2);  // what was missed
    }
    // Changes Ada's club directly at the server, without touches. Ada must be in a club already,
    // otherwise `change` gets an empty id.
    void asClub(const std::function<void(ClubMembers& members, const std::string& club, Instant now)>& change) {
        ada.asServer([&](ServerCall& call) {
            Clubs all(call.server);
            ClubMembers members(call.server, all);
            change(members, all.clubOf(adas), call.server.now());
        });
    }
    static void open(Phone& phone, std::string_view path, ViewData data = {}) {
        {
            // `UIManager::instance()` is not told which phone is meant, so the scope of that
            // phone's world is held around it. It ends before the phone rests.
            World::Scope inHand(phone.world);
            UIManager::instance()
                ->loadViewIntoLayer(std::string(path), LayerType::Popups, std::move(data))
                .ifPossible();
        }
        phone.rest(2);
    }
    // "32 24": what the member list says of the two, whoever looks.
    std::string pointsSeenBy(Phone& phone) {
        // Lists on hidden pages are passed over, because they may hold older numbers. A player who
        // is in no visible list counts as 0, so with no list at all the answer is "0 0".
        std::map<std::string, int> points;
        for (auto* list : phone.world.findAll<ClubMemberList>())
            if (list->node().isActiveInTree())
                for (auto& row : list->getData()) points[row->memberInfo.userId] = row->points;
        return std::to_string(points[adas]) + " " + std::to_string(points[bobs]);
    }
    // -1 stands for no visible board, no row of the own club, or a row without points, and so
    // cannot be mistaken for a club with 0 points.
    int clubsPointsOnBoard(Phone& phone) {
        for (auto* list : phone.world.findAll<ClubOverviewList>())
            if (list->node().isActiveInTree())
                for (auto& row : list->rows())
                    if (row->isUserGuild) return row->guildPoints.value_or(-1);
        return -1;
    }
};

// The steps are called in the order in which they are written here. The game is killed after
// several of the cut steps, so what is seen afterwards has come from the server or the phone's
// files and not from memory.
struct LifeOfAClub : TwoInAClub {
    struct Points {
        std::string each;  // as `pointsSeenBy` says them
        int together = 0;
    };

    void adaFoundsIt() {
        // Remembered before the cut: if the request were carried out twice, 70 gems would be gone
        // instead of 35.
        const auto gems = ada.user()->globalProgress->premium;
        ada.tap("clubs");
        ada.tapText("guilds", "create-club");
        ada.tap("nameField");
        ada.write("nameInputField", "Quiet Nine");
        ada.tap("positiveButton"), ada.tap("positiveButton");
        cutDuring(ada, "createBtn");
        EXPECT_TRUE(ada.shows("guilds", "congrats-founded")) << ada.whatIsThere();
        ada.killAndStart();
        enter(ada);
        EXPECT_EQ(ada.textOf("clubName"), "Quiet Nine") << ada.whatIsThere();
        EXPECT_EQ(ada.user()->globalProgress->premium, gems - 35) << "paid once";
    }
    void adaInvitesBob() {
        // Bob waits on the search page before he is invited; only so can the last check show that
        // the invitation left his page alone.
        bob.tap("clubs");
        bob.tapText("guilds", "join-club");
        bob.tapText("guilds", "custom-search");
        open(ada, userProfileModal, UserProfileLoadData{.userId = bobs});
        cutDuring(ada, "guildInviteButton");
        EXPECT_TRUE(ada.shows("guilds", "message-invite-success")) << ada.whatIsThere();
        ada.killAndStart();
        EXPECT_TRUE(bob.shows("guilds", "search-name")) << "they are asked, and not led away: " << bob.whatIsThere();
    }
    void bobJoins() {
        bob.tap("menuButton");
        bob.tapText("guilds", "message-invite-subject");
        cutDuring(bob, "positiveButton");
        EXPECT_EQ(clubOf(bobs), clubOf(adas));
        EXPECT_TRUE(Clubs(ada.server).find(clubOf(adas))->messages.empty()) << "nobody is asked any more";
        EXPECT_TRUE(bob.shows("guilds", "congrats-joined")) << bob.whatIsThere();
        bob.killAndStart();
    }
    void bobWrites() {
        enter(bob);
        bob.tapText("guilds", "tab-chat");
        ASSERT_TRUE(tapLink(bob, "Terms")) << bob.whatIsThere();
        EXPECT_TRUE(bob.shows(webViewModal)) << bob.whatIsThere();
        bob.press(Key::Back);
        bob.tap("positiveButton");  // the question has waited
        bob.write("inputField", "Hello Ada");
        // `cutDuring` can only tap, and this message is sent with a key, so the cut is set by
        // hand.
        bob.link->weather().messagesUntilCut = 1;
        bob.press(Key::Enter), bob.rest(5);
        bob.killAndStart();
    }
    void adaReads() {
        enter(ada);
        ada.tapText("guilds", "tab-chat");
        ada.tap("positiveButton");
        const auto heard = ada.world.findAll<Label>();
        // Exactly one: none would mean that the message was lost with the cut, two that it was
        // sent again and kept twice.
        EXPECT_EQ(std::ranges::count(heard, "Hello Ada", [](auto* label) { return label->text(); }), 1);
        EXPECT_TRUE(ada.shows("chat", "just-now")) << ada.whatIsThere();
    }
    void bothWin() {
        for (auto& [phone, wins] : {std::pair{&ada, 1}, {&bob, 3}})
            phone->asServer([wins](ServerCall& call) {
                for (int i = 0; i < wins; ++i)
                    call.server.tell(
                        call, MatchPlayed{.on = {.mode = PlayedIn::Match}, .tour = 1, .end = MatchPlayed::End::Won});
            });
        ada.rest(64);  // points are told once a minute
        // Ada's chat is still open from `adaReads`, and the long wait for the points also ages the
        // message.
        EXPECT_FALSE(ada.shows("chat", "just-now")) << "an age grows while it is read";
    }
    // Reads the numbers that the pages are later measured against. With 8 and 24 points, `each` is
    // "8 24" and `together` is 32; missions can raise them.
    Points pointsAtServer() {
        Points points;
        ada.asServer([&](ServerCall& call) {
            Clubs now(call.server);
            const auto club = infoFor(call, now, *now.find(now.clubOf(adas)));
            const int hers = club->getActiveSeasonPointsForUser(adas),
                      theirs = club->getActiveSeasonPointsForUser(bobs);
            EXPECT_GE(hers, pointsOfAWin);
            EXPECT_GE(theirs, 3 * pointsOfAWin);  // and the missions done with it
            points.each = std::to_string(hers) + " " + std::to_string(theirs), points.together = hers + theirs;
        });
        return points;
    }
    // Walks one phone from the members through profile, season and leaderboard and back to the
    // start, comparing each page with the same numbers. The phone must already be in the club.
    void expectOnAllPages(const Points& points, Phone& phone) {
        SCOPED_TRACE(&phone == &ada ? "Ada" : "Bob");
        phone.tapText("guilds", "tab-members");
        EXPECT_EQ(pointsSeenBy(phone), points.each);
        phone.tap("menuButton");
        phone.tapText("guilds", "menu-profile");
        EXPECT_EQ(pointsSeenBy(phone), points.each) << "the club's profile";
        phone.press(Key::Back);
        phone.tapText("guilds", "tab-seasons");
        phone.tapText("guilds", "season-open"), phone.rest(2);
        if (phone.canTap("continueButton")) {  // a stage is over
            phone.tap("continueButton", 2);
            phone.tapText("guilds", "tab-season-summary");
        }
        const auto* graph = phone.world.find<GuildSeasonPointsGraphWidget>();
        ASSERT_TRUE(graph) << phone.whatIsThere();
        const auto* chart = graph->node().findBelow<LineChart>();
        // The club's total is taken from the last point of the second line. Whole numbers of this
        // size are exact in a float, so they can be compared directly.
        ASSERT_TRUE(chart && chart->lines().size() == 2 && !chart->lines().back().points.empty());
        EXPECT_EQ(chart->lines().back().points.back().y, float(points.together)) << "the graph";
        open(phone, clubLeadersModal);
        EXPECT_EQ(clubsPointsOnBoard(phone), points.together) << "the board";
        phone.press(Key::Back), phone.rest(1);
        for (int back = 0; back < 4 && !phone.canTap("playButton"); ++back) phone.press(Key::Back), phone.rest(1);
    }
    void bobLeaves() {
        enter(bob);
        bob.tap("menuButton");
        bob.tapText("guilds", "menu-profile");
        bob.tap("clubProfileBtn");
        cutDuring(bob, "negativeButton");
        EXPECT_TRUE(bob.shows("guilds", "join-club")) << bob.whatIsThere();
        EXPECT_EQ(clubOf(bobs), "");
        bob.killAndStart();
        bob.tap("clubs");
        EXPECT_TRUE(bob.shows("guilds", "join-club")) << bob.whatIsThere();
        enter(ada);
        ada.tapText("guilds", "tab-members");
        EXPECT_TRUE(ada.shows("guilds", "role.former-member")) << "their points stay";
    }
};

}

// Founded, invited, joined, written, scored, left: after each step both see the same, and so do all pages.
TEST_F(LifeOfAClub, LooksTheSameToBothThroughCutsAndKilledGames) {
    adaFoundsIt();
    adaInvitesBob();
    bobJoins();
    ASSERT_NO_FATAL_FAILURE(bobWrites());
    adaReads();
    bothWin();
    const Points points = pointsAtServer();
    // Ada has been inside since `adaReads`, while Bob's game was killed after he wrote.
    enter(bob);
    for (Phone* phone : {&ada, &bob}) ASSERT_NO_FATAL_FAILURE(expectOnAllPages(points, *phone));
    bobLeaves();
    EXPECT_EQ(pointsSeenBy(ada), points.each);
}

// A visit later, the list of members says who has risen. Whoever may give roles does so from there.
TEST_F(TwoInAClub, SeeWhoHasRisenAndGiveRoles) {
    foundClub(ada);
    asClub([&](ClubMembers& members, const std::string& club, Instant now) {
        members.enter(club, bobs, ClubMembers::Way::Joined, now);
    });
    std::string seen;
    // Three rounds: Ada wins once, then Bob twice, then Bob twice again. In the first nobody has
    // moved, in the second Bob passes Ada, in the third the order stays.
    for (Phone* winner : {&ada, &bob, &bob}) {
        winner->asServer([&](ServerCall& call) {
            for (int wins = winner == &ada ? 1 : 2; wins > 0; --wins)
                call.server.tell(call,
                                 MatchPlayed{.on = {.mode = PlayedIn::Match}, .tour = 1, .end = MatchPlayed::End::Won});
        });
        ada.rest(64);  // points are told once a minute
        enter(ada);
        ada.tapText("guilds", "tab-members");
        // The names are gathered in the order of the rows, so the string shows places as well as
        // arrows: "^" risen, "v" fallen, a space for no movement.
        for (auto& row : ada.world.find<ClubMemberList>()->getData())
            for (auto& [id, name] : {std::pair{adas, "Ada"}, {bobs, "Bob"}})
                if (row->memberInfo.userId == id)
                    seen += std::string(name) + (!row->rankMovement ? " " : *row->rankMovement ? "^ " : "v ");
        // Going home ends the visit, so the next one has something to compare with. After the
        // second round she stays, and the arrows must too.
        if (winner == &ada) ada.tap("home", 2);
    }
    EXPECT_EQ(seen, "Ada Bob Bob^ Adav Bob^ Adav ") << "the arrows stay until the visit is over";
    ada.tap("roleButton", 2);
    EXPECT_TRUE(ada.shows(userProfileModal)) << ada.whatIsThere();
    ada.tapText("guilds", "role-captain");
    ada.tapText("common", "save");
    EXPECT_EQ(Clubs(ada.server).find(clubOf(adas))->member(bobs)->role, GuildRole::CAPTAIN) << ada.whatIsThere();
}

// What the club refuses is told with its reason, and can be tried again.
TEST_F(TwoInAClub, ReadWhyTheyAreRefused) {
    foundClub(ada, GuildJoinMode::PRIVATE);
    asClub([&](ClubMembers& members, const std::string& club, Instant now) { members.invite(club, bobs, adas, now); });
    asClub([&](ClubMembers& members, const std::string& club, Instant now) {  // meanwhile it fills up
        // Residents who would be refused are skipped, so up to 24 really enter and make 25 with
        // Ada. Bob's invitation was sent before and is still open.
        int number = 0;
        for (auto& resident : allResidents(ada.server))
            if (number < 24 && members.refusalOf(*Clubs(ada.server).find(club), resident.id, now) == nullptr)
                members.enter(club, resident.id, ClubMembers::Way::Joined, now), ++number;
    });
    enter(ada);
    ada.tap("menuButton");
    EXPECT_TRUE(ada.shows("guilds", "message-invited")) << ada.whatIsThere();
    bob.tap("clubs");
    bob.tap("menuButton");
    bob.tapText("guilds", "message-invite-subject");
    bob.tap("positiveButton", 2);
    EXPECT_TRUE(bob.shows("guilds", "join-error.guild-full")) << bob.whatIsThere();
    bob.press(Key::Back);
    EXPECT_TRUE(bob.shows("guilds", "message-invite-subject")) << "the invitation stays: " << bob.whatIsThere();
    bob.press(Key::Back);

    bob.tapText("guilds", "join-club");
    const auto& all = residentClubs(bob.server);
    const auto asked = std::ranges::find_if(all, [](const StoredClub& club) {
        // There is room and the division is low, so later the kick is left as the reason for the
        // refusal.
        return club.joinMode == GuildJoinMode::PRIVATE && club.members.size() < 20 && club.minimumDivisionId <= 1;
    });
    const auto find = [&](const std::string& name) {
        bob.tapText("guilds", "custom-search");
        bob.write("searchNameField", name);
        bob.tapText("guilds", "custom-search");
        bob.tap(name);
    };
    bob.tapText("guilds", "custom-search");
    bob.tap("fullClubToggle");
    bob.press(Key::Back);
    find(Clubs(ada.server).find(clubOf(adas))->name);
    EXPECT_TRUE(bob.shows("guilds", "full")) << "a full club lets nobody try: " << bob.textOf("clubProfileMainBtn");
    bob.press(Key::Back);
    find(asked->name);
    // Bob is put on the list after the club's page is open on his phone, so the refusal has to
    // come from the server when he taps.
    bob.asServer([&](ServerCall& call) { Clubs(call.server).change(asked->id).kickedMembers.push_back(bobs); });
    for (int tries = 0; tries < 2; ++tries) {
        bob.tap("clubProfileMainBtn", 2);
        EXPECT_TRUE(bob.shows("guilds", "join-error.cannot-join-guild-kicked")) << bob.whatIsThere();
        bob.press(Key::Back);
    }
}

// A stock logo that is chosen after the player's own picture is what counts.
TEST_F(TwoInAClub, TheLastLogoCounts) {
    const auto picture = ada.shelf.part<DataFolder>().at("logo.png");
    writePng(picture, Image(300, 200));
    // Takes the place of the phone's gallery and answers at once. The path is captured by value,
    // so the function does not depend on the local variable.
    ada.world.part<PictureGallery>().choose = [picture] { return PictureGallery::Choice::resolved(picture); };
    ada.tap("clubs");
    ada.tapText("guilds", "create-club");
    ada.tap("nameField");
    ada.write("nameInputField", "Quiet Nine");
    ada.tap("positiveButton"), ada.tap("positiveButton");
    ada.tap("logoButton");
    ada.tapText("guilds", "club-logo-own");
    ada.tap("flagButton");  // what a picture may show
    ada.tapText("common", "done");
    ada.tap("LogoFrameItem");
    ada.tapText("common", "save");
    ada.tap("createBtn", 3);
    ASSERT_TRUE(ada.shows("guilds", "congrats-founded")) << ada.whatIsThere();
    const StoredClub& club = *Clubs(ada.server).find(clubOf(adas));
    // An empty `pendingLogo` shows that the own picture was dropped and is not waiting to replace
    // the stock one.
    EXPECT_EQ(club.pendingLogo, "");
    EXPECT_NE(club.logo.find("STOCK_LOGO_"), std::string::npos) << club.logo;
}

// Somebody joins while the club is being opened, at any moment of it, and is not missed.
TEST_F(TwoInAClub, AChangeWhileItOpensIsSeen) {
    foundClub(ada);
    enter(ada);
    ada.tapText("guilds", "tab-members");
    auto resident = allResidents(ada.server).begin();
    // Slower messages stretch the opening, so that the moments below, 0 to 0.7 seconds after the
    // tap, can fall into different parts of it.
    ada.link->weather().delay = 100ms;
    for (int moment = 0; moment < 8; ++moment) {
        SCOPED_TRACE(moment);
        for (int back = 0; back < 4 && !ada.canTap("playButton"); ++back) ada.press(Key::Back), ada.rest(1);
        ada.tap("clubs", 0.1 * moment);
        while (!clubOf(resident->id).empty()) ++resident;
        // The resident has no club at this point: the loop above passes over those who have one,
        // among them the one added in the round before.
        asClub([&](ClubMembers& members, const std::string& club, Instant now) {
            members.enter(club, resident->id, ClubMembers::Way::Joined, now);
        });
        ada.rest(2);
        ada.tapText("guilds", "tab-members");
        const auto size = Clubs(ada.server).find(clubOf(adas))->members.size();
        // The slash belongs to the comparison: without it, 2 would also match a text such as
        // "25/".
        EXPECT_TRUE(ada.textOf("clubMembers").starts_with(std::to_string(size) + "/")) << ada.textOf("clubMembers");
    }
}
