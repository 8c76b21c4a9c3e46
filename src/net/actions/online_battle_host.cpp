/*
 * Turns what a battle reports into server commands. Each override hands its arguments, with the
 * shared OnlineState, to a static function of the matching command, which puts it in the queue.
 * Nothing is kept here between calls.
 */
#include "net/actions/online_battle_host.h"

#include "net/commands/battle/audit_commands.h"
#include "net/commands/battle/campaign_commands.h"
#include "net/commands/battle/payment_commands.h"
#include "net/commands/battle/save_battle_command.h"
#include "net/commands/raids/raid_battle_commands.h"
#include "net/commands/rewards/reward_commands.h"

namespace vorn {

void OnlineBattleHost::RecordOngoingBattleStart(const std::string& battleId,
                                                config::BattleType battleType,
                                                const model::BattleReplayTO& squad) {
  // The command class has this method's own name. Before :: only namespaces, types and templates
  // are looked up, so this reaches the class and doesn't recurse.
  RecordOngoingBattleStart::CreateAndEnqueue(online_, battleId, battleType, squad);
}

void OnlineBattleHost::RecordOngoingBattleInput(const OngoingBattleInput& tick) {
  RecordOngoingBattleInput::CreateAndEnqueue(online_, tick);
}

void OnlineBattleHost::ClaimTutorialGift(const config::TutorialGift& gift) {
  ClaimTutorialGiftCommand::CreateAndEnqueue(online_, gift);
}

void OnlineBattleHost::SaveBattle(TileWorld& world, int32_t castleLevel) {
  SaveBattleCommand::CreateAndEnqueue(online_, world, castleLevel);
}

// The raid command takes no castle level, so that parameter stays unnamed.
void OnlineBattleHost::SaveRaid(TileWorld& world, int32_t) {
  SaveRaidCommand::CreateAndEnqueue(online_, world);
}

void OnlineBattleHost::PayForCampaign(PlayerCampaignNode& node) {
  PayForBattleCommand::EnqueueForCampaign(online_, node);
}

void OnlineBattleHost::SaveCampaign(TileWorld& world, PlayerCampaignNode& node) {
  SaveCampaignCommand::CreateAndEnqueue(online_, node, world);
}

}  // namespace vorn
