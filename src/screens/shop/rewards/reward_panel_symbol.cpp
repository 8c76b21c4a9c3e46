#include "screens/shop/rewards/reward_panel_symbol.h"

#include "config/game_data.h"
#include "engine/templates/component_class.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/number_text.h"
#include "records/config/reward.h"
#include "records/config/ui.h"
#include "screens/army/power_cores/power_core_2d.h"
#include "screens/shared/portraits/load_portrait.h"
#include "session/session.h"
#include "ui/labels/populate_util.h"
#include "ui/tooltips/tooltip_anchor.h"

namespace vorn {
namespace {

// A portrait may name its image by url, by sprite or by model; one of them is enough.
bool IsEmpty(const Portrait& portrait) {
  return portrait.url.empty() && portrait.spriteId.empty() && !portrait.model;
}

Portrait PictureOf(const config::BaseReward* reward, const RewardDetailObject& details) {
  const Portrait own = PortraitOf(reward, details);
  // The general chest icon steps in only for a chest reward that has no picture of its own.
  const bool isPlainChest = IsEmpty(own) && veskel::As<config::ChestReward>(reward);
  return isPlainChest ? PortraitOf(Data().UIConfig().chestIcon()) : own;
}

}  // namespace

std::string QuantityText(int64_t quantity) {
  // Zero and negative counts give an empty text too.
  if (quantity < 2) return {};
  return Lang::Tran("x-number", {{"Number", AddCommasToNumber(quantity)}}, "x [Number]");
}

void RewardPanelSymbol::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("picture", picture_);
  settings.Require("powerCore", powerCore_);
  settings.Require("withoutPicture", withoutPicture_);
  settings.Add("nameLabel", nameLabel_);
  settings.Add("quantityLabel", quantityLabel_);
  settings.Add("explanation", explanation_);
}

RewardDetailObject RewardPanelSymbol::Setup(const config::BaseReward* reward, int32_t count) {
  RewardDetailObject details =
      RewardDetailsFactory::Create(User(), reward, {.count = count}).value_or(RewardDetailObject());
  PopulateUtil::Populate(nameLabel_, details.name);
  PopulateUtil::Activate(quantityLabel_, QuantityText(details.quantity));
  if (explanation_) explanation_->Set(details.name, details.description);

  const auto* cores = veskel::As<config::PowerCoreReward>(reward);
  powerCore_->Object().SetActive(cores != nullptr);
  if (cores) powerCore_->SetUpFromPowerCore(cores->powerCoreTemplate());

  // A power core gets an empty portrait, not a skipped load, so the tile doesn't keep the picture
  // of an earlier reward.
  const Portrait picture = cores ? Portrait() : PictureOf(reward, details);
  LoadPortraitInto(picture_, picture);
  // The portrait of a power core is empty as well, hence the extra test.
  withoutPicture_->SetActive(!cores && IsEmpty(picture));
  return details;
}

REGISTER_COMPONENT(RewardPanelSymbol);

}  // namespace vorn
