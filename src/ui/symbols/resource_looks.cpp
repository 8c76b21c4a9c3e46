/*
 * Finds the icon, portrait and colour of a resource type. Event points take a path of their own:
 * the picture of the points event that is visible now comes first, and the configured one stands
 * in where the event has none. Configured icons and portraits are looked up with the user's query
 * environment, colours in the plain game data. The two functions that show an icon change a sprite
 * directly, while the getters hand out config records and log a warning for event points.
 */
#include "ui/symbols/resource_looks.h"

#include "config/access/config.h"
#include "config/entities/assets.h"
#include "config/entities/query_env.h"
#include "config/operations/live_records.h"
#include "config/operations/resources.h"
#include "content/loading/load_into.h"
#include "engine/templates/element.h"
#include "engine/widgets/sprites/sprite.h"
#include "foundation/collections/lists.h"
#include "foundation/logging/logger.h"
#include "foundation/text/color_text.h"
#include "foundation/text/letter_case.h"
#include "model/events/points_event_config.h"
#include "model/profile/player_env.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"

namespace vorn {
namespace {

using config::ResourceType;

// Without a profile there is no user to ask for, so the query then carries the game data and
// nothing else.
QueryEnv InUsersEyes() {
  return Session::HasProfile() ? GetQueryEnv(User()) : QueryEnv{.data = Data()};
}

const liveconfig::PointsEvent* VisiblePointsEvent() {
  return Online().Context().PointsEvents().GetCurrentVisiblePointsEvent();
}

// A null event gives a null visual, which is passed on to the image getters as it is.
const liveconfig::ResourceVisual* VisualOf(const liveconfig::PointsEvent* event) {
  return event ? event->pointsVisual.get() : nullptr;
}

void ShowConfiguredIcon(Sprite* sprite, ResourceType type) {
  const config::MavelAsset* icon = GetResourceIcon(InUsersEyes(), type);
  PopulateUtil::Activate(sprite, icon ? icon->id : "");
}

void WarnOfEventPoints(std::string_view picture) {
  Logger::WarnCh(LogChannels::UI, "Cannot get EventPoints", picture,
                 "through this method. Do something else.");
}

}  // namespace

// Custom matches neither branch, so the sprite keeps whatever picture it had.
void ShowResourceIcon(Sprite* sprite, ResourceType type) {
  if (type == ResourceType::EventPoints) {
    ShowEventPointsIcon(sprite, VisiblePointsEvent());
  } else if (type != ResourceType::Custom) {
    ShowConfiguredIcon(sprite, type);
  }
}

void ShowEventPointsIcon(Sprite* sprite, const liveconfig::PointsEvent* event) {
  const liveconfig::LiveImage* image = GetIconImage(VisualOf(event));
  // Without a valid image the configured icon for event points is shown. A null sprite takes this
  // way too, so the lines below can rely on having one.
  if (!sprite || !IsValid(image)) return ShowConfiguredIcon(sprite, ResourceType::EventPoints);
  // An earlier call may have hidden the sprite for want of an icon, so it is switched on before
  // the picture loads.
  sprite->Object().SetActive(true);
  LoadUrlOrAssetInto(sprite, image->url, image->sprite);
}

const config::MavelAsset* GetResourceIcon(ResourceType type) {
  if (type == ResourceType::EventPoints) {
    WarnOfEventPoints("icon");
    // The configured icon is the answer only when the event gives no image. Otherwise the result
    // of this lookup by sprite id is returned as it is.
    if (const liveconfig::LiveImage* image = GetIconImage(VisualOf(VisiblePointsEvent()))) {
      return Config::GetSharedOrBaked(
          [&](const GameData& data) { return data.GetMavelAssetById(image->sprite); });
    }
  }
  return GetResourceIcon(InUsersEyes(), type);
}

const config::ScalingSprite* GetResourcePortrait(ResourceType type) {
  if (type == ResourceType::EventPoints) {
    WarnOfEventPoints("portrait");
    if (const liveconfig::LiveImage* image = GetPortraitImage(VisualOf(VisiblePointsEvent()))) {
      return Config::GetSharedOrBaked(
          [&](const GameData& data) { return data.GetScalingSpriteById(image->sprite); });
    }
  }
  return GetResourcePortrait(InUsersEyes(), type);
}

Color GetResourceColor(ResourceType type) {
  const config::ResourceTemplate* resource = GetResourceTemplateByType(Data(), type);
  return resource ? GetColorFromHexString(resource->barColor) : Color();
}

// Compares the text with the names of the enum's members. The type is written after a match is
// found, so a setting that throws leaves it as it was.
void config::ParseSetting(std::string_view text, ResourceType& type) {
  const auto* named = Find(kResourceTypeType.members,
                           [&](const auto& member) { return EqualsIgnoreCase(member.name, text); });
  if (!named) throw Mistake("there is no resource \"" + std::string(text) + '"');
  type = static_cast<ResourceType>(named->value);
}

}  // namespace vorn
