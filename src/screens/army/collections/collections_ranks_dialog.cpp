/*
 * Lists the collection ranks in a grid with the player's own one marked, and announces a newly
 * reached rank in a second dialog. Both look up the current rank themselves when they are created,
 * so their openers pass nothing in. The announcement goes through the session's canvas queue, and
 * the rank-up is completed when that dialog closes, not when it opens.
 */
#include "screens/army/collections/collections_ranks_dialog.h"

#include <algorithm>

#include "config/game_data.h"
#include "content/sound/sound.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "foundation/text/letter_case.h"
#include "foundation/text/number_text.h"
#include "model/collections/player_collections.h"
#include "records/config/meta.h"
#include "records/config/ui.h"
#include "screens/shared/portraits/load_portrait.h"
#include "session/callback_queues.h"
#include "session/session.h"
#include "ui/tables/qv_pooled_ui_table.h"
#include "ui/tables/table_populators.h"

namespace vorn {

class CollectionsRanksDialogItem : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("txtRank", txtRank_);
    settings.Require("txtDescription", txtDescription_);
    settings.Require("spriteRank", spriteRank_);
    settings.Require("current", current_);
  }

  void Setup(const config::CollectionRank& rank, bool isCurrent) {
    txtRank_->SetText(Lang::Tran(rank.name));
    // The number gets its separators before it goes into the text: a minPoints of 12500 gives
    // "12,500+ Collection Points" with the fallback.
    txtDescription_->SetText(Lang::Tran("collections-points-from",
                                        {{"points", AddCommasToNumber(rank.minPoints)}},
                                        "[points]+ Collection Points"));
    LoadPortraitInto(spriteRank_, PortraitOf(rank.icon()));
    current_->SetActive(isCurrent);
  }

 private:
  Handle<Label> txtRank_, txtDescription_;
  Handle<UIScalingSprite> spriteRank_;
  Handle<SceneObject> current_;
};

void CollectionsRanksDialog::Show() {
  RootUI::LoadShowDialog<CollectionsRanksDialog>(&config::UIConfig::collectionsRanksDialog);
}

void CollectionsRanksDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("grid", grid_);
}

void CollectionsRanksDialog::OnCreated() {
  BaseDialog::OnCreated();
  // May be null. Ranks are compared by address below, so this has to point into
  // Data().collectionRanks, and the list holds addresses rather than copies.
  const config::CollectionRank* current = User().Collections().GetCurrentRank();
  std::vector<const config::CollectionRank*> ranks;
  for (const config::CollectionRank& rank : Data().collectionRanks) ranks.push_back(&rank);
  grid_->Populate(ranks,
                  [current](CollectionsRanksDialogItem& cell, const config::CollectionRank* rank) {
                    cell.Setup(*rank, rank == current);
                  });
  // Without a current rank the search is for null, which the list never holds, so the grid isn't
  // scrolled. If the third rank is the current one, the index is 2.
  const auto row = std::ranges::find(ranks, current);
  if (row != ranks.end()) grid_->ScrollToIndex(static_cast<int32_t>(row - ranks.begin()));
}

// ---- A new rank ----

void CollectionsRankIncreasedDialog::ShowIfRisen() {
  if (!Online().Context().IsFeatureEnabled(ClientFeatureType::Collections) ||
      !User().Collections().IsRankingUpRequired()) {
    return;
  }
  // At home, after the prizes that still wait: they may raise it further.
  Session::Instance().Queues().QueueCanvas([] {
    // Nothing is captured: the dialog looks up the rank when it opens, so after two rises during
    // the wait it names the later one.
    RootUI::LoadShowDialog<CollectionsRankIncreasedDialog>(
        &config::UIConfig::collectionsRankLevelUpDialog);
  });
}

void CollectionsRankIncreasedDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("rankIcon", rankIcon_);
  settings.Require("subtitle", subtitle_);
  settings.Require("hint", hint_);
}

void CollectionsRankIncreasedDialog::OnCreated() {
  BaseDialog::OnCreated();
  Service<Sound>().PostEvent("level_up");
  const config::CollectionRank* rank = User().Collections().GetCurrentRank();
  if (!rank) return;
  LoadPortraitInto(rankIcon_, PortraitOf(rank->icon()));
  subtitle_->SetText(Lang::Tran("collections-levelup-subtitle",
                                {{"rank", ToUpper(Lang::Tran(rank->name))}},
                                "YOU ARE NOW [rank]!"));
  // GetNextRank returns a reference and so can't answer with null. The top rank is recognised by
  // being its own successor, by address.
  const bool isTop = &User().Collections().GetNextRank(*rank) == rank;
  hint_->SetText(Lang::Tran(isTop ? "collections-top" : "collections-levelup-hint"));
}

void CollectionsRankIncreasedDialog::Close() {
  // Comes before BaseDialog::Close, while IsClosed still tells a first call from a repeated one; a
  // repeated Close must not complete a rank-up again.
  if (!IsClosed() && Session::HasProfile()) User().Collections().CompleteRankUp();
  BaseDialog::Close();
}

REGISTER_COMPONENT(CollectionsRanksDialogItem);
REGISTER_COMPONENT(CollectionsRanksDialog);
REGISTER_COMPONENT(CollectionsRankIncreasedDialog);

}  // namespace vorn
