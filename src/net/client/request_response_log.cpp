#include "net/client/request_response_log.h"

#include "net/client/status_name.h"

namespace vorn {

std::string ToString(const RequestResponseLogItem& item) {
  const auto error = [](const auto& reply) {
    return reply.errorMessage.empty() ? "" : " Error: " + reply.errorMessage;
  };
  if (const auto* request = std::get_if<commands::VornServiceReq>(&item)) {
    return " Request: " + StatusName(request->type);
  }
  if (const auto* response = std::get_if<commands::VornServiceResp>(&item)) {
    return " Response: " + StatusName(response->type) + error(*response);
  }
  return " Batch Resp" + error(std::get<commands::BatchResp>(item));
}

}  // namespace vorn
