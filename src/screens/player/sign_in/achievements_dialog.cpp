/*
 * Lists the achievements of a signed-in account and sums them up. Show walks through the quests of
 * the game data, adds an AchievementCell for each one that has a Google Play id, and compares that
 * id with the set of earned ones. The summary is written last, because its total is the number of
 * cells in the grid.
 */
#include "screens/player/sign_in/achievements_dialog.h"

#include "config/environment/environment_values.h"
#include "config/game_data.h"
#include "engine/assets/assets.h"
#include "engine/templates/settings.h"
#include "engine/widgets/text/label.h"
#include "foundation/text/lang.h"
#include "session/session.h"
#include "ui/tables/qv_ui_grid.h"

namespace vorn {

class AchievementCell : public Component {
 public:
  // Exactly one of the two marks is active, depending on whether the quest's achievement is
  // earned.
  void Setup(const config::QuestTemplate& quest, bool earned) {
    Object().name = quest.id;
    title_->SetText(Lang::Tran(quest.name));
    hint_->SetText(Lang::Tran(quest.desc));
    earned_->SetActive(earned);
    locked_->SetActive(!earned);
  }

  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Require("title", title_);
    settings.Require("hint", hint_);
    settings.Require("earned", earned_);
    settings.Require("locked", locked_);
  }

 private:
  Handle<Label> title_, hint_;
  Handle<SceneObject> earned_, locked_;
};
REGISTER_COMPONENT(AchievementCell);

void AchievementsDialog::Show(const std::string& account, const std::set<std::string>& earned) {
  auto* dialog = RootUI::AddDialogPrefab<AchievementsDialog>(
      &Service<Assets>().Load<ObjectTemplate>("ui/player/sign_in/achievements"));
  if (!dialog) return;
  size_t count = 0;
  for (const auto& quest : Data().quests) {
    const std::string id = Resolve(quest->googlePlayId, "");
    // A quest without an id has no achievement behind it and counts neither as earned nor towards
    // the total.
    if (id.empty()) continue;
    dialog->achievements_->Add<AchievementCell>().Setup(*quest, earned.contains(id));
    // A set's count is 0 or 1, so this adds one per earned quest. Of 12 quests with 10 ids, 4 of
    // them earned, the summary gets a count of 4 and a total of 10. Earned ids that match no quest
    // are left out.
    count += earned.count(id);
  }
  dialog->summary_->SetText(Lang::Tran(
      "achievements-summary", {{"count", std::to_string(count)},
                               {"total", std::to_string(dialog->achievements_->NumberOfCells())},
                               {"name", account}}));
}

void AchievementsDialog::Declare(Settings& settings) {
  BaseDialog::Declare(settings);
  settings.Require("summary", summary_);
  settings.Require("achievements", achievements_);
}

REGISTER_COMPONENT(AchievementsDialog);

}  // namespace vorn
