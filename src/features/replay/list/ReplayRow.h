#pragma once
#include "assets/WebImage.h"
#include "engine/interface/Button.h"
#include "engine/interface/Label.h"
#include "features/replay/record/ReplayCatalog.h"
#include "ui/lists/ListViewController.h"

namespace Game {

struct ReplayItem {
    std::shared_ptr<ReplayShotSummary> summary;  // shared with the catalogue: what the rows change is true for all
    bool isSelected = false;
    bool isNew = false;

    const std::string& id() const { return summary->replayId; }
    // Whether nothing is missing, and the ground is as it was.
    bool canBeWatched() const;
};

// A kept shot: the hole's logo, its name, where and when it was played. A tap shows it, one on the logo selects it.
class ReplayRow final : public ListRow<ReplayItem> {
public:
    void onPlay();
    void onSelected();
    void onRename();
    void onFavorite();

    static void describe(auto& f) {
        f("shotNameLabel", &ReplayRow::shotNameLabel), f("gameplayModeLabel", &ReplayRow::gameplayModeLabel);
        f("dateLabel", &ReplayRow::dateLabel), f("newReplayTag", &ReplayRow::newReplayTag);
        f("editButton", &ReplayRow::editButton), f("texts", &ReplayRow::texts);
        f("courseLogo", &ReplayRow::courseLogo), f("favoriteButton", &ReplayRow::favoriteButton);
        f.method("onPlay", &ReplayRow::onPlay), f.method("onSelected", &ReplayRow::onSelected);
        f.method("onRename", &ReplayRow::onRename);
        f.method("onFavorite", &ReplayRow::onFavorite);
    }

private:
    void show(const ReplayItem& item) override;
    class ReplayScreenController& screen() const;

    Ref<Label> shotNameLabel, gameplayModeLabel, dateLabel;
    Ref<Node> texts, newReplayTag, editButton, favoriteButton;
    Ref<WebImage> courseLogo;
};
using ReplayList = ListOf<ReplayRow>;

}
