// A strip of tabs, of which one is chosen and shows its content:
//
//   <use id="tabs" template="ui/parts/tabs" tabContents="attacks, defences" defaultTabIndex="0">
//     <use template="ui/parts/tab" text="log-attacks"/>
//     <use template="ui/parts/tab" text="log-defences"/>
//   </use>
#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/scene_object.h"
#include "engine/templates/action_call.h"

namespace vorn {

class ButtonSymbol;

class QVTabbedUI : public Component {
 public:
  // It is shown as chosen in the first frame, but isn't the active one, and nobody is told. A
  // screen that fills its tabs when they change calls SetActiveTab instead.
  int32_t defaultTabIndex = -1;

  int32_t ActiveTabIndex() const { return active_; }  // -1 for none
  void SetActiveTab(int32_t index);                   // nothing for one that isn't there
  void SetActiveTab(const ButtonSymbol& tab);         // another button chooses none
  Event<int32_t> tabChanged;                          // in a template: onTabChanged="Show"

  int32_t TabCount() const { return static_cast<int32_t>(tabs_.size()); }
  ButtonSymbol* GetTab(int32_t index) const;        // null for one that isn't there
  SceneObject* GetTabContent(int32_t index) const;  // the same

  void Declare(Settings& settings) override;
  void OnRead(Reading& reading) override;

 private:
  void OnFirstFrame() override;
  void Activate(int32_t index);
  void SetupForIndex(int32_t index);

  std::vector<Handle<ButtonSymbol>> tabs_;  // left out: the buttons on its children
  std::vector<Handle<SceneObject>> tabContents_;
  ActionCall onTabChanged_;
  bool autoRegister_ = true;  // a click on a tab chooses it
  bool hideActive_ = false;   // the chosen tab is hidden, and not shown as pressed
  int32_t active_ = -1;
};

}  // namespace vorn
