#include "ui/presentations/view_factory.h"

#include "config/access/config.h"

namespace vorn {
namespace {

class DisposerComponent : public Component {
 public:
  std::shared_ptr<BasePresentation> disposable;

 private:
  void OnDestroyed() override { disposable->Dispose(); }
};

}  // namespace

const ObjectTemplate* ViewFactory::LoadDialogOf(const BasePresentation& presentation) {
  const auto feature = presentation.GetFeatureFlag();
  if (feature && !Config::IsFeatureEnabled(*feature)) return nullptr;
  return Service<ResourceLoader>().LoadWithFallback<ObjectTemplate>(
      [&](const GameData& data) { return presentation.GetDialogAssetFromConfig(data); });
}

void ViewFactory::Tie(BaseDialog& view, std::shared_ptr<BasePresentation> presentation) {
  presentation->closeAction = [dialog = Handle(&view)] {
    if (dialog) dialog->Close();
  };
  view.Object().GetOrAdd<DisposerComponent>().disposable = std::move(presentation);
}

}  // namespace vorn
