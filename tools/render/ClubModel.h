#pragma once
#include "engine/picture/Image.h"
#include "models/GameDataVocabulary.h"

// A golf club as a small picture: one knows its type by its head, and how rare it is by its metal. The head is large and
// the shaft short, so that both can be told at the size of a card.
namespace ClubModel {

constexpr int side = 320;  // pixels

engine::Image paint(Game::ClubType type, Game::CardType rarity);

}
