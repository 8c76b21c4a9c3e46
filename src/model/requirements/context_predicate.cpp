/*
 * Tells whether the client is in the situation that a requirement record describes, such as a
 * dialog, a shop category or a stage of battle. Evaluate first makes sure that the wanted and the
 * live context are of the same kind, then MatchesAsOneOf picks the Matches overload for that kind.
 * Some fields of the wanted context have a value that admits anything, while others are compared
 * outright. A new kind needs both an overload and a place in the list in Evaluate.
 */
#include "model/requirements/context_predicate.h"

#include "config/operations/client_context.h"
#include "foundation/logging/logger.h"
#include "model/context/model_context.h"
#include "model/profile/player_profile.h"
#include "records/config/event.h"

namespace vorn {
namespace {

using config::BooleanOrDontCare;

bool MatchesText(const std::string& wanted, const std::string& live) {
  return wanted.empty() || wanted == live;
}

// The edit mode is compared outright. The building test matters only when a selected building is
// wanted; otherwise it is ignored.
bool Matches(const config::MyCanvasContext& wanted, const config::MyCanvasContext& live) {
  if (wanted.editMode != live.editMode) return false;
  if (wanted.selected != BooleanOrDontCare::DontCare) {
    if (wanted.selected != live.selected) return false;
    if (wanted.selected == BooleanOrDontCare::True && wanted.buildingSelectedTest &&
        !MatchesClientContext(wanted.buildingSelectedTest.get(), live.buildingSelectedTest.get())) {
      return false;
    }
  }
  // Tabs below 1 stand for any tab.
  return wanted.contextTab < 1 || wanted.contextTab == live.contextTab;
}

bool Matches(const config::InBattleContext& wanted, const config::InBattleContext& live) {
  using Stage = config::BattleDirectorStage;
  using Dragging = config::BattleDraggingState;
  return (wanted.inBattleStage == Stage::Any || wanted.inBattleStage == live.inBattleStage) &&
         (wanted.draggingDeploy == Dragging::AnyDraggingState ||
          wanted.draggingDeploy == live.draggingDeploy);
}

bool Matches(const config::InShopContext& wanted, const config::InShopContext& live) {
  // A record without a category matches only a live context that has none either.
  return wanted.inShopCategory() == live.inShopCategory();
}

bool Matches(const config::PreWorldLoadContext& wanted, const config::PreWorldLoadContext& live) {
  return wanted.worldType == live.worldType;
}

bool Matches(const config::DialogTypeContext& wanted, const config::DialogTypeContext& live) {
  return wanted.dialogClass == live.dialogClass && MatchesText(wanted.content, live.content);
}

bool Matches(const config::AllianceMapContext& wanted, const config::AllianceMapContext& live) {
  if (wanted.throneRoomOpen == BooleanOrDontCare::DontCare) return true;
  if (wanted.throneRoomOpen != live.throneRoomOpen) return false;
  // The role counts only when the throne room is wanted open; when it is wanted closed, being
  // closed is enough.
  return wanted.throneRoomOpen != BooleanOrDontCare::True ||
         wanted.throneRoomRole() == live.throneRoomRole();
}

// No field is compared: being on this map is all that is asked.
bool Matches(const config::WarMapContext&, const config::WarMapContext&) {
  return true;
}

bool Matches(const config::WorldMapContext&, const config::WorldMapContext&) {
  return true;
}

bool Matches(const config::CampaignMapContext& wanted, const config::CampaignMapContext& live) {
  return (!wanted.campaign() || wanted.campaign() == live.campaign()) &&
         MatchesText(wanted.currentLevel, live.currentLevel) &&
         MatchesText(wanted.selectedLevel, live.selectedLevel);
}

// The answer of the one kind that both are.
template <class... Kinds>
bool MatchesAsOneOf(const config::ClientContext& wanted, const config::ClientContext& live) {
  bool matches = false;
  // Returns whether the kind was found, which ends the search, and leaves the answer itself in
  // `matches`. Only the wanted side is checked for null, because Evaluate has already made sure
  // that both are of one type.
  const auto tryKind = [&](const auto* wantedKind, const auto* liveKind) {
    if (wantedKind) matches = Matches(*wantedKind, *liveKind);
    return wantedKind != nullptr;
  };
  const bool known = (tryKind(veskel::As<Kinds>(&wanted), veskel::As<Kinds>(&live)) || ...);
  // A kind missing from the list is logged and doesn't match.
  if (!known) Logger::WarnCh(LogChannels::Actions, "Unknown client context", live.Type().name);
  return matches;
}

}  // namespace

bool ContextPredicate::Evaluate(const RequirementContext& context) const {
  const config::ClientContext* wanted = Record().context.get();
  // A context that comes with the question goes before the client's own.
  const config::ClientContext* live =
      context.clientContext ? context.clientContext : context.profile.Context().ClientContext();
  if (!wanted || !live || &wanted->Type() != &live->Type()) return false;
  return MatchesAsOneOf<config::MyCanvasContext, config::InBattleContext, config::InShopContext,
                        config::PreWorldLoadContext, config::DialogTypeContext,
                        config::AllianceMapContext, config::WarMapContext, config::WorldMapContext,
                        config::CampaignMapContext>(*wanted, *live);
}

void ContextPredicate::Watch(PlayerProfile& profile, const std::function<void()>& recheck,
                             RequirementWatch& watch) const {
  // Follows the client's own context; one that was handed over with a question isn't watched.
  watch.subscriptions.push_back(profile.Context().events.clientContextChanged.Subscribe(recheck));
}

}  // namespace vorn
