#include "Visit.h"

// Each walk that pictures are taken of: whoever moves a button or renames a screen on its way hears of it here.
// ./test 'Visits*/store' walks one of them.
namespace {

std::vector<std::string> allVisits() {
    std::vector<std::string> names;
    for (auto& file : std::filesystem::directory_iterator("tools/render/visits")) names.push_back(file.path().stem());
    std::ranges::sort(names);
    return names;
}

struct Visits : testing::TestWithParam<std::string> {};

}

TEST_P(Visits, ReachTheirEnd) { Game::Visit("tools/render/visits/" + GetParam() + ".txt", "en").walk(); }

INSTANTIATE_TEST_SUITE_P(All, Visits, testing::ValuesIn(allVisits()), [](const auto& info) {
    std::string name = info.param;
    std::erase(name, '-');
    return name;
});
