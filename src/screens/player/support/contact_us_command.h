// Writing to the support: a mail for the player's own mail program, which tells who he is and what
// he plays on. Its feedback id also goes to the remote log, so that the two can be put together.
#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "records/forward.h"

namespace vorn::ContactUsCommand {

// `categoryId` says what it is about: a help category, "IAPBanned", or nothing.
void StartSendTask(std::string categoryId = {});

// The "mailto:" address, with the config's subject and body filled in.
std::string ComposeMail(std::string_view feedbackId, std::string_view categoryId);

// The label of the first range that holds what he has spent. A VIP's own ranges go first.
std::string GetSpendCategoryClide(std::span<const config::PlayerFeedbackClidesTemplate> clides,
                                  int64_t dollarSpend, bool isVip);

}  // namespace vorn::ContactUsCommand
