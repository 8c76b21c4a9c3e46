#include "ui/presentations/view_factory.h"

#include <gtest/gtest.h>

#include "engine/templates/settings.h"
#include "ui/presentations/persistent_presentation_factory.h"
#include "ui/support/ui_scene.h"

namespace vorn {
namespace {

struct Counting : BasePresentation {
  void Dispose() override { ++disposed; }
  std::optional<ClientFeatureType> GetFeatureFlag() const override { return feature; }
  const config::MavelAsset* GetDialogAssetFromConfig(const GameData& data) const override {
    return data.GetMavelAssetById("counting");
  }

  std::optional<ClientFeatureType> feature;
  int disposed = 0;
};

struct CountingDialog : BaseDialog {
  void Setup(const std::shared_ptr<Counting>& given) { presentation = given.get(); }
  Counting* presentation = nullptr;
};
REGISTER_COMPONENT(CountingDialog);

TEST(Presentations, LastAsLongAsTheirDialog) {
  UiScene scene({.moreConfig = R"(mavelAssets { id: "counting" path: "counting" })"});
  scene.Write("counting.xml", "<use template='ui/parts/dialog'><CountingDialog/></use>");
  const auto presentation = ViewFactory::Create<Counting>();
  presentation->feature = ClientFeatureType::EnableHalfwayLerp;  // which is off
  EXPECT_FALSE(ViewFactory::Show<CountingDialog>(presentation));

  presentation->feature.reset();
  EXPECT_EQ(ViewFactory::Show<CountingDialog>(presentation)->presentation, presentation.get());
  presentation->DoClose();
  EXPECT_EQ(presentation->disposed, 0);
  scene.RunSeconds(1);
  presentation->DoClose();
  EXPECT_EQ(presentation->disposed, 1);
}

TEST(Presentations, TheSharedOnesAreMadeAnewWithEachProfile) {
  UiScene scene;
  auto& shared = *scene.session->Get<PersistentPresentationFactory>();
  shared.Add<Counting>();
  shared.Register();
  const auto old = shared.GetPresentation<Counting>();
  User().PopulateFromTO(User().PopulateToTO(), false);
  EXPECT_TRUE(old && shared.GetPresentation<Counting>());
  EXPECT_NE(shared.GetPresentation<Counting>(), old);
}

}  // namespace
}  // namespace vorn
