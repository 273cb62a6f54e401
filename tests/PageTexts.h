#pragma once
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <string>

#include "engine/interface/Label.h"
#include "ui/views/UIView.h"

namespace Game {

// Finds pages that are fine at first and nearly empty when the player comes back to them.
class PageTexts {
public:
    // Counts the texts on a page, and fails if there are less than half as many as at the first look.
    int look(const std::string& where, const UIView& page) {
        const auto labels = page.node().findAllBelow<Label>();
        const int texts = int(std::ranges::count_if(labels, [](const Label* label) { return !label->isEmpty(); }));
        const int first = atFirst.try_emplace(where, texts).first->second;
        EXPECT_GE(2 * texts, first) << where << " had " << first << " texts, and " << texts << " on coming back";
        return texts;
    }

private:
    std::map<std::string, int> atFirst;
};

}
