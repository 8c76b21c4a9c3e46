/*
 * Creates the stage object that fits a contest type and a stage type. ChooseStageClass picks an
 * instantiation of MakeStage, one function for each class, and CreateContestStage calls it
 * straight away with its own arguments. The choice uses just the type field of the stage, while
 * the object receives the whole stage record by reference.
 */
#include "model/contests/contest_handlers_mapping.h"

#include "model/contests/elite_mode_stages.h"
#include "model/contests/kingdom_league_stages.h"
#include "model/contests/personal_tournament_stages.h"
#include "model/contests/war_stages.h"

namespace vorn {
namespace {

// Has the same signature as CreateContestStage, because StageMaker is taken from that function. If
// the parameters of one change, the other must follow, or the returns below no longer convert.
template <class Stage>
std::unique_ptr<ContestStageBase> MakeStage(UserContests& contests, config::ContestType type,
                                            const config::ContestTemplate* contest,
                                            const config::ContestStage& stage) {
  return std::make_unique<Stage>(contests, type, contest, stage);
}

using StageMaker = decltype(&CreateContestStage);

StageMaker ChooseStageClass(config::ContestType type, config::ContestStageType stage) {
  using enum config::ContestStageType;
  // Within a family, a stage type without a branch falls through to the None class: a
  // PersonalTournament in ContestStageWaiting becomes a PersonalTournamentNone.
  switch (type) {
    case config::ContestType::War:
      if (stage == ContestStageWaiting) return MakeStage<WarStageWaiting>;
      if (stage == ContestStagePre) return MakeStage<WarStagePre>;
      if (stage == ContestStageInProgress) return MakeStage<WarStageInProgress>;
      if (stage == ContestStagePost) return MakeStage<WarStagePost>;
      if (stage == ContestStageFinished) return MakeStage<WarStageFinished>;
      return MakeStage<WarStageNone>;
    case config::ContestType::PersonalTournament:
      if (stage == ContestStageInProgress) return MakeStage<PersonalTournamentInProgress>;
      if (stage == ContestStagePost) return MakeStage<PersonalTournamentPost>;
      return MakeStage<PersonalTournamentNone>;
    case config::ContestType::KingdomLeague:
      if (stage == ContestStageWaiting) return MakeStage<KingdomLeagueWaiting>;
      if (stage == ContestStageInProgress) return MakeStage<KingdomLeagueInProgress>;
      if (stage == ContestStagePost) return MakeStage<KingdomLeaguePost>;
      return MakeStage<KingdomLeagueNone>;
    case config::ContestType::EliteMode:
      if (stage == ContestStageInProgress) return MakeStage<EliteModeInProgress>;
      if (stage == ContestStagePost) return MakeStage<EliteModePost>;
      return MakeStage<EliteModeNone>;
    default:
      // Contest types without a family here get the base class itself, whose defaults refuse to
      // start a contest and do nothing on entering a stage.
      return MakeStage<ContestStageBase>;
  }
}

}  // namespace

std::unique_ptr<ContestStageBase> CreateContestStage(UserContests& contests,
                                                     config::ContestType type,
                                                     const config::ContestTemplate* contest,
                                                     const config::ContestStage& stage) {
  return ChooseStageClass(type, stage.type)(contests, type, contest, stage);
}

}  // namespace vorn
