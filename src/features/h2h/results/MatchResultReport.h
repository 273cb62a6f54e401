#pragma once
#include "features/h2h/results/MatchGains.h"

namespace Game {

// Reports the result to analytics, once for each match whose end somebody has seen. It fetches the opponent's division.
void tellMatchResult(const H2HMatchSession& session, const MatchGains& gains);
// Tells analytics that the match has brought a bag.
void tellAwardedBag(const H2HMatchSession& session, BagType type);

}
