#include "ui/prompts/prompts_manager.h"

#include <gtest/gtest.h>

#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

struct PlainPrompt : Component, IActionPrompt {
  bool TryRepopulate(const config::BaseAction&, const SequencePtr&) override { return false; }
  void Close() override { closed = true; }
  bool IsClosed() const override { return closed; }
  bool GetsClosedByContextInvalidation() const override { return true; }
  bool BlocksDeployment() const override { return false; }

  bool closed = false;
};

class Prompts : public testing::Test, public UiScene {
 protected:
  Prompts() {
    RunFrames(4);
    prompts.createPrompt = [this](const auto&, const auto&) {
      ++made;
      return &Show("<object/>").Add<PlainPrompt>();
    };
  }
  SequencePtr Run(std::string_view action) {
    return session->Actions().Run(
        FromText<config::ActionItem>("actions { [com.tavrin.vorn.config." + std::string(action) +
                                     " }")
            .actions);
  }

  PromptsManager& prompts = *PromptsManager::Find();
  int made = 0;
};

TEST_F(Prompts, AScriptWaitsOnlyForWhatIsShown) {
  EXPECT_FALSE(Run("promptAction] { once: true }")->Ended());
  EXPECT_TRUE(Run("promptAction] { once: true }")->Ended());

  prompts.MarkAsShown("Hello");
  EXPECT_TRUE(Run("dialogueAction] { dialogueScript { dialogue: 'Hello' } }")->Ended());
  EXPECT_FALSE(Run("dialogueAction] { dialogueScript { dialogue: 'Bye' } }")->Ended());
  EXPECT_EQ(made, 2);

  prompts.turnOffPrompts = true;
  EXPECT_TRUE(Run("promptAction] {}")->Ended());
  EXPECT_FALSE(prompts.HasOpenPrompt());
}

TEST_F(Prompts, OneGoesWhenNoScriptWantsItAndHoldsExperienceBackUntilThen) {
  Run("promptAction] {}");
  session->Queues().QueuePlayerXP([] {});
  session->Context().ReevaluateContext();
  EXPECT_FALSE(session->Queues().PopPlayerXPQueue());
  RunFrames();
  EXPECT_TRUE(session->Queues().PopPlayerXPQueue());
}

}  // namespace
}  // namespace vorn
