// The developers' entries that look at the scene, or change it until the next travel.
#pragma once

#include <array>
#include <string_view>

#include "view/world/world_view.h"

namespace vorn {

void LogHierarchy();
void LogTextures(const WorldView& view);  // of the entities, each once
void DestroyShadows();
void ToggleRocks(const WorldView& view);
void CheckBatching(const WorldView& view);  // what is left of the scenery's static models
void ForceBatching(const WorldView& view);
void ToggleInterface();  // all but the developers' own tools

// Effects over the base, to find one that a device can't stand.
inline constexpr std::array<std::string_view, 10> kCanvasEffects{
    "watersplash",  "watersplash1", "watersplash2", "watersplash3", "smokePillar",
    "smokePillar1", "smokePillar2", "cloudShadow",  "highCloud",    "flareParticle"};
void StartCanvasEffect(const WorldView& view, std::string_view effect);

}  // namespace vorn
