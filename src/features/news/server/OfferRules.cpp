/*
 * Turns a comma-separated text of comparisons into rules and checks them against the player of a
 * server call. Both public functions go through the same parser, so a text that passes expectRules
 * can also be parsed later by areMetBy. The whole text is parsed before the first comparison, so a
 * mistake in the last rule throws even when the first rule already fails.
 */
#include "features/news/server/OfferRules.h"

#include <sstream>

#include "features/news/service/FirstDay.h"
#include "features/store/server/Rewards.h"

namespace Game {

namespace {

struct Rule {
    std::int64_t (*of)(const ServerCall& call);
    bool isAbove;  // or below
    std::int64_t border;
};

std::int64_t walletOf(const ServerCall& call, std::int64_t GlobalProgress::*currency) {
    return (*call.player.get<User>().globalProgress).*currency;
}

std::vector<Rule> read(const std::string& text) {
    using Call = ServerCall;
    static const std::map<std::string, std::int64_t (*)(const Call&)> questions{
        {"coins", [](const Call& call) { return walletOf(call, &GlobalProgress::virtualCoins); }},
        {"gems", [](const Call& call) { return walletOf(call, &GlobalProgress::premium); }},
        {"tour", [](const Call& call) { return std::int64_t(highestTourOf(call)); }},
        {"days",
         [](const Call& call) { return std::int64_t(daysSinceJoining(call.player.get<User>(), call.server.now())); }},
    };
    std::vector<Rule> rules;
    std::istringstream parts(text);
    // An empty text gives no parts and so no rules, which areMetBy counts as met. A comma at the
    // very end adds nothing, but an empty part between two commas is refused below.
    for (std::string part; std::getline(parts, part, ',');) {
        std::istringstream words(part);
        std::string name, sign, more;
        std::int64_t border = 0;
        words >> name >> sign >> border;
        const auto found = questions.find(name);
        // Reading `more` succeeds only if something is left over, so "tour > 2 3" and "tour > 2x"
        // are refused. The spaces are needed: "tour>2" is read as one name, with no sign or border
        // after it. A border too large for 64 bits fails as well.
        if (!words || words >> more || found == questions.end() || (sign != "<" && sign != ">"))
            throw std::runtime_error("eligibilityRules: expected rules such as \"tour > 2, gems < 50\"");
        rules.push_back({found->second, sign == ">", border});
    }
    return rules;
}

}

bool areMetBy(const std::string& eligibilityRules, const ServerCall& call) {
    return std::ranges::all_of(read(eligibilityRules), [&](const Rule& rule) {
        const std::int64_t value = rule.of(call);
        // Both comparisons are strict: "tour > 2" fails at 2 and holds from 3.
        return rule.isAbove ? value > rule.border : value < rule.border;
    });
}

void expectRules(const std::string& eligibilityRules) { (void)read(eligibilityRules); }

}
