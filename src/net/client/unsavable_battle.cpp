#include "net/client/unsavable_battle.h"

#include "config/settings/device_settings.h"
#include "net/client/refusal.h"

namespace vorn {
namespace {

// A campaign's has no id. There is one at a time in each group.
template <class Battle>
const std::string& NameOf(const Battle& battle) {
  return battle.campaignGroupId.empty() ? battle.battleId : battle.campaignGroupId;
}

const model::BattleResultTO* ResultIn(const commands::VornServiceReq& step) {
  if (step.reqSaveBattle) return step.reqSaveBattle->battleResult.get();
  if (step.saveCampaignBattle) return step.saveCampaignBattle->battleLog.get();
  return step.saveRaid ? step.saveRaid->battleResult.get() : nullptr;
}

}  // namespace

void NoteUnsavableBattle(DeviceSettings& settings, const commands::VornServiceReq& step,
                         commands::RespStatus why) {
  const model::BattleResultTO* result = ResultIn(step);
  if (!result) return;
  const std::string& name = NameOf(*result);
  const bool mayGoOn = SaysWhy(why) && settings.unseenBattle.Get() != name;
  (mayGoOn ? settings.unseenBattle : settings.unsavableBattle).Set(name);
  settings.Save();
}

bool IsUnsavable(const DeviceSettings& settings, const commands::PlayerToAttackTO& battle) {
  const std::string& name = NameOf(battle);
  return !name.empty() && name == settings.unsavableBattle.Get();
}

}  // namespace vorn
