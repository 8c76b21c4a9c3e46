#include "model/chat/chat_item.h"

#include "config/game_data.h"
#include "foundation/collections/lists.h"
#include "model/context/model_context.h"

namespace vorn {

std::shared_ptr<ChatItem> ChatItem::SharedItem() {
  return std::static_pointer_cast<ChatItem>(shared_from_this());
}

bool ChatItem::ScopeAllowsBbCode(ChatScope scope) const {
  return Contains(Context().Data().Globals().chatBBCodeChannels, Name(scope));
}

}  // namespace vorn
