#include "model/requirements/requirements.h"

#include <gtest/gtest.h>

#include "engine/widgets/flaws.h"
#include "engine/widgets/text/label.h"
#include "model/profile/player_info.h"
#include "model/requirements/predicate_cache.h"
#include "model/requirements/predicate_combinator.h"
#include "model/requirements/resource_predicate.h"
#include "ui/requirements/requirement_dialog.h"
#include "ui/requirements/requirement_status_dialog.h"
#include "ui/requirements/requirement_symbol.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

using config::ResourceType;

PredicatePtr PredicateNamed(std::string_view id) {
  return Online().Context().Predicates().Create(Data().GetRequirementById(id));
}

TEST(RequirementSymbol, CanOverlookAPrice) {
  UiScene scene;
  auto& symbol = *scene.Show(R"(<use template="ui/parts/requirement"/>)").Get<RequirementSymbol>();
  const auto lock = [&] {
    EXPECT_NE(scene.Object("open").IsActive(), scene.Object("locked").IsActive());
    return scene.Object("locked").IsActive() ? scene.TextOf("requirementLabel") : "";
  };
  const PredicatePtr price = ResourcePredicate::Create({ResourceType::Honour, 5});

  EXPECT_EQ(lock(), "");
  symbol.SetRequirements(price);
  EXPECT_EQ(lock(), "Needs 5 Honour");
  symbol.SetRequirements(price, {.resources = true});
  EXPECT_EQ(lock(), "");
  symbol.SetRequirements(CreateAnd({PredicateNamed("castle-level-5"), price}), {.resources = true});
  EXPECT_EQ(lock(), "Needs Castle 5");
  symbol.SetRequirements(nullptr);
  EXPECT_EQ(lock(), "");
}

TEST(RequirementSwitchActive, FollowsTheUserAlsoWhileHidden) {
  UiScene scene;
  scene.Show(R"(
    <row>
      <widget id="soft"><RequirementSwitchActive requirementId="tutorial-done" alphaTweenTime="1"/></widget>
      <widget id="hint"><RequirementSwitchActive requirementId="tutorial-done" inverted="true"/></widget>
      <widget id="typo"><RequirementSwitchActive requirementId="nowhere" inverted="true"/></widget>
    </row>)");
  scene.RunFrames();
  EXPECT_FALSE(scene.Object("soft").IsActive());
  EXPECT_TRUE(scene.Object("hint").IsActive());
  EXPECT_FALSE(scene.Object("typo").IsActive());
  EXPECT_TRUE(scene.Logged("No predicate created for requirement id nowhere"));

  User().Info().SetSwitch("tutorialfinished", true, /*sendToServer=*/false);
  scene.RunSeconds(0.5f);
  EXPECT_TRUE(scene.Object("soft").IsActive());
  EXPECT_NEAR(scene.Get("soft").Alpha(), 0.5f, 0.1f);
  EXPECT_FALSE(scene.Object("hint").IsActive());
}

TEST(RequirementStatusDialog, ListsThePartsOfACombinatorAndWhatIsUnknown) {
  UiScene scene({.moreConfig = R"(
    requirements { id: "born" [com.tavrin.vorn.config.playerLevelRequirement] { minPlayerLevel: 0 } }
    requirements {
      id: "both" [com.tavrin.vorn.config.requirementCombinator] { requirements_id: ["born", "castle-level-5"] }
    })"});
  const std::vector<std::string> ids{"both", "nowhere", "born"};
  RequirementStatusDialog* dialog = RequirementStatusDialog::Show(ids);
  std::string ticks;
  for (const auto* row : dialog->Object().GetAllInChildren<RequirementStatus>()) {
    EXPECT_NE(row->Object().GetInChildren<Label>()->Text(), "born");
    ticks += row->Object().FindChild("sprite/checkMark")->IsActive() ? 'x' : '-';
  }
  EXPECT_EQ(ticks, "x--x");
  EXPECT_FALSE(scene.Object("showWhenPassed").IsActive());

  dialog->SetRequirements(std::span(ids).last(2));
  EXPECT_FALSE(scene.Object("showWhenPassed").IsActive()) << "\"nowhere\" is missing";
  dialog->SetRequirements(std::span(ids).last(1));
  EXPECT_TRUE(scene.Object("showWhenPassed").IsActive());
  EXPECT_FALSE(scene.Object("showWhenFailed").IsActive());
}

TEST(RequirementDialog, SellsWhatIsMissing) {
  UiScene scene;
  User().resources.Set(ResourceType::Gold, 0);
  const int32_t diamonds = User().resources.Get(ResourceType::Premium);
  bool canPay = false;
  Requirements::Act(config::Resource{ResourceType::Gold, 500}, {User()},
                    [&](RequirementActionResult result) { canPay = result.success; });
  scene.RunSeconds(1);
  EXPECT_EQ(scene.TextOf("title"), "Not enough Gold");
  EXPECT_EQ(FindFlaws(scene.ui.Object()), std::vector<std::string>());
  const int32_t price = std::stoi(scene.TextOf("amountLabel"));

  scene.Tap("button");
  EXPECT_TRUE(canPay);
  EXPECT_EQ(User().resources.Get(ResourceType::Gold), 500);
  EXPECT_EQ(User().resources.Get(ResourceType::Premium), diamonds - price);
}

TEST(RequirementDialog, TellsWhetherHeCanPayForTheRemedy) {
  const struct {
    int32_t diamonds;
    bool isFree;
    const char* button;
  } cases[] = {{5, false, "normalButton"}, {4, false, "tooDearButton"}, {4, true, "normalButton"}};
  for (const auto& each : cases) {
    SCOPED_TRACE(&each - cases);
    UiScene scene;
    User().resources.Set(ResourceType::Premium, each.diamonds);
    Online().Context().Ui().ShowRequirement(
        {.freeTopup = each.isFree, .resourceCost = {ResourceType::Premium, 5}}, [](bool) {});
    scene.RunSeconds(1);
    EXPECT_TRUE(scene.Object(each.button).IsActive());
    EXPECT_EQ(scene.Object("freeTopup").IsActive(), each.isFree);
    EXPECT_EQ(scene.Object("price").IsActive(), !each.isFree);
  }
}

TEST(RequirementDialog, AnswersOnceHoweverItEnds) {
  UiScene scene;
  const std::pair<std::function<void()>, bool> kEndings[] = {
      {[&] { scene.Tap("button"); }, true},
      {[&] { scene.Tap("close"); }, false},
      {[&] { scene.hand.Key("Escape"); }, false},
      {[&] { scene.ui.CloseAllDialogs(); }, false},
  };
  for (const auto& [end, expected] : kEndings) {
    std::vector<bool> answers;
    Online().Context().Ui().ShowRequirement({}, [&](bool answer) {
      answers.push_back(answer);
      scene.ui.CloseAllDialogs();
    });
    scene.RunSeconds(1);
    end();
    scene.RunSeconds(1);
    EXPECT_EQ(answers, (std::vector{expected}));
    EXPECT_FALSE(scene.ui.HasDialog());
  }
}

TEST(RequirementDialog, AnswersNoWithoutItsTemplate) {
  UiScene scene({.moreConfig = R"(mavelAssets { id: "lost" path: "ui/lost" })"});
  RequirementDialogData data;
  data.dialog = Data().GetMavelAssetById("lost");
  std::vector<bool> answers;
  RequirementDialog::Show(data, [&](bool answer) { answers.push_back(answer); });
  EXPECT_EQ(answers, (std::vector{false}));
  EXPECT_FALSE(scene.ui.HasDialog());
}

}  // namespace
}  // namespace vorn
