/*
 * Works out what a building has produced since its last harvest and lets a tap collect it. No
 * running amount is kept: it follows from the elapsed time, the rate, the bonus and the cap
 * whenever it is asked for. A tap that passes CanHarvest goes to the home actions, while Harvest
 * restarts the count and tells the listeners. The last harvest time is saved in the layout as Unix
 * milliseconds.
 */
#include "sim/world/buildings/stores/resource_harvest_entity.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <limits>

#include "config/game_data.h"
#include "foundation/math/rounding.h"
#include "model/context/model_context.h"
#include "model/profile/player_perks.h"
#include "model/profile/user_profile.h"
#include "sim/host/home_actions.h"
#include "sim/host/world_host.h"
#include "sim/world/entity/entity_owner.h"
#include "sim/world/entity/entity_status.h"
#include "sim/world/world_player_info.h"

namespace vorn {
namespace {

constexpr double kMinSecondsBetweenHarvests = 70;

}  // namespace

config::ResourceType ResourceHarvestEntity::ResourceType() const {
  return Entity().TemplateAsBuilding()->productionResource;
}

float ResourceHarvestEntity::ResourcePerSecond() const {
  return Entity().TemplateAsBuilding()->productionResourcePerSec;
}

int32_t ResourceHarvestEntity::ResourceCap() const {
  return Entity().TemplateAsBuilding()->productionResourceCap;
}

bool ResourceHarvestEntity::HasProducedEnoughForHarvesting() const {
  // Both limits must be passed: at 0.01 per second, 70 seconds make only 0.7, so a tap has to wait
  // for more than 100. The bonus isn't counted here.
  const double seconds = std::chrono::duration<double>(World().Now() - lastHarvestTime_).count();
  return !Status().Busy() && seconds > kMinSecondsBetweenHarvests &&
         seconds * double{ResourcePerSecond()} > 1;
}

bool ResourceHarvestEntity::ResourceCapReached() const {
  return RoomInStores() <= 0;
}

int32_t ResourceHarvestEntity::RoomInStores() const {
  constexpr int32_t kAny = std::numeric_limits<int32_t>::max();
  const PlayerProfile* profile = Owner().PlayerInfo().profile;
  // A missing profile counts as having no cap, so the last line reads `profile` only when there is
  // one. The room can be negative when the stores hold more than their cap, which is why
  // ResourceCapReached tests for <= 0.
  const int32_t cap = profile ? profile->resources.GetCap(ResourceType()) : StoredResources::kNoCap;
  return cap == StoredResources::kNoCap ? kAny : cap - profile->resources.Get(ResourceType());
}

int32_t ResourceHarvestEntity::GetResourceAmountForTime(DateTime time, bool showLogging) const {
  const auto seconds = std::chrono::duration_cast<std::chrono::seconds>(time - lastHarvestTime_);
  // The first harvest counts from 1970, which is more than fits a whole number: cap, then narrow.
  const float produced = std::floor(static_cast<float>(seconds.count()) * ResourcePerSecond());
  // Base and bonus are rounded down separately: 10.9 produced with a share of 0.25 gives 10 + 2 =
  // 12, not 13. The cap applies to the sum, so the bonus can't lift a harvest above it.
  const float bonus = std::floor(produced * BonusShare());
  const double total = double{produced} + double{bonus};
  const int32_t amount = std::min(TruncateToInt(total), ResourceCap());
  if (showLogging) {
    World().Trace("Gathering Resources", seconds.count(), "seconds ->", total, "bonus =", bonus,
                  "after cap =", amount);
  }
  return amount;
}

TimeSpan ResourceHarvestEntity::GetTimeFor(int32_t amount) const {
  if (amount <= 0) return {};
  // The bonus raises the rate here, and the time is rounded up to whole seconds: 12 units at 0.5
  // per second with a share of 0.25 take 12 / 0.625 = 19.2, so 20 seconds.
  const double perSecond = double{ResourcePerSecond()} * (1 + double{BonusShare()});
  return std::chrono::seconds(TruncateToInt(std::ceil(amount / perSecond)));
}

// It goes for any resource, not only for gold.
float ResourceHarvestEntity::BonusShare() const {
  const ModelContext& context = World().Host().Context();
  // The perks are those of the host's user, whoever owns the building. Without a user, or with the
  // feature off for this device, the share is 0.
  if (!context.user || !context.device.resolve(World().Data().Features().goldHarvestBonusPerk))
    return 0;
  return context.user->Perks().GetModifierValue(config::PerkModifierType::HarvestGoldBonus);
}

void ResourceHarvestEntity::Harvest(DateTime time, int32_t amount) {
  // Set before the event, so that listeners who ask for the amount again see the new count.
  lastHarvestTime_ = time;
  onHarvest.Raise(*this, amount);
}

bool ResourceHarvestEntity::PressedOnCanvasView() {
  if (!CanHarvest()) return false;
  World().Host().Home().HarvestResource(*this);
  return true;
}

void ResourceHarvestEntity::PopulateFromLayoutTO(const config::LayoutEntity& to) {
  if (to.building) lastHarvestTime_ = UnixMsToDateTime(to.building->lastHarvestTime);
}

void ResourceHarvestEntity::PopulateToLayoutTO(config::LayoutEntity& to) const {
  to.building.Ensure().lastHarvestTime = DateTimeToUnixMs(lastHarvestTime_);
}

}  // namespace vorn
