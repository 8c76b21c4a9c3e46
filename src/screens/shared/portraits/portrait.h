// What stands for a thing of the game in the interface: the picture that the config names for it,
// or else its model. To show one, see load_portrait.h and qv_ui_camera_widget.h.
#pragma once

#include <string>
#include <string_view>

#include "records/box.h"
#include "records/config/values.h"
#include "records/forward.h"

namespace vorn {

struct RewardDetailObject;

// How a model is turned and how much of it shows; ui/shared/portraits/stage says what each looks
// like.
enum class Shot { kBuilding, kFigure, kBust, kItem };

struct ModelPortrait {
  explicit operator bool() const { return !modelId.empty(); }

  std::string modelId = {};
  Shot shot = Shot::kFigure;
  float zoom = 1;                                      // at 1 it fills the picture; 0 counts as 1
  const config::BuildingTemplate* building = nullptr;  // whose level the model is to show
  const config::PowerCoreTemplate* core = nullptr;     // whose colours and emblem
  const config::FactionConfig* faction = nullptr;      // whose shuttle; null for the user's
};

// The first of the three that it has is shown.
struct Portrait {
  explicit operator bool() const { return !url.empty() || !spriteId.empty() || model; }

  std::string url = {};
  std::string spriteId = {};
  ModelPortrait model = {};

  veskel::Box<config::Bounds> bounds = {};  // what of the first two must stay in view
};

// ---- Each is empty for null ----

Portrait PortraitOf(const config::MavelAsset* sprite);
Portrait PortraitOf(const config::ScalingSprite* picture);
Portrait PortraitOf(const liveconfig::LiveImage* image);

// As the faction builds it, or else the user's. One that provides shuttles shows the first of them.
Portrait PortraitOf(const config::BuildingTemplate* building,
                    const config::FactionConfig* faction = nullptr);

// Head and shoulders.
Portrait PortraitOf(const config::TroopTemplate* troop);
Portrait PortraitOf(const config::TroopUpgradePath* line);
Portrait PortraitOf(const config::TroopIdentityTemplate* identity);
Portrait PortraitOf(const config::CombinerIdentity* combiner);

Portrait PortraitOf(const config::PowerCoreTemplate* core);
Portrait PortraitOf(const config::BaseReward* reward, const RewardDetailObject& details);

// Its icon, or else what it asks for, or the building that it leads to.
Portrait PortraitOf(const config::QuestTemplate* quest);

Portrait PortraitOf(const config::CampaignGroup* campaign);  // as the user's faction sees it

// An avatar is a troop's or a combiner's identity, or a record of its own.
bool HasAvatar(std::string_view avatarId);
Portrait PortraitOfAvatar(std::string_view avatarId);

// ---- The whole model, whatever pictures there are ----

// A building without a model shows its first shuttle.
ModelPortrait ModelOf(const config::BuildingTemplate* building,
                      const config::FactionConfig* faction = nullptr);
ModelPortrait ModelOf(const config::TroopTemplate* troop);
ModelPortrait ModelOf(const config::CombinerIdentity* combiner);
ModelPortrait ModelOf(const config::PowerCoreTemplate* core);

}  // namespace vorn
