#pragma once
#include "engine/interface/Graphic.h"
#include "models/GameDataVocabulary.h"

namespace Game {

// What a card of this rarity is painted with: from the upper colour to the lower one, and signs on it.
struct RarityPaint {
    Color upper, lower, sign;
};
RarityPaint paintOf(CardType rarity);

// Shows the rarity without colours: some of four dots are full.
class RarityDots final : public Graphic {
public:
    void show(CardType rarity);

    LayoutSize layoutSize(Element::Axis axis) override;
    void build(QuadList& out) override;
    static void describe(Fields<RarityDots>& f);

private:
    int full = 1;
};

}
