// The pictures and the colour of a type of resource, as the user sees them now. Event points look
// as the points event says that is visible. All of these need a session.
#pragma once

#include <string_view>

#include "foundation/math/color.h"
#include "records/config/enums.h"
#include "records/forward.h"

namespace vorn {

class Sprite;

// Hides it for a type without an icon, and leaves it alone for Custom. The sprite may be null.
void ShowResourceIcon(Sprite* sprite, config::ResourceType type);
// That of the points of this event, which may be null, or else the usual one.
void ShowEventPointsIcon(Sprite* sprite, const liveconfig::PointsEvent* event);

// Null for none. An event's picture on the web is no asset: ShowResourceIcon alone can show it.
const config::MavelAsset* GetResourceIcon(config::ResourceType type);
const config::ScalingSprite* GetResourcePortrait(config::ResourceType type);
Color GetResourceColor(config::ResourceType type);  // transparent for none

namespace config {
// In templates a type goes by its name, in small letters or not: resource="gold".
void ParseSetting(std::string_view text, ResourceType& type);
}  // namespace config

}  // namespace vorn
