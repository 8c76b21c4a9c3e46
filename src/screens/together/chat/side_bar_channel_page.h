// One channel of the chat: its lines, the newest on top, and a field to add one.
#pragma once

#include <memory>

#include "screens/together/chat/side_bar_content.h"
#include "ui/tables/table_populators.h"

namespace vorn {

class Label;
class TextInput;

class SideBarChannelPage : public SideBarPage {
 public:
  void Declare(Settings& settings) override;

 private:
  using Line = std::shared_ptr<ChatItem>;

  void OnEnabled() override;
  void OnFirstFrame() override;
  void OnFrame() override;
  FrameRoutine KeepTimes();

  void AddChats();
  void FillCell(CellSlot& slot, const Line& line);
  void HandleAdded(ChatItem& item);
  bool IsNewestSeen() const;
  void OnChatSubmit();
  void BackClicked();

  Handle<QVPooledUITable> table_;
  Handle<Label> scopeLabel_;
  Handle<TextInput> chatInput_;
  Handle<RoosterSymbol> unreadRooster_;
  Handle<const ObjectTemplate> introChatPrefab_;

  ChatChannel* channel_ = nullptr;                         // it lasts as long as the session
  std::shared_ptr<QVTableScalablePopulator<Line>> lines_;  // and a null one, for the first row
};

}  // namespace vorn
