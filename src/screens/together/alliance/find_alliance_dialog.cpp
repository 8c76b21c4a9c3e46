/*
 * Finds alliances and lists them, either as the server recommends or by a name the player types.
 * Both tabs hand their results to a FoundAlliances, which shows a list, a loading sign or the
 * reason why there is nothing, and opens an alliance's profile on a tap. A search asks on the
 * player's own side first and, if that gives nothing, once more on all sides, merely to tell him
 * where such an alliance is. Recommendations are requested when their tab becomes active.
 */
#include "screens/together/alliance/find_alliance_dialog.h"

#include <algorithm>
#include <functional>
#include <utility>

#include "config/game_data.h"
#include "engine/templates/settings.h"
#include "engine/widgets/controls/text_input.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/markup.h"
#include "model/alliance/alliance_info.h"
#include "model/profile/perks_collection.h"
#include "model/profile/player_faction.h"
#include "model/profile/user_profile.h"
#include "net/client/refusal.h"
#include "net/commands/alliance/joining_commands.h"
#include "records/config/ui.h"
#include "screens/player/emblems/emblem_symbol.h"
#include "screens/together/alliance/alliance_profile_dialog.h"
#include "screens/together/alliance/alliance_type_symbol.h"
#include "session/session.h"
#include "system/text/char_utils.h"
#include "ui/buttons/button_symbol.h"
#include "ui/dialogs/offline_utils.h"
#include "ui/labels/populate_util.h"
#include "ui/symbols/faction_specific_component.h"
#include "ui/symbols/resource_amount_symbol.h"
#include "ui/tables/generic_selector_grid.h"
#include "ui/tabs/qv_tabbed_ui.h"

namespace vorn {
namespace {

std::string AllianceTypeName(AllianceType type) {
  switch (type) {
    case AllianceType::Open:
      return Lang::Tran("alliance-type-open", "TYPE: OPEN");
    case AllianceType::Closed:
      return Lang::Tran("alliance-type-close", "TYPE: CLOSE");
    case AllianceType::ByRequest:
      return Lang::Tran("alliance-type-request", "TYPE: BY REQUEST");
  }
  // Reached by a value that matches no case; the type's text is then empty.
  return {};
}

// An unknown faction of the alliance leaves its name blank in the sentence. The player's own must
// be known, hence the reference, and ShowReply checks for it.
std::string TellWhereItIs(const model::AllianceTO& alliance, const config::FactionConfig& own) {
  const config::FactionConfig* theirs = Data().GetFactionConfigById(alliance.faction);
  return Lang::Tran("search-alliance-other-side",
                    {{"alliance", AsQuoted(alliance.name)},
                     {"otherFaction", theirs ? Lang::Tran(theirs->name) : ""},
                     {"myFaction", Lang::Tran(own.name)}},
                    "[alliance] belongs to the [otherFaction], and you to the [myFaction]");
}

std::string WhyNoAnswer() {
  return Lang::Tran("alliance-find-offline", "No connection. Please try again.");
}

}  // namespace

// ---- AllianceRecommendedItem ----

void AllianceRecommendedItem::Set(const model::AllianceTO& alliance) {
  // With an unknown faction the item keeps whatever visuals it had.
  if (const auto* faction = Data().GetFactionConfigById(alliance.faction)) {
    SetUpFactionVisuals(Object(), faction);
  }
  emblem_->Setup(alliance);
  allianceNameLabel_->SetText(alliance.name);
  verifiedIcon_->SetActive(alliance.verification != model::VerificationType::NotVerified);
  allianceType_->Set(alliance.type, AllianceTypeName(alliance.type));
  honour_->Set(config::ResourceType::Honour, alliance.honor);
  // The globals give the base and the alliance's perks add to it: with a base of 20 and perks
  // worth 5, 12 members read as 12/25.
  const uint32_t total = PerksCollection(Data(), alliance.perkIds)
                             .GetAddedValue(config::PerkModifierType::AllianceMemberCapAdd,
                                            Data().Globals().allianceMaxMembers);
  membersCountLabel_->SetText(Lang::Tran(
      "alliance-members-count-total-short",
      {{"count", std::to_string(alliance.membersCount)}, {"total", std::to_string(total)}},
      "[count]/[total] Members"));
}

void AllianceRecommendedItem::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("emblem", emblem_);
  settings.Require("allianceNameLabel", allianceNameLabel_);
  settings.Require("verifiedIcon", verifiedIcon_);
  settings.Require("allianceType", allianceType_);
  settings.Require("membersCountLabel", membersCountLabel_);
  settings.Require("honour", honour_);
}

REGISTER_COMPONENT(AllianceRecommendedItem);

// ---- FoundAlliances ----

void FoundAlliances::ShowLoading() {
  Show({}, {});
  loadingDisplay_->SetActive(true);
}

void FoundAlliances::Show(std::vector<model::AllianceTO> alliances, std::string whyNone) {
  loadingDisplay_->SetActive(false);
  // Looks at the list before the next statement moves it away. If there are results, the reason is
  // dropped and an empty text takes its place.
  PopulateUtil::Activate(noResultsText_, alliances.empty() ? std::move(whyNone) : "");
  grid_->Populate(std::move(alliances), &AllianceRecommendedItem::Set,
                  [](AllianceRecommendedItem&, const model::AllianceTO& chosen) {
                    AllianceProfileDialog::Show(chosen);
                  });
}

void FoundAlliances::HideWhyNone() {
  PopulateUtil::Activate(noResultsText_, "");
}

void FoundAlliances::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("grid", grid_);
  settings.Require("loadingDisplay", loadingDisplay_);
  settings.Require("noResultsText", noResultsText_);
}

REGISTER_COMPONENT(FoundAlliances);

// ---- SearchAllianceUI ----

void SearchAllianceUI::OnFirstFrame() {
  input_->SetLimit(static_cast<int32_t>(Data().Globals().maxAllianceName));
  input_->SetValidator(ValidateNameInput);
  // Typing a name also takes away the text of the last failure, while emptying the field leaves
  // it. It is called once directly below, as the button needs a state before the first change.
  const auto refresh = [this] {
    const bool hasName = !input_->Text().empty();
    searchButton_->SetClickable(hasName);
    if (hasName) results_->HideWhyNone();
  };
  Listen(input_->changed, refresh);
  refresh();
}

void SearchAllianceUI::OnSearchClicked() {
  if (input_->Text().empty()) return;
  results_->ShowLoading();
  // For a player without a faction this is null, and the first search already covers all sides.
  Search(input_->Text(), User().Faction().Faction());
}

// Null: on all sides.
void SearchAllianceUI::Search(const std::string& term, const config::FactionConfig* side) {
  // Term and side travel with the callbacks, so the reply is judged by what was asked and not by
  // what the field holds by then.
  reply_ = SearchAllianceCommand::Request(Online(), term, side)
               .Then([this, term, side](const auto& resp) { ShowReply(term, side, resp); },
                     [this] {
                       results_->Show({}, WhyNoAnswer());
                       OfflineUtils::ShowOfflineDialog();
                     });
}

void SearchAllianceUI::ShowReply(const std::string& term, const config::FactionConfig* side,
                                 const VornServiceResp& resp) {
  // A refusal gives the same text as a lost connection, but without the offline dialog.
  if (!resp.findAlliance || WasRefused(resp)) return results_->Show({}, WhyNoAnswer());
  std::vector<model::AllianceTO> found;
  for (const model::AllianceSearchTO& each : resp.findAlliance->allianceSearch) {
    // Entries without an alliance are skipped. If none has one, the search counts as having found
    // nothing.
    if (each.alliance) found.push_back(*each.alliance);
  }
  // The highest honour comes first, and equals keep the server's order. The front one is also the
  // one that TellWhereItIs names.
  std::ranges::stable_sort(found, std::greater(), &model::AllianceTO::honor);
  // His friends may have chosen another side. What they have founded he can't join.
  if (found.empty() && side) return Search(term, nullptr);
  const config::FactionConfig* own = User().Faction().Faction();
  // Hits without a side come from the second search: if a name gives 0 on his side and 3 on all,
  // the message names the most honoured of the 3 and no list is shown. A player without a faction
  // gets the list instead. If the second search is empty too, side is null, so it isn't repeated
  // and the text for no results appears.
  if (!found.empty() && !side && own) {
    return results_->Show({}, TellWhereItIs(found.front(), *own));
  }
  results_->Show(std::move(found),
                 Lang::Tran("search-alliance-no-results", {{"alliance-name", term}}));
}

void SearchAllianceUI::Declare(Settings& settings) {
  Component::Declare(settings);
  settings.Require("input", input_);
  settings.Require("searchButton", searchButton_);
  settings.Require("results", results_);
  settings.Action("OnSearchClicked", this, &SearchAllianceUI::OnSearchClicked);
}

REGISTER_COMPONENT(SearchAllianceUI);

// ---- FindAllianceDialog ----

FindAllianceDialog* FindAllianceDialog::Show() {
  return RootUI::LoadShowDialog<FindAllianceDialog>(&config::UIConfig::findAllianceDialog);
}

FindAllianceDialog* FindAllianceDialog::ShowSearch() {
  FindAllianceDialog* dialog = Show();
  // Set after the dialog is loaded but before its first frame, which is when firstTab_ is read.
  if (dialog) dialog->firstTab_ = kSearch;
  return dialog;
}

void FindAllianceDialog::OnFirstFrame() {
  BaseDialog::OnFirstFrame();
  // Listening comes before SetActiveTab, so that opening on the recommended tab loads its list
  // too.
  Listen(tabs_->tabChanged, [this](int32_t tab) {
    if (tab == kRecommended) LoadRecommended();
  });
  tabs_->SetActiveTab(firstTab_);
}

void FindAllianceDialog::LoadRecommended() {
  recommended_->ShowLoading();
  const auto show = [this](const VornServiceResp& resp) {
    if (WasRefused(resp)) return recommended_->Show({}, WhyNoAnswer());
    const auto& reply = resp.getAllianceRecommendations;
    // A reply that lacks the recommendations counts as an empty list, so the player reads that
    // there are none.
    recommended_->Show(reply ? reply->alliances : std::vector<model::AllianceTO>(),
                       Lang::Tran("alliance-recommended-none"));
  };
  reply_ = GetAllianceRecommendationsCommand::Request(Online()).Then(
      show, [this] { recommended_->Show({}, WhyNoAnswer()); });
}

void FindAllianceDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("tabs", tabs_);
  settings.Require("recommended", recommended_);
}

REGISTER_COMPONENT(FindAllianceDialog);

}  // namespace vorn
