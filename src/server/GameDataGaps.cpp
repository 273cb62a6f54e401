/*
 * Repairs the game data in two steps, around the mending that readGameData does in between.
 * fillGaps puts in usual figures, then completes courses and tours, so that the mending finds
 * records it can work with. fillLastGaps looks at the result again, because a record that was
 * filled in from another one can break rules of its own: a first tour that costs too much, tours
 * without bags, or grounds that stand there twice. Both change the document in place, and nearly
 * each repair is told in `mistakes`; those of the tunings are silent.
 */
#include "server/GameDataDocument.h"

namespace Game {

using namespace engine;

namespace {

// Single figures of the game data, for when the files in content/gamedata lack one or have a mistake there.
constexpr const char* usualFigures = R"({
  "settings": {
    "pinsEarnedRequired": 10, "rateUsH2HWinsRequired": 5, "rateUsCooldownInHours": 24,
    "vipTournamentCategorySortOrder": [{"categoryName": "Featured", "sortPriority": 0}],
    "chatAntiSpamSettings": [{"maxAllowed": 5, "durationInSecs": 10}],
    "inGameChatEmojis": [], "clubsUnlockDivisionId": 1, "userImageUploadDivisionId": 2,
    "unlockPinSlot1": 3, "unlockPinSlot2": 6, "bannerAutoScrollDuration": 8.0, "toasterAutoScrollDuration": 8.0,
    "matchesForSecondTour": 6, "maxNotificationsIn24Hours": 6,
    "specialOfferPriorityResetCooldownInHours": 24, "courseMasteryPinChargesPer9Holes": 3,
    "courseMasteryPinChargesPerBattleStage": 1, "courseMasteryPinChargesPerH2H": 1, "coinsForSpareCommonCard": 2,
    "coinsForSpareRareCard": 6, "coinsForSpareEpicCard": 20, "guildMaxMembers": 25, "guildCreateCostPC": 35,
    "guildBenchWarmerThreshold": 50, "guildBattleBonusPlayerMinimum": 1, "vipShotStartDelay": 4.0,
    "termsURL": "/pages/terms", "privacyURL": "/pages/privacy", "twitterURL": "/pages/news",
    "discordURL": "/pages/help"
  },
  "analyticsClientConfig": {"mixpanelFlushIntervalSeconds": 60, "upgradeClubAdjust": 3, "luckyShotUpdateAdjust": 10},
  "friendConfig": {
    "maxFriends": 200, "maxFriendRequests": 50, "numTrophiesUntilReferrerReward": 30, "inviteRewardLimit": 10,
    "friendInviteRewardBagType": "silver"
  },
  "replayConfig": {"maxReplayUserActions": 2000},
  "physicsTuningsData": {
    "swingTypeTunings": [
      {"swingType": "Full", "angleMod": 1, "spinMod": 1}, {"swingType": "Putt", "angleMod": 0, "spinMod": 0}
    ],
    "terrainTunings": {
      "columns": [
        "terrainType", "bounceCor1", "bounceCor2", "mush", "bounceSpinDecay1", "bounceSpinDecay2", "skidDecay",
        "rollFriction", "lieSpeedMod", "lieAngleMod", "lieSpinMod"
      ],
      "rows": [
        ["Green", 0.15, 0.05, 0.75, 0.1, 0.02, 1, 0.7, 1, 1, 1],
        ["GreenLynx", 0.15, 0.05, 0.75, 0.1, 0.02, 1, 0.7, 1, 1, 1],
        ["Tee", 0.15, 0.05, 0.7, 0.1, 0.02, 2, 4, 1, 1, 1],
        ["TeeLynx", 0.15, 0.05, 0.7, 0.1, 0.02, 2, 4, 1, 1, 1],
        ["Fairway", 0.15, 0.05, 0.7, 0.1, 0.02, 2, 4, 1, 1, 1],
        ["FairwayLynx", 0.15, 0.05, 0.7, 0.1, 0.02, 2, 4, 1, 1, 1],
        ["Fringe", 0.15, 0.05, 0.75, 0.1, 0.02, 2, 3, 1, 1, 1],
        ["RoughShallow", 0.1, 0.05, 0.9, 0.2, 0.1, 2.5, 7, 0.9, 1, 0.8],
        ["RoughDeep", 0.05, 0.05, 1, 0.2, 0.1, 3, 12, 0.75, 1.05, 0.6],
        ["Sand", 0, 0, 1, 0.8, 0.5, 3, 20, 0.7, 1.1, 0.7],
        ["Bunker", 0, 0, 1, 0.8, 0.5, 3, 20, 0.7, 1.1, 0.7],
        ["Gravel", 0.2, 0.1, 0.6, 0.3, 0.2, 2.5, 8, 0.85, 1, 0.8],
        ["Mulch", 0.05, 0.05, 1, 0.3, 0.2, 3, 12, 0.85, 1, 0.7],
        ["Concrete", 0.5, 0.4, 0.2, 0.1, 0.05, 0.6, 2, 1, 1, 0.9]
      ]
    }
  }
})";

using Kind = Written::Kind;

// Parsed anew for each call, so callers get a copy of their own. Mistakes would concern the text
// above and not the files of designers, so they are dropped.
Written usualGameData() {
    WrittenMistakes none;
    return parseWritten(usualFigures, "", none);
}

bool isText(const Written& written) { return written.plain.as<std::string>(); }

// Nobody means less than nothing, or a thousand times the usual figure. Where that one has a fraction, others may, too.
bool isAlike(const Written& written, const Written& usual) {
    // Text and number can share a kind, so both are compared. This has to come first, as the
    // limits below make sense for numbers alone.
    if (written.kind != usual.kind || isText(written) != isText(usual)) return false;
    // A usual 60 allows 0 to 60000. What is no number counts as -1 here and so falls below the
    // range.
    const double most = 1000 * usual.plain.asDouble(), its = written.plain.asDouble(-1);
    const bool isWhole = written.plain.as<std::int64_t>();
    // A usual figure of 0 gives no scale, so anything of its kind passes, even below 0. Beside a
    // usual 8.0 a 7.5 is fine, but beside a usual 60 it is not.
    return most == 0 || (its >= 0 && its <= most && (isWhole || usual.plain.as<double>()));
}

// Figures that nothing stands beside: where one is missing or is of another kind, the usual one counts. Where the usual
// list has a single entry, all entries are like that one.
void followUsual(Written& written, const Written& usual, WrittenMistakes& mistakes) {
    const auto expected = [](const Written& figure) { return "expected something like " + writeJson(figure.json()); };
    for (auto& [name, figure] : usual.members) {
        Written* own = written.member(name);
        if (!own) {
            // The mistake is told at the record around it, since a missing member has no place of
            // its own.
            mistakes.add(written, name, "is missing");
            written.members.emplace_back(name, figure);
        } else if (!isAlike(*own, figure)) {
            // Told before the figure is overwritten, as the place in the file would be lost with
            // it. An object of the wrong kind is replaced as a whole, without a look at what is
            // inside.
            mistakes.add(*own, name, expected(figure));
            *own = figure;
        } else {
            // Goes down into objects and lists. For a plain figure there is nothing below, so the
            // call ends at once.
            followUsual(*own, figure, mistakes);
        }
    }
    // With no usual entry or several, there is no one pattern to hold the entries against, so such
    // lists are left as they are. completeTunings takes care of two of them later.
    if (usual.elements.size() != 1) return;
    const Written& entry = usual.elements.front();
    std::erase_if(written.elements, [&](Written& each) {
        // An entry of another kind is taken out and not replaced, because a list can do with fewer
        // entries. One that is alike stays, and its members are completed.
        if (!isAlike(each, entry)) return mistakes.add(each, "", expected(entry)), true;
        return followUsual(each, entry, mistakes), false;
    });
}

// `usual` stands in for less.
void expectAtLeast(std::int64_t least, const char* name, Written& record, std::int64_t usual,
                   WrittenMistakes& mistakes) {
    // A figure that is missing or not a whole number is left alone here. That is why completeHole
    // puts in a 0 first.
    Written* figure = record.member(name);
    if (!figure || !figure->plain.as<std::int64_t>() || figure->plain.asInt() >= least) return;
    mistakes.add(*figure, name, "expected " + std::to_string(least) + " or more");
    // The usual figure may lie above the least one: a par of 2 becomes 4, though 3 would be
    // allowed. Only the value changes, so the figure keeps its place in the file.
    figure->plain = Json(usual);
}

// Rounds are counted by the number and the par of each hole. Below par 3, good golfers would need no strokes at all.
void completeHole(Written& hole, std::int64_t number, WrittenMistakes& mistakes) {
    if (hole.kind != Kind::Object) return;
    for (const char* name : {"hole", "par"})
        if (!hole.member(name))
            hole.members.emplace_back(
                name, Written{.kind = Kind::Plain, .plain = Json(0), .file = hole.file, .line = hole.line});
    // The 0 put in above is below both limits, so a missing figure is told at the place of its
    // hole and replaced like a wrong one. The third hole of a list, if it has neither figure,
    // becomes hole 3 with par 4.
    expectAtLeast(1, "hole", hole, number, mistakes);
    expectAtLeast(3, "par", hole, 4, mistakes);
}

// Nobody can play what the course maker has no text of, or has never made. It leaves a note of each hole that it makes;
// without any notes, all count as made.
void leaveOutMissingHoles(Written& holes, const std::string& course, const Folder& texts, const Folder& notes,
                          WrittenMistakes& mistakes) {
    // A hole without a whole number can't be looked up in the folders and stays.
    std::erase_if(holes.elements, [&](const Written& hole) {
        const Written* number = hole.member("hole");
        if (!number || !number->plain.as<std::int64_t>()) return false;
        const std::string digits = std::to_string(number->plain.asInt()), text = course + "/hole-" + digits + ".txt";
        // Accepts the number with and without a 0 before it, so hole 7 is found as hole-7 or as
        // hole-07.
        const auto isIn = [&](const Folder& folder, const char* ending) {
            const auto has = [&](const char* name) { return folder.exists(course + name + digits + ending); };
            return has("/hole-") || has("/hole-0");
        };
        const bool isWritten = isIn(texts, ".txt"), wasMade = !notes.exists("") || isIn(notes, "");
        // Without a folder for the course at all, a missing text is not held against the hole. If
        // there is one, the hole needs its text in it. A hole that has a text but no note is left
        // out, too, once there is a folder of notes.
        if (wasMade && (isWritten || !texts.exists(course))) return false;
        mistakes.add(
            *number, "hole",
            isWritten ? "nobody can play it before its text is mended" : "there is no " + texts.at(text).string());
        // Tells erase_if to drop the hole. The mistake is added before, while its number still
        // exists.
        return true;
    });
}

// A course whose files are not found is played from those that are called like itself.
void completeCourses(Written& document, const Folder& files, const Folder& notes, WrittenMistakes& mistakes) {
    Written* courses = document.member("courseConfig");
    if (!courses) return;
    const auto isName = [](const std::string& name) {
        // std::isalnum is defined for the values of an unsigned char and EOF, and a plain char can
        // be negative for letters outside ASCII.
        const auto isPlain = [](unsigned char letter) {
            return std::isalnum(letter) || letter == '_' || letter == '-';
        };
        return !name.empty() && std::ranges::all_of(name, isPlain);
    };
    // A name with a slash or a dot is not looked up, so it can't lead out of the folder of
    // courses.
    const auto isThere = [&](const std::string& name) { return isName(name) && files.exists(name); };
    for (auto& [id, course] : courses->members) {
        if (course.kind != Kind::Object) continue;
        Written* asset = course.member("asset");
        const std::string name = asset ? asset->plain.asText() : "";
        // If a course "links" names the asset "lynx" and only the folder "links" exists, the asset
        // becomes "links". If neither folder exists, the name stays as it was written.
        if (name.empty() || (isThere(id) && !isThere(name))) {
            mistakes.add(asset ? *asset : course, "asset", "there are no files of a course " + name);
            // The old member goes first, so that there is one asset afterwards. `asset` must not
            // be used from here on, since it points into the members that are changed; `name` is a
            // copy.
            std::erase_if(course.members, [](auto& member) { return member.name == "asset"; });
            course.members.emplace_back("asset", Written{.kind = Kind::Plain, .plain = Json(id)});
        }
        if (Written* holes = course.member("holeInfo")) {
            // The numbers come from the place in the list, so this has to be done for all holes
            // before any are left out. Otherwise the ones behind would move up and get a wrong
            // number.
            for (std::size_t i = 0; i < holes->elements.size(); ++i)
                completeHole(holes->elements[i], std::int64_t(i) + 1, mistakes);
            // Looked up again because the member may have been replaced above. It exists by now:
            // without one the name was empty, and the id was put in.
            const std::string played = course.member("asset")->plain.asText();
            if (isName(played)) leaveOutMissingHoles(*holes, played, files, notes, mistakes);
        }
    }
}

// Newcomers begin on the first tour. If it is lost, it is like the one beside it. Others may have been taken out.
void completeTours(Written& tours, WrittenMistakes& mistakes) {
    std::set<std::string> ids;
    for (auto& [name, tour] : tours.members) {  // one that was copied may still say the other one's
        const auto number = readNumber<std::int64_t>(name);
        Written *its = tour.member("tour"), *id = tour.member("matchConfigId");
        // The key in h2hConfig decides. A tour "7" that was copied from tour 6 and still says 6
        // gets 7.
        if (number && its && its->plain.as<std::int64_t>() && its->plain.asInt() != *number) {
            mistakes.add(*its, "tour", "this is tour " + name);
            its->plain = Json(*number);
        }
        // insert fails for an id that an earlier tour has. That tour keeps it, and this one gets
        // its own key as its id.
        if (id && isText(*id) && !ids.insert(id->plain.asText()).second) {
            mistakes.add(*id, "matchConfigId", "another tour has it");
            *id = Written{.kind = Kind::Plain, .plain = Json(name)};
        }
        // Costs below 0 become 0, as a match would otherwise pay out coins for entering.
        for (const char* fee : {"coinCost", "sponsorshipCost", "friendChallengeCoinCost"})
            expectAtLeast(0, fee, tour, 0, mistakes);
    }
    if (tours.members.empty() || tours.member("1")) return;
    mistakes.add(tours, "1", "is missing");
    // The empty record goes to the front, next to the tour that was the first one until now. It
    // gets its content from the mending that follows fillGaps. Without any tours there is nothing
    // to take it from, so none is added.
    tours.members.emplace(tours.members.begin(), "1", Written());
}
// Otherwise newcomers could play nowhere.
void openFirstTour(Written& tours, WrittenMistakes& mistakes) {
    constexpr int firstCoins = 1000;  // what newcomers have
    Written* first = tours.member("1");
    // Runs after the mending, because a first tour that was filled in from the second one brings
    // the demands of that one with it.
    for (const auto& [name, most] : {std::pair("trophiesRequiredToUnlock", 0), std::pair("coinCost", firstCoins)}) {
        Written* needed = first ? first->member(name) : nullptr;
        // Figures up to the limit stay: a cost of 500 is kept, and 2500 becomes 1000.
        if (!needed || needed->plain.asInt() <= most) continue;
        mistakes.add(*needed, name, "the first tour is open to all");
        *needed = Written{.kind = Kind::Plain, .plain = Json(most)};
    }
}

// Replaces each occurrence and goes on behind the new text, so it ends even if `by` contains
// `what`. `what` must not be empty, as that would be found again without end.
std::string replaced(std::string text, const std::string& what, const std::string& by) {
    for (std::size_t at = 0; (at = text.find(what, at)) != text.npos; at += by.size())
        text.replace(at, what.size(), by);
    return text;
}

// The bags of each tour have its number in their names, such as "reward.mysterybox.tier-6.gold" and "gold.6". Those that
// a tour lacks are like those of the tour before.
void completeBags(Written& document, const Written& tours, WrittenMistakes& mistakes) {
    // Sorted by number, since tour 10 would come before tour 2 if the names were sorted as texts.
    std::map<int, const Written*> inOrder;
    for (auto& [name, tour] : tours.members)
        if (const auto number = readNumber<int>(name)) inOrder[*number] = &tour;
    std::string last;
    for (auto& [number, tour] : inOrder) {
        // `before` is the tour that comes before in this order, whatever its number: with tours 1,
        // 2 and 4, the fourth takes from the second. It is empty for the first tour, which has
        // none to take from.
        const std::string before = std::exchange(last, std::to_string(number));
        for (const bool areCards : {false, true}) {
            const auto inNames = [&](const std::string& its) {
                // The quote marks the end of a name, so that ".5" is not found in "gold.50".
                return areCards ? "." + its + "\"" : "tier-" + its + ".";
            };
            const std::string from = inNames(before), to = inNames(last);
            Written* bags = document.member(areCards ? "mysteryBagDistribution" : "rewards");
            // The count is taken before the loop because bags are added at the end meanwhile. They
            // may also move in memory, so each one is reached by its index.
            for (std::size_t i = 0, count = bags && !before.empty() ? bags->members.size() : 0; i < count; ++i) {
                // The name gets the closing quote that the pattern needs, and loses it again
                // below: "gold.5" turns into "gold.6".
                std::string name = replaced(bags->members[i].name + "\"", from, to);
                name.pop_back();
                // A bag that belongs to another tour keeps its name in the replacement, is thus
                // found as present and skipped. So is one that the tour already has.
                if (bags->member(name) || bags->members[i].value.kind != Kind::Object) continue;
                WrittenMistakes none;
                // The whole text of the bag is rewritten, so names inside it that carry the number
                // of the tour lead to the new tour, too. As the tours go upwards, bags added for
                // one tour can serve as the pattern for the next.
                Written bag = parseWritten(replaced(writeJson(bags->members[i].value.json()), from, to), "", none);
                if (Written* tier = bag.member("tier")) tier->plain = Json(number);
                bags->members.emplace_back(name, std::move(bag));
                mistakes.add(*tour, "",
                             "bags.json or bagrewards.json lack bags of tour " + last + ": it has those of " + before);
            }
        }
    }
}

// A ball meets each of the usual grounds, and each way to swing has its figures, once.
void completeTunings(Written& tunings, const Written& usual) {
    for (const auto& [list, kind] :
         {std::pair("terrainTunings", "terrainType"), std::pair("swingTypeTunings", "swingType")}) {
        Written* own = tunings.member(list);
        if (!own) continue;
        // Makes sure that the entries added below count as a list, whatever kind was written.
        own->kind = Kind::List;
        std::set<std::string> known;
        // The first record of each name stays, while later ones, empty ones and those without a
        // name go. Grounds that are not among the usual ones are kept.
        std::erase_if(own->elements, [&](const Written& each) {
            const Written* its = each.member(kind);
            return each.kind == Kind::Missing || !its || !known.insert(its->plain.asText()).second;
        });
        // `known` holds the names that are left, so a usual record is added just where its name is
        // lacking. If "Gravel" was lost, it comes back with the usual figures.
        for (auto& each : usual.member(list)->elements)
            if (known.insert(each.member(kind)->plain.asText()).second) own->elements.push_back(each);
    }
}

}

void fillGaps(Written& gameData, const Folder& courses, const Folder& notes, WrittenMistakes& mistakes) {
    // Comes first, as it puts in whole groups such as physicsTuningsData, which fillLastGaps
    // counts on.
    followUsual(gameData, usualGameData(), mistakes);
    completeCourses(gameData, courses, notes, mistakes);
    if (Written* tours = gameData.member("h2hConfig")) completeTours(*tours, mistakes);
}
void fillLastGaps(Written& gameData, WrittenMistakes& mistakes) {
    if (Written* tours = gameData.member("h2hConfig"))
        openFirstTour(*tours, mistakes), completeBags(gameData, *tours, mistakes);
    // Needs the group that fillGaps has put in. The usual data is a temporary that lives until the
    // end of this statement, so completeTunings has to copy what it takes.
    completeTunings(*gameData.member("physicsTuningsData"), *usualGameData().member("physicsTuningsData"));
}

}
