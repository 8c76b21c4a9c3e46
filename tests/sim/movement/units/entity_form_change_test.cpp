/*
 * Checks what a change of form does to a troop: how long it is held still, which effects it
 * carries, and which animation time is announced. A test calls Watch first, which picks the troop
 * and records the times, then Change, and then counts the ticks until the troop has a target
 * again.
 */
#include "sim/movement/units/entity_form_change.h"

#include "records/config/entity.h"
#include "sim/combat/effects/entity_effects.h"
#include "sim/movement/plain_units.h"
#include "sim/movement/units/entity_entrance.h"

namespace vorn {
namespace {

using Form = config::TransformedFormType;

class FormChangeTest : public testing::Test {
 protected:
  // Without an enemy the troop would never have a target, and TicksUntilItActs would run to its
  // limit.
  FormChangeTest() { field.AddBuilding("post", {40, 10}); }

  void Watch(TileEntity& entity) {
    troop = &entity;
    watching = entity.FormChange()->changedForm.Subscribe(
        [this](const FormChange&, float seconds) { animations.push_back(seconds); });
  }
  void Change(Form from, Form to, bool forEntrance = false) {
    troop->FormChange()->ChangeForm(field.data->GetFormChangeById("morph"), from, to, !forEntrance,
                                    forEntrance);
  }
  // Dropping the target first makes the troop search again, which it can't do while it is held. 1
  // means that nothing held it, and 99 that it never acted.
  int TicksUntilItActs() {
    troop->Navigation()->ResetNavigation();
    int ticks = 0;
    for (; !troop->TargetEntity() && ticks < 99; ++ticks) field.Tick();
    return ticks;
  }

  TestWorld field{PlainUnits() +
                  PlainTroop{.line = R"(speed: 2 techniques_id: "dawn-charge")"}.Named("shifter") +
                  R"(
      formChanges {
        id: "morph" ChangeToAltTime: 0.6 ChangeToAltPauseTime: 0.45 ChangeToMainTime: 0.8
        ChangeTimes { fromForm: TransformedFormType_Alt1 toForm: TransformedFormType_Alt2 time: 2 }
        effects_id: "hardened"
      })"};
  // Owned by the field. It is null until Watch is called, so Change must come after that.
  TileEntity* troop = nullptr;
  std::vector<float> animations;
  // Declared last and so destroyed first, while the list that its callback writes to still exists.
  Subscription watching;
};

TEST_F(FormChangeTest, HoldsTheTroopStillAndGivesItTheVehiclesEffects) {
  Watch(field.AddTroop("shifter", {10, 10}));
  Change(Form::Main, Form::Alt1);
  EXPECT_TRUE(troop->FormChange()->ChangingForm());
  // A pause of 0.45 seconds takes five ticks of 0.1, and the sixth finds the target.
  EXPECT_EQ(TicksUntilItActs(), 6);  // after the five of its pause
  EXPECT_EQ(troop->Effects().List().size(), 1u);

  // This pair has a time of its own, 2, but the pause stays the same.
  Change(Form::Alt1, Form::Alt2);
  EXPECT_EQ(TicksUntilItActs(), 6);
  // Going back to Main has no pause, and takes the effects away again.
  Change(Form::Alt2, Form::Main);
  EXPECT_EQ(TicksUntilItActs(), 1);
  EXPECT_TRUE(troop->Effects().List().empty());

  Change(Form::Main, Form::Alt1, /*forEntrance=*/true);
  EXPECT_EQ(TicksUntilItActs(), 1);
  // In order: ChangeToAltTime, the entry for Alt1 to Alt2, ChangeToMainTime, and next to nothing
  // for the entrance, which also skips the pause.
  EXPECT_EQ(animations, (std::vector<float>{0.6f, 2, 0.8f, 0.001f}));
}

TEST_F(FormChangeTest, AChangeWithoutPauseEndsThePauseOfTheOneBefore) {
  Watch(field.AddTroop("shifter", {10, 10}));
  Change(Form::Main, Form::Alt1);
  Change(Form::Alt1, Form::Main);
  // It would be 6 if the pause of the first change still ran.
  EXPECT_EQ(TicksUntilItActs(), 1);
}

TEST_F(FormChangeTest, ATroopWithoutAVehicleIgnoresIt) {
  // Unlike the shifter, the walker is given no technique here, and the change is neither announced
  // nor paused for.
  Watch(field.AddTroop("walker", {10, 10}));
  Change(Form::Main, Form::Alt1);
  EXPECT_EQ(TicksUntilItActs(), 1);
  EXPECT_TRUE(animations.empty());
}

TEST_F(FormChangeTest, ACombinerStandsUpWhenItEnters) {
  Watch(field.Add(field.data->GetCombinerLevelTemplateById("lum-zenith-2-1"), {10, 10},
                  Side::Attacker));
  troop->FindComponent<EntityEntranceCombiner>()->StartEntrance();
  // Starting the entrance doesn't change the form by itself. That happens within the next three
  // ticks.
  EXPECT_TRUE(animations.empty());
  field.Tick(3);
  EXPECT_EQ(animations, std::vector<float>{1.5f});
  EXPECT_TRUE(troop->FormChange()->ChangingForm());
}

}  // namespace
}  // namespace vorn
