// <ActualUsername/> in a label writes the user's unique name, "Ada#42", whenever that is shown.
#include "engine/templates/settings.h"
#include "session/session.h"
#include "ui/labels/own_label.h"

namespace vorn {

class ActualUsername : public Component {
 public:
  void Declare(Settings& settings) override {
    Component::Declare(settings);
    settings.Add("nameLabel", label_);
  }
  void OnRead(Reading& /*reading*/) override { BindOwnLabel(label_, *this); }

 private:
  void OnEnabled() override {
    label_->SetMarkup(false);
    label_->SetText(Session::HasProfile() ? User().UniqueName() : "");
  }

  Handle<Label> label_;
};

REGISTER_COMPONENT(ActualUsername);

}  // namespace vorn
