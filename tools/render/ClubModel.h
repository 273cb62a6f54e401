#pragma once
#include "engine/picture/Image.h"
#include "models/GameDataVocabulary.h"

// A golf club as a small picture: its head shows the type, and its metal how rare it is. The head is large and the
// shaft short, so that both can be told at the size of a card.
namespace ClubModel {

constexpr int side = 320;  // pixels

engine::Image paint(Game::ClubType type, Game::CardType rarity);

}
