// Log entries as the console writes them.
#pragma once

#include <string>
#include <string_view>

#include "foundation/logging/log_entry.h"

namespace vorn {

// The longest start of the text that is whole lines and whole characters within both limits.
std::string_view StartOf(std::string_view text, size_t maxBytes, size_t maxLines);

// "18:42:17", or "12x" once it has been repeated.
std::string GetTimeOrCount(const LogEntry& entry);

// A line for each frame, such as "shop_dialog: vorn::ShopDialog::Open() @ 12".
std::string GetStackText(const LogEntry& entry);
// The same for a label, with the functions' own names brighter than the rest.
std::string GetStackMarkup(const LogEntry& entry, std::string_view dimColor);

}  // namespace vorn
