/*
 * Fills one chat cell from a notification and answers the taps on it. Populate keeps the line,
 * because the tap handlers read it again later, and writes sender, time, text, emblem and offer.
 * ListOffers decides which of the line's actions count; both the display and the button go through
 * it, so what runs has passed the same filter as what is shown.
 */
#include "screens/together/chat/chat_message_item.h"

#include <utility>
#include <vector>

#include "engine/scene/scene_object_utils.h"
#include "engine/templates/object_template.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "model/alliance/alliance.h"
#include "model/chat/chats_manager.h"
#include "model/context/analytics.h"
#include "model/profile/player_name.h"
#include "records/config/action.h"
#include "screens/player/emblems/emblem_symbol.h"
#include "screens/together/chat/chat_message_context_overlay.h"
#include "screens/together/raids/raid_messages.h"
#include "session/session.h"
#include "ui/buttons/button_symbol.h"

namespace vorn {

using SceneObjectUtils::SetActiveIfExists;

namespace {

// Gives null for any other kind of action, and the callers use that as their test for a battle.
const config::ShowReplayAction* AsReplay(const veskel::Box<config::BaseAction>& action) {
  return dynamic_cast<const config::ShowReplayAction*>(action.get());
}

// What another player's client has put there could open any page or start a recording. So of that
// only battles are shown.
StoredActions ListOffers(const ChatNotification& line) {
  StoredActions offers;
  for (const auto& action : line.Actions()) {
    const config::ShowReplayAction* replay = AsReplay(action);
    if (replay) {
      config::ShowReplayAction& shown =
          static_cast<config::ShowReplayAction&>(*offers.emplace_back(*replay));
      // Changed on the copy in the list, so the line's own action keeps its value. It applies to
      // each replay, also on a line that has no sender.
      shown.recordScreen = false;
    } else if (line.Payload().senderClide.empty()) {
      // Other actions pass only on a line without a senderClide. A line under the player's own
      // clide is filtered like anybody's.
      offers.push_back(action);
    }
  }
  return offers;
}

// The game itself speaks for the alliance.
std::string GetSpeaker(const model::ChatTO& said) {
  const Alliance* alliance = User().GetAlliance();
  // Both must be empty. If one of them is there, or the player has no alliance, the name goes
  // through ShownName instead.
  const bool isGame = said.senderName.empty() && said.senderClide.empty();
  return isGame && alliance ? alliance->Name() : ShownName(said.senderName);
}

}  // namespace

void ChatMessageItem::Populate(std::shared_ptr<const ChatNotification> line) {
  line_ = std::move(line);
  const model::ChatTO& said = line_->Payload();
  senderLbl_->SetText(GetSpeaker(said));
  senderLbl_->SetColor(said.senderClide == User().clide ? ownColour_ : othersColour_);
  timeLbl_->SetText(line_->GetTimeAgo());
  messageLbl_->SetMarkup(line_->CanUseBbCode());
  messageLbl_->SetText(TranslateRaidDamage(line_->GetWords()));
  ShowEmblem();

  const StoredActions offers = ListOffers(*line_);
  SetActiveIfExists(offer_, !offers.empty());
  // The first offer alone decides the caption, although the button runs them all. AsReplay gives
  // null if that offer is no battle, and ShowReplay copes with it.
  if (!offers.empty() && ctaButton_) ShowReplay(AsReplay(offers.front()));
}

void ChatMessageItem::ShowEmblem() {
  const model::ChatTO& said = line_->Payload();
  const Alliance* alliance = User().GetAlliance();
  // A flag on the line goes before the alliance's emblem. With neither, the emblem is switched
  // off, and Setup still runs with a null flag.
  const bool isOfAlliance = !said.flag && alliance && said.scope == ChatScope::Alliance;
  emblem_->Object().SetActive(said.flag || isOfAlliance);
  if (isOfAlliance) {
    emblem_->Setup(*alliance);
  } else {
    emblem_->Setup(said.flag.get(), said.senderClide);
  }
}

void ChatMessageItem::ShowReplay(const config::ShowReplayAction* replay) {
  ctaButton_->SetText(replay ? Lang::Tran("chat-showreplay", "Show Replay")
                             : Lang::Tran("chat-show", "Show"));
  SetActiveIfExists(replayInfo_, replay && !replay->opponentName.empty());
  // Without a battle only the caption counts, and the details have just been hidden above.
  if (!replay) return;

  // From 1 upwards the node's number stands in for the name: 7 gives "Base 7" with the fallback
  // text, 0 gives opponentName.
  const std::string opponent =
      replay->warNode < 1
          ? replay->opponentName
          : Lang::Tran("ReplayBase", {{"node", std::to_string(replay->warNode)}}, "Base [node]");
  replayLbl_->SetText((replay->sharedByDefender ? Lang::Tran("ReplayDefenceVs", "Defence vs.")
                                                : Lang::Tran("ReplayAttackVs", "Attack vs.")) +
                      " " + opponent);
  // Turns the result to the side of whoever shares it. If the attacker won, a sharing defender
  // gets true != true, so he lost; a sharing attacker gets true != false, so he won.
  const bool won = replay->attackerWon != replay->sharedByDefender;
  // A defeat in the AllianceEvent scope is not put into words; a victory is, in every scope.
  const bool saysSo = won || line_->Payload().scope != ChatScope::AllianceEvent;
  resultLbl_->SetText(saysSo ? Lang::Tran(won ? "replay-won" : "replay-lost", "RESULT") : "");
  resultLbl_->SetColor(won ? victoryColour_ : defeatColour_);
}

// ---- Taps ----

void ChatMessageItem::LineClicked() {
  const std::string& sender = line_->Payload().senderClide;
  if (sender.empty() || sender == User().clide) return;
  ChatMessageContextOverlay::Show(contextOverlayPrefab_, *this, sender, line_);
}

void ChatMessageItem::CtaClicked() {
  // Filtered again from the line, as Populate keeps no list of its offers.
  const StoredActions offers = ListOffers(*line_);
  for (const auto& offer : offers) {
    if (AsReplay(offer)) TrackEvent(Online().Context(), "replay.shareview");
  }
  Session::Instance().Actions().Run(offers);
}

void ChatMessageItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("emblem", emblem_);
  settings.Require("senderLbl", senderLbl_);
  settings.Require("timeLbl", timeLbl_);
  settings.Require("messageLbl", messageLbl_);
  settings.Add("ownColour", ownColour_);
  settings.Add("othersColour", othersColour_);
  settings.Add("offer", offer_);
  // A template that binds this button needs replayLbl and resultLbl as well, since ShowReplay
  // writes to both without testing them.
  settings.Add("ctaButton", ctaButton_);
  settings.Add("replayInfo", replayInfo_);
  settings.Add("replayLbl", replayLbl_);
  settings.Add("resultLbl", resultLbl_);
  settings.Add("victoryColour", victoryColour_);
  settings.Add("defeatColour", defeatColour_);
  settings.Require("contextOverlayPrefab", contextOverlayPrefab_);
  settings.Action("LineClicked", this, &ChatMessageItem::LineClicked);
  settings.Action("CtaClicked", this, &ChatMessageItem::CtaClicked);
}

REGISTER_COMPONENT(ChatMessageItem);

}  // namespace vorn
