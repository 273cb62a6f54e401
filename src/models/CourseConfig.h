#pragma once
#include "models/GameDataVocabulary.h"

namespace Game {

struct CourseConfigItem {
    struct HoleInfo {
        int hole = 0, par = 0;
        static void describe(auto& f) { f("hole", &HoleInfo::hole), f("par", &HoleInfo::par); }
    };
    struct MetaData {
        std::string name;
        static void describe(Fields<MetaData>& f);
    };
    std::string id, asset, abbr;  // `asset` is what is loaded to play the course; `abbr` is its name in narrow rows
    std::vector<HoleInfo> holeInfos;
    Instant dateAdded{};
    MetaData metadata;

    const std::string& getName() const { return metadata.name; }
    const HoleInfo* getHoleInfo(int hole) const;
    static void describe(Fields<CourseConfigItem>& f);
};

// A tour of head-to-head matches.
struct H2HConfigItem {
    struct MetaData {
        std::string name, region, color1, color2;
        static void describe(Fields<MetaData>& f);
    };
    struct MatchConfig {
        struct CourseDefn {
            CourseName course;
            int hole = 0;
            TeeType tee{};
            PinType pin{};
            int windMin = 0, windMax = 0;
            std::shared_ptr<CourseConfigItem> configItem;  // set when the game data arrives; none for an unknown course
            static void describe(auto& f) {
                f("course", &CourseDefn::course), f("hole", &CourseDefn::hole), f("tee", &CourseDefn::tee),
                    f("pin", &CourseDefn::pin);
                f("windMin", &CourseDefn::windMin), f("windMax", &CourseDefn::windMax);
            }
        };
        std::string id;
        int needleSpeed = 0;
        DisplayTeeType displayTeeType{};
        std::vector<CourseDefn> regulationCourseInfo, tieBreakerCourseInfo;
        int displayWindMin = 0, displayWindMax = 0;
        std::optional<Empty> metadata;
        static void describe(Fields<MatchConfig>& f);
    };
    int tour = 0, maxTrophies = 0;
    std::string matchConfigId;
    int trophiesRequiredToUnlock = 0, coinCost = 0, sponsorshipCost = 0, friendChallengeCoinCost = 0,
        trophiesEarned = 0, trophiesLost = 0;
    MatchConfig matchConfig;
    bool friendChallengeEnabled = false;
    MetaData metadata;

    const std::string& getName() const { return metadata.name; }
    const std::string& getRegion() const { return metadata.region; }
    Color getColor1() const;  // white if the text is no colour
    Color getColor2() const;
    int getPurse(bool isFriendMatch) const { return 2 * (isFriendMatch ? friendChallengeCoinCost : coinCost); }
    static void describe(Fields<H2HConfigItem>& f);
};

// Reads "#rrggbb", "#rrggbbaa", "#rgb" or a common colour name.
std::optional<Color> readHtmlColor(std::string_view text);

// A hole of a match, with the tee and pin that are played there.
struct CourseHoleInfo {
    std::string courseId;
    int hole = 0;
    TeeType tee{};
    PinType pin{};
    int par = 0;
    std::string asset;  // the course's content
    bool isTieBreakerHole = false;

    friend bool operator==(const CourseHoleInfo&, const CourseHoleInfo&) = default;
    std::string toString() const {  // for logs; tee and pin count from 1 there
        return "[" + courseId + "-h" + std::to_string(hole) + "-t" + std::to_string(int(tee) + 1) + "-pin" +
               std::to_string(int(pin) + 1) + "-par" + std::to_string(par) + "]";
    }
};

}
