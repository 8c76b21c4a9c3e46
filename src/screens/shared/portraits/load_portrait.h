// Shows the picture of a building, a troop, a combiner or any other thing on a sprite:
//
//   <scalingSprite id="picture" mode="fit" width="160" height="160"/>
//   LoadPortraitInto(picture_, PortraitOf(building));
//
// What has no picture but a model is photographed, within the budget of slow loads. All sprites
// that show the same share one texture, which ends with the last of them.
#pragma once

#include <cstdint>

#include "engine/widgets/sprites/ui_scaling_sprite.h"
#include "screens/shared/portraits/portrait.h"

namespace vorn {

// What it has shown goes at once, and what was still on its way is dropped; so an empty portrait
// clears it. Nothing for null.
void LoadPortraitInto(UIScalingSprite* sprite, const Portrait& portrait);

int32_t GetRenderTextureSizeFor(const Widget& widget);  // 128, 256 or 512 pixels

}  // namespace vorn
