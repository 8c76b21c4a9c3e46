// What can be done about whoever has said something: visiting his base, or reporting him.
#pragma once

#include <memory>
#include <string>

#include "model/chat/chat_item.h"
#include "view/anchors/base_context_menu_overlay.h"

namespace vorn {

class ObjectTemplate;

class ChatMessageContextOverlay : public BaseContextMenuOverlay {
 public:
  // Beside that cell of the chat. The line is what a report is about.
  static void Show(const ObjectTemplate* overlay, const Component& cell, std::string clide,
                   std::shared_ptr<const ChatItem> line);

  void Declare(Settings& settings) override;

 private:
  void OnFrame() override;
  void VisitClicked();
  void ReportClicked();

  std::string clide_;
  std::shared_ptr<const ChatItem> line_;
};

}  // namespace vorn
