/*
 * Declares the reports that a placement sends as it loads, shows, is clicked, gives a reward and
 * closes.
 */
#pragma once
#include "features/ads/film/Placement.h"

namespace Kx::Ads::EventReport {

void StartLoad(const Placement& placement);
void LoadSuccess(const Placement& placement);
void LoadFailure(const Placement& placement, const std::string& message);
void Show(const Placement& placement);
void ShowFailure(const Placement& placement, const std::string& message);
void Click(const Placement& placement);
void Dismiss(const Placement& placement);
void Reward(const Placement& placement);

}
