#include "content/loading/widget_request.h"

#include <map>

#include "content/images/auto_release.h"
#include "engine/scene/scene.h"

namespace vorn {

struct WidgetRequest::Shared {
  ~Shared() { Want({}); }

  void Want(std::string next) {
    if (std::exchange(latest, next) == next || !widget) return;
    if (auto* holder = widget->Object().Get<AutoReleaseTextureSprite>()) holder->StopLoading();
  }

  Handle<Widget> widget;
  std::string latest;
};

struct WidgetRequest::Open {
  std::map<Handle<Widget>, std::weak_ptr<Shared>> byWidget;
};

WidgetRequest::WidgetRequest(Widget& widget, std::string wanted) : wanted_(std::move(wanted)) {
  auto& open = Service<Open>().byWidget;
  std::erase_if(open, [](const auto& entry) { return entry.second.expired(); });
  shared_ = open[&widget].lock();
  if (!shared_) open[&widget] = shared_ = std::make_shared<Shared>();
  shared_->widget = &widget;
  shared_->Want(wanted_);
}

bool WidgetRequest::IsWanted() const {
  return shared_->widget && shared_->latest == wanted_;
}

void WidgetRequest::Close() {
  if (IsWanted()) shared_->Want({});
}

}  // namespace vorn
